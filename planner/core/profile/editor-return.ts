import type { AppContext } from './context.ts'

/** Goes from the editor's settings back to the session, or to the list if that session was never saved. */
export function leaveEditorSettings({ go, opening }: Pick<AppContext, 'go' | 'opening'>): void {
  if (opening.id) go('edit', opening)
  else go(opening.from === 'favs' ? 'favs' : 'dash')
}
