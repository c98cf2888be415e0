import { useEffect, useRef, useState } from 'react'
import './auto-fill.css'
import type { Block } from '../../core/blocks/block.ts'
import { BoardFillReview } from '../../report/review/board-fill-review.tsx'
import { undoAppliedProposal } from '../../report/review/undo-proposal.ts'
import { boardsChanged } from '../../report/text/proposal.ts'
import { useLatest } from '../../shell/base/use-latest.ts'
import { Button } from '../../shell/controls/button.tsx'
import { popToast } from '../../shell/dialogs/toast.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import type { BlockProps } from '../widgets/block-props.ts'

const UNDO_MS = 8000

/** "Auto": opens the review of what an exercise's boards propose, and offers to undo what was applied there. */
export function AutoFill({ fase, ...props }: BlockProps & { fase?: string }) {
  const [isOpen, setOpen] = useState(false)
  const latest = useLatest(props)
  const undoOffer = useRef<AbortController>(undefined)
  useEffect(() => () => undoOffer.current?.abort(), [])
  const hasChanged = boardsChanged(props.b)

  function offerUndo(message: string, before: Block) {
    const hacer = () => {
      latest.current.endStep()
      latest.current.set(block => undoAppliedProposal(block, before))
      // A toast, not `onNote`: a new line above the exercise pushes it down, and Chromium then fails to paint its changes.
      popToast('Cambios deshechos')
    }
    undoOffer.current = new AbortController()
    popToast(message, { texto: 'Deshacer', hacer, ms: UNDO_MS, signal: undoOffer.current.signal })
  }

  return (
    <>
      <Button
        type="button"
        className="auto-fill"
        title="Rellenar materiales y participantes desde la pizarra"
        aria-label={`Rellenar desde la pizarra${hasChanged ? ' (la pizarra ha cambiado)' : ''}`}
        onClick={() => setOpen(true)}
      >
        <Icon k="ia" z={19} />
        Auto
        {hasChanged && <span className="auto-fill-dot" />}
      </Button>
      {isOpen && (
        <BoardFillReview {...props} fase={fase} onAplicado={offerUndo} onClose={() => setOpen(false)} />
      )}
    </>
  )
}
