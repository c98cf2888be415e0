import type { ReactNode } from 'react'
import '../../shell/controls/select.css'
import './open-block.css'
import { classes } from '../../shell/base/classes.ts'
import { categoriesLabel } from '../../shell/display/session-texts.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { FullScreenButton } from '../full-screen/full-screen-button.tsx'
import { BlockBody } from '../panels/block-body.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { ComplexSwitch } from '../widgets/complex-switch.tsx'
import { MinutesField } from './minutes-field.tsx'

interface OpenBlockProps extends BlockProps {
  /** Shown in place of an empty name. */
  unnamed: string
  onDialog: (kind: 'name' | 'cats' | 'mats') => void
  /** What a session's card adds: a button before the name, and more at the end. */
  card?: { fold: ReactNode; tools: ReactNode }
}

/** All the fields of one exercise, in a session's card or in the exercise editor. */
export function OpenBlock({ unnamed, onDialog, card, ...props }: OpenBlockProps) {
  const { b, ro, set } = props
  const onMats = () => onDialog('mats')
  const isPhysical = b.type === 'fisico'

  return (
    <>
      <div className="block-head">
        <div className="block-head-name">
          {card?.fold}
          <input
            readOnly
            aria-label="Nombre del ejercicio (toca para cambiarlo)"
            value={b.name || unnamed}
            onClick={() => onDialog('name')}
            onKeyDown={event => {
              if (event.key !== 'Enter' && event.key !== ' ') return
              event.preventDefault()
              onDialog('name')
            }}
          />
          {!card && !ro && <Icon k="lp" z={20} />}
        </div>
        <div className="block-head-fields">
          <button
            type="button"
            className={classes('kselb', !b.cats.length && 'empty')}
            aria-label="Elegir categorías"
            aria-description={b.cats.join(', ')}
            aria-haspopup="dialog"
            onClick={() => onDialog('cats')}
          >
            <span>{categoriesLabel(b.cats)}</span>
            <Icon k="cd" z={20} />
          </button>
          <MinutesField
            value={b.dur}
            draggable={!!card && !ro}
            onChange={dur => set(block => ({ ...block, dur }))}
          />
        </div>
        <div className="block-head-tools">
          {!isPhysical && (
            <>
              <ComplexSwitch b={b} ro={ro} set={set} />
              <span className="block-head-full-screen">
                <FullScreenButton {...props} onMats={onMats} />
              </span>
            </>
          )}
          {card?.tools}
        </div>
      </div>
      <BlockBody {...props} onMats={onMats} lastUnit={card ? 'stays' : 'goes'} />
    </>
  )
}
