import { useState } from 'react'
import './two-board-panel.css'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { useBoardFrame } from '../frames/use-board-frame.tsx'
import { BlockHeading } from '../widgets/block-heading.tsx'
import type { BlockProps } from '../widgets/block-props.ts'
import { hasPicture } from '../widgets/phases.ts'
import { BoardImagePanel } from './board-image-panel.tsx'

/** The pictures of a normal exercise: one, and a second on request. */
export function TwoBoardPanel(props: BlockProps) {
  const { b, ro } = props
  const { draw, frame } = useBoardFrame(props)
  const [isAsked, setAsked] = useState(false)
  const hasSecond = hasPicture(b.ph?.[0])
  if (hasSecond && isAsked) setAsked(false)
  const showsSecond = hasSecond || isAsked

  const add = !ro && !showsSecond && (
    <Button
      type="button"
      className="two-boards-add"
      aria-label="+ Añadir pizarra"
      onClick={() => setAsked(true)}
    >
      <Icon k="pl" z={18} />
      Añadir pizarra
    </Button>
  )

  return (
    <div className="two-boards">
      <div>
        {showsSecond && <BlockHeading>Pizarra 1</BlockHeading>}
        <BoardImagePanel {...props} n={0} onDraw={draw} extra={add} />
      </div>
      {showsSecond && (
        <div>
          <BlockHeading>Pizarra 2</BlockHeading>
          <BoardImagePanel {...props} n={1} onDraw={draw} sinAuto={!!(b.board && b.img)} />
          {!hasSecond && (
            <Button type="button" className="two-boards-cancel" onClick={() => setAsked(false)}>
              Cancelar
            </Button>
          )}
        </div>
      )}
      {frame}
    </div>
  )
}
