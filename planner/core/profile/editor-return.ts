import type { AppContext } from './context.ts'

/** Leads from the editor's settings back to the session, or to the list if it was never saved: it is gone by then. */
export function leaveEditorSettings({ go, opening }: Pick<AppContext, 'go' | 'opening'>): void {
  if (opening.id) go('edit', opening)
  else go(opening.from === 'favs' ? 'favs' : 'dash')
}
