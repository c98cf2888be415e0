import { readLocal, writeLocal } from '../../model/local-storage.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { selectionRef } from './selection-key.ts'

const STORED = 'velmar-tesel-popmini'

interface Place {
  /** The selection that it belongs to. */
  sel: string
  x: number
  y: number
}

/** How the popover is shown. Places last as long as the page, and only for the selection they were chosen for. */
export const popoverState = {
  /** Folded to one button that only names the selection. */
  mini: startsFolded(),
  /** Where the coach dragged it. */
  position: null as Place | null,
}

/** Where it stood when it was folded: opened again for the same selection, it goes back there. */
let unfoldedAt: Place | null = null

export function togglePopoverMini(popover: HTMLElement | null): void {
  const sel = selectionRef()
  if (popoverState.mini) {
    popoverState.position = unfoldedAt?.sel === sel ? unfoldedAt : null
    unfoldedAt = null
  } else {
    unfoldedAt = popover && { sel, x: popover.offsetLeft, y: popover.offsetTop }
    popoverState.position = null
  }
  popoverState.mini = !popoverState.mini
  writeLocal(STORED, popoverState.mini ? '1' : '0')
  bumpRev()
}

/** Until the coach chooses, it starts folded where a finger would have to reach around it. */
function startsFolded(): boolean {
  const stored = readLocal(STORED)
  if (stored === '1' || stored === '0') return stored === '1'
  return globalThis.matchMedia?.('(hover: none)').matches ?? false
}
