import { catchBack, takeEntryAway } from '../../common/history-entry.ts'
import { closeSheet } from '../engine/commands.ts'
import { closeTopDialog } from './dom.ts'
import { acceptText } from './inline-text.ts'
import { stepBackInLibrary } from './library.ts'
import { closeSearch } from './panel.ts'
import { goHome, screens } from './screens.ts'
import { emptyHand } from './tools.ts'
import { closeViews } from './view-popover.ts'

/** One press of back does away with what lies on top. Behind everything else the editor leads to the library. */
export function goBack(leave: () => void): void {
  if (closeTopDialog()) return
  if (screens.home) stepBackInLibrary() || leave()
  else closeSheet() || closeViews() || acceptText() || emptyHand() || closeSearch() || goHome()
}

/** The page without the planner hears the browser's back itself. */
export function listenToBack(): void {
  catchBack(() => goBack(leavePage))
}

/** A window that was opened for the page has nothing before it, and it stays. */
async function leavePage(): Promise<void> {
  await takeEntryAway()
  history.back()
  setTimeout(listenToBack, 500)
}
