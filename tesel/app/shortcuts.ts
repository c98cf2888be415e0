import { pickTool } from '../editor/canvas/tool-state.ts'
import { cancelTwoTapLine } from '../editor/canvas/two-tap.ts'
import { runShortcut } from '../editor/commands/commands.ts'
import { closeMenu, closeTopModal, hasOpenModal, modalStore } from '../editor/dialogs/modal-store.ts'
import { clearSelection, isAnythingSelected } from '../editor/items/selection.ts'
import { leaveSketchMode } from '../editor/sketch/sketch-mode.ts'
import { session } from '../model/session.ts'
import { saveOpenBoard } from './planner-or-library.ts'

/** Handles the shortcuts of the whole app. Those of the editor's commands are listed with the commands. */
export function handleShortcut(event: KeyboardEvent): void {
  const target = event.target as Element | null
  const { key, ctrlKey, metaKey } = event
  const saves = (ctrlKey || metaKey) && key.toLowerCase() === 's'
  // Also while typing: the browser would otherwise save the page.
  if (saves) event.preventDefault()
  else if (target?.closest?.(FIELDS)) return
  const sketching = session.lapiz.on
  if (hasOpenModal()) {
    if (key === 'Escape') closeTopModal()
  } else if (saves) saveOpenBoard()
  else if (key === 'Escape') letGo()
  else if (key === 'Enter' && !sketching) finish(event)
  else runShortcut(event)
}

/** Text fields need the keys themselves; checkboxes and radio buttons don't. */
const FIELDS = 'input:not([type="checkbox"], [type="radio"]), textarea, select'

/** Escape ends one thing at a time, beginning with an open menu. */
function letGo(): void {
  if (modalStore.getState().menu) closeMenu()
  else if (session.lapiz.on) void leaveSketchMode()
  else if (cancelTwoTapLine()) return
  else if (session.tool === 'select') clearSelection()
  else pickTool(null)
}

/** Enter puts the active tool away. Without one it clears the selection, unless it presses a focused button. */
function finish(event: KeyboardEvent): void {
  const isOnButton = (event.target as Element | null)?.closest?.('button')
  if (session.tool !== 'select') pickTool(null)
  else if (!isOnButton && isAnythingSelected() && document.querySelector('#pop:not([hidden])'))
    clearSelection()
  else return
  event.preventDefault()
}
