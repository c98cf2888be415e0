import type { AppContext } from './context.ts'

/** Leads back from the settings of editor and reports: to the list for a session never saved, as it is gone by then. */
export function leaveEditorSettings({ go, opening }: Pick<AppContext, 'go' | 'opening'>): void {
  if (opening.id) go('edit', opening)
  else go(opening.from === 'favs' ? 'favs' : 'dash')
}
