import { readSwitch, writeSwitch } from '../../../common/local-storage.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { selectionRef } from './selection-key.ts'

const STORED = 'velmar-tesel-popmini'

interface Place {
  /** The selection that it belongs to. */
  sel: string
  x: number
  y: number
}

/** How the popover is shown. A position is kept until the page closes, and only for the selection that it belongs to. */
export const popoverState = {
  /** Folded to one button that only names the selection. */
  mini: readSwitch(STORED) ?? isTouchScreen(),
  /** Where the coach dragged it. */
  position: null as Place | null,
}

/** Where the popover stood when it was folded. If it is opened again for the same selection, it goes back there. */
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
  writeSwitch(STORED, popoverState.mini)
  bumpRev()
}

/** On touch screens the popover starts folded, until the coach chooses: there it would be in the finger's way. */
function isTouchScreen(): boolean {
  return globalThis.matchMedia?.('(hover: none)').matches ?? false
}
