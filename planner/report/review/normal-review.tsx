import { ArrowRightFromLine, Split } from 'lucide'
import { type ReactNode, useState } from 'react'
import './review-bodies.css'
import { BlockColumns } from '../../editing/widgets/block-columns.tsx'
import { slotsOf } from '../../editing/widgets/phases.ts'
import { StepsSwitches } from '../../editing/widgets/steps-switches.tsx'
import { RadioButton, RadioGroup } from '../../shell/controls/radio.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { EntryEditor } from './entry-editor.tsx'
import { PageThumbnail } from './page-thumbnail.tsx'
import { shownMaterials } from './review-counts.ts'
import { chooseRelation, switchMode } from './review-texts.ts'
import type { ReviewProps } from './use-review.ts'

/** The review of a normal exercise, in the columns that the editor has. */
export function NormalReview({ gk, mats, ...props }: ReviewProps & { gk: ReactNode; mats: ReactNode }) {
  const { review, change } = props
  const { state } = review
  const entries = review.entries.filter(({ key }) => key !== 'name')
  const texts = entries.map(entry => {
    const { key, title, steps, description } = entry
    const switches = description && (
      <StepsSwitches isSteps={steps} onSteps={() => change(state => switchMode(state, description))} />
    )
    return <EntryEditor key={key} entry={entry} change={change} titulo={title} extra={switches} />
  })
  const heights = entries.map(({ key, steps, st }) => key + (steps ? st.txt.split('\n').length : ''))

  return (
    <BlockColumns
      izq={
        <div className="review-pictures">
          <Pictures {...props} />
          {state.dos && <SecondBoardChoice {...props} />}
        </div>
      }
      txt={texts}
      part={gk}
      mats={mats}
      sig={[shownMaterials(state).length, state.filas.length, heights].join('|')}
    />
  )
}

function Pictures({ review }: ReviewProps) {
  const [selected, select] = useState(0)
  const pictures = slotsOf(review.block)
    .slice(0, 2)
    .flatMap(({ img }, n) => (img ? { img, label: `Pizarra ${n + 1}` } : []))
  if (!pictures[selected]) return null
  return (
    <>
      <img className="review-picture" src={pictures[selected].img} alt="Pizarra del ejercicio" />
      {pictures.length > 1 && (
        <div className="review-thumbnails">
          {pictures.map((picture, n) => (
            <PageThumbnail key={picture.label} {...picture} on={n === selected} onClick={() => select(n)} />
          ))}
        </div>
      )}
    </>
  )
}

const RELATIONS = [
  { dos: 'c', name: 'Continuación', hint: 'Sigue donde acaba la 1', icon: ArrowRightFromLine },
  { dos: 'v', name: 'Variante', hint: 'Otra forma de hacerlo', icon: Split },
] as const

function SecondBoardChoice({ review, change }: ReviewProps) {
  return (
    <div className="review-relation">
      <p>La pizarra 2 es</p>
      <RadioGroup etiqueta="Qué es la pizarra 2">
        {RELATIONS.map(({ dos, name, hint, icon }) => (
          <RadioButton
            key={dos}
            clase="chip"
            on={dos === review.state.dos}
            onClick={() => change(state => chooseRelation(state, review.block, dos))}
          >
            <SvgIcon d={icon} size={19} />
            {name}
            <small>{hint}</small>
          </RadioButton>
        ))}
      </RadioGroup>
    </div>
  )
}
