import { catchBack, takeEntryAway } from '../../common/history-entry.ts'
import { closeBottomSheet } from '../engine/commands.ts'
import { closeTopDialog } from './dom.ts'
import { acceptText } from './inline-text.ts'
import { stepBackInLibrary } from './library.ts'
import { closeSearch } from './panel.ts'
import { goHome, screens } from './screens.ts'
import { emptyHand } from './tools.ts'
import { closeViews } from './view-popover.ts'

/**
 * One press of "back" closes what lies on top. If nothing is open, it leads from the editor to the library, and from there
 * out of the page (`leave`).
 */
export function goBack(leave: () => void): void {
  if (closeTopDialog()) return
  if (screens.home) stepBackInLibrary() || leave()
  else closeBottomSheet() || closeViews() || acceptText() || emptyHand() || closeSearch() || goHome()
}

/** Outside the planner, the page listens to the browser's back button. Inside, the planner sends a message instead. */
export function listenToBack(): void {
  catchBack(() => goBack(leavePage))
}

/** Leaves the page. If there is no earlier page to go back to, this one stays open, and must listen for "back" again. */
async function leavePage(): Promise<void> {
  await takeEntryAway()
  history.back()
  setTimeout(listenToBack, 500)
}
