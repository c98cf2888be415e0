import type { AppContext } from './context.ts'

/** From the settings of the editor and the reports, by their own button or back. A session never saved is gone by then. */
export function leaveEditorSettings({ go, opening }: Pick<AppContext, 'go' | 'opening'>): void {
  if (opening.id) go('edit', opening)
  else go(opening.from === 'favs' ? 'favs' : 'dash')
}
