import { type ReactNode, useState } from 'react'
import './review-bodies.css'
import { BlockHeading } from '../../editing/widgets/block-heading.tsx'
import { PhaseDots, PhaseStage } from '../../editing/widgets/phase-stage.tsx'
import { complexPhaseLabel } from '../../editing/widgets/phases.ts'
import { StepsSwitches } from '../../editing/widgets/steps-switches.tsx'
import type { Review } from './apply-review.ts'
import { EntryEditor } from './entry-editor.tsx'
import { PageThumbnail } from './page-thumbnail.tsx'
import { stepsBefore, switchMode } from './review-texts.ts'
import { endWord } from './use-mark-popover.ts'
import type { ReviewProps } from './use-review.ts'

interface ComplexReviewProps extends ReviewProps {
  /** The id of the phase to begin on. */
  fase: string
  /** The sections about participants and materials. */
  gk: ReactNode
  mats: ReactNode
}

type Page = ReturnType<typeof pagesOf>[number]

/** The review of a complex exercise: a page for its initial setup and one for each phase. */
export function ComplexReview({ fase, gk, mats, ...props }: ComplexReviewProps) {
  const { review, change } = props
  const pages = pagesOf(review)
  const [i, setI] = useState(() => 1 + (review.block.ph ?? []).findIndex(({ id }) => id === fase))
  const page = pages[i]!
  function onGo(n: number) {
    // A swipe leaves the focus in the old page's text: a word that a phone's keyboard hasn't finished would be lost with it.
    endWord()
    setI(n)
  }
  const vars = review.entries.find(({ key }) => key === 'vars')

  const slides = pages.map(({ key, label, img }) => ({
    key,
    label,
    node: img ? (
      <img className="review-picture" src={img} alt={label} draggable={false} />
    ) : (
      <p className="review-picture review-no-picture">{label} · sin imagen</p>
    ),
  }))

  return (
    <div className="phases">
      <div className="review-thumbnails">
        {pages.map(({ key, label, img, entry }, n) => (
          <PageThumbnail
            key={key}
            img={img}
            label={label}
            on={n === i}
            isPending={entry?.st.h.some(mark => !mark.v)}
            onClick={() => onGo(n)}
          />
        ))}
      </div>
      <div className="phases-main">
        <PhaseStage i={i} onGo={onGo} slides={slides} />
        <div className="review-page">
          <BlockHeading aside={<PhaseDots i={i} onGo={onGo} labels={pages.map(({ label }) => label)} />}>
            {i === 0 ? page.label : `${page.label} · Explicación`}
          </BlockHeading>
          <PageText key={page.key} page={page} {...props} />
        </div>
      </div>
      <div className="phases-foot">
        {vars ? (
          <EntryEditor entry={vars} change={change} titulo={vars.title} />
        ) : (
          <section>
            <BlockHeading>Repeticiones/Variantes</BlockHeading>
            <p className="review-kept">{review.block.vars}</p>
          </section>
        )}
        {gk}
        {mats}
      </div>
    </div>
  )
}

function PageText({ page: { entry, text, position }, review, change }: ReviewProps & { page: Page }) {
  if (!entry)
    return (
      <>
        <p className="review-kept">{text.trim()}</p>
        <p className="review-hint">
          Sin propuesta: aquí no hay pizarra de Tesel{position >= 0 && ' con flechas'}.
        </p>
      </>
    )

  const { description } = entry
  if (!description) return <EntryEditor entry={entry} change={change} ayuda="Disposición inicial" />
  const { cor } = review.state
  return (
    <>
      <StepsSwitches
        isSteps={entry.steps}
        onSteps={() => change(state => switchMode(state, description))}
        phase={{ cor, onCor: () => change(state => ({ ...state, cor: !state.cor })) }}
      />
      <EntryEditor
        entry={entry}
        change={change}
        ayuda="Qué pasa en esta fase…"
        desde={stepsBefore(review.block, position, review.entries, cor)}
      />
    </>
  )
}

function pagesOf({ block, entries }: Review) {
  const phases = (block.ph ?? []).map(({ id, img, text }) => ({ key: `d:${id}`, img, text }))
  return [{ key: 'setup', img: block.img, text: block.setup }, ...phases].map((page, n) => ({
    ...page,
    position: n - 1,
    label: complexPhaseLabel(n - 1),
    entry: entries.find(({ key }) => key === page.key),
  }))
}
