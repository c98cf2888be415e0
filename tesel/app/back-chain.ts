import { pickTool } from '../editor/canvas/tool-state.ts'
import { setFullscreen } from '../editor/dialogs/fullscreen.ts'
import { closeMenu, closeTopModal, modalStore, topModal } from '../editor/dialogs/modal-store.ts'
import { clearSelection, isAnythingSelected } from '../editor/items/selection.ts'
import { leaveSketchMode } from '../editor/sketch/sketch-mode.ts'
import { renderBoard } from '../model/render-board.ts'
import { session } from '../model/session.ts'
import { stepBackInSheet } from './sheets/open-sheet.tsx'

/** Closes or leaves the innermost thing that is open, such as a menu or a tool. Returns false if there is none. */
export function backChain(): boolean {
  return STEPS.some(step => step())
}

/** From the innermost outwards. Each returns whether there was something to close or leave. */
const STEPS: readonly (() => boolean)[] = [
  closeDropdown,
  stepBackInDialog,
  () => when(modalStore.getState().menu !== null, closeMenu),
  () => when(session.lapiz.on, () => void leaveSketchMode()),
  () => when(session.fs && session.trayCat !== '', closeTray),
  () => when(isAnythingSelected(), clearSelection),
  () => when(session.tool !== 'select', () => pickTool(null)),
  () => when(session.fs, () => setFullscreen(false)),
]

function when(applies: boolean, undo: () => void): boolean {
  if (applies) undo()
  return applies
}

/** Closes an open list of the properties popover by pressing the button that opened it. */
function closeDropdown(): boolean {
  const button = document.querySelector<HTMLElement>('#pop:not([hidden]) [aria-expanded="true"]')
  button?.click()
  return button !== null
}

/** Closes the topmost dialog or sheet, unless the sheet can go a step back itself, such as to the folder above. */
function stepBackInDialog(): boolean {
  const top = topModal()
  if (!top) return false
  if (!('el' in top.props && stepBackInSheet(top.props.el))) closeTopModal()
  return true
}

function closeTray(): void {
  session.trayCat = ''
  renderBoard()
}
