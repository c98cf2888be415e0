import { patchSessionStore } from '../sessions/session-store.ts'
import type { View } from './context.ts'
import { navMemory } from './editor-handover.ts'

/** Where the settings of the editor and the reports lead back to; the session editor fills it before it opens them. */
export const editorReturn: {
  /** The session that was being edited; absent for one never saved. */
  editId: string | undefined
  /** Where the editor itself had been opened from. */
  nav: View
  /** Has the calendar say again which of its days the session was open on. */
  toDay: () => void
} = { editId: undefined, nav: 'dash', toDay: () => {} }

/** For that page's own button and for back. */
export function leaveEditorSettings(go: (view: View) => void): void {
  const { editId, nav, toDay } = editorReturn
  if (editId) toDay()
  patchSessionStore({ editId })
  go(editId ? 'edit' : nav === 'favs' ? 'favs' : 'dash')
  // The editor was not opened from its settings.
  if (editId) navMemory.from = nav
}
