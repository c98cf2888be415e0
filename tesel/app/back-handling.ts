import { catchBack, takeEntryAway } from '../../common/history-entry.ts'
import { native } from '../../common/native.ts'
import { session } from '../model/session.ts'
import { showToast } from '../model/ui-store.ts'
import { backChain } from './back-chain.ts'
import { backToPlanner } from './embed/leave.ts'
import { confirmUnsaved } from './library/save-board.ts'

/** Each press of back closes the innermost thing that is open; only with nothing open does it lead out of the app. */
export function installBackHandling(): () => void {
  if (session.embed) return catchBack(backToPlanner)
  if (native) {
    const { exitApp } = native
    return native.onBackKey(leavingOnSecondPress(exitApp))
  }
  return catchBack(leavingOnSecondPress(leavePage))
}

const SECOND_PRESS = 2000

/** With nothing open, the first press only shows a hint; a second one soon after leaves the app. */
function leavingOnSecondPress(leave: () => void): () => Promise<void> {
  let firstPress = Number.NEGATIVE_INFINITY
  return async () => {
    if (backChain()) return
    const now = performance.now()
    if (now - firstPress > SECOND_PRESS) {
      firstPress = now
      showToast('Vuelve a pulsar atrás para salir')
    } else if (await confirmUnsaved()) leave()
  }
}

/**
 * Goes back past the app's own history entry and its page. A window that was opened for the app has no page before it,
 * and is closed if the browser allows. If the page stays, or is shown again later, it must handle back again.
 */
async function leavePage(): Promise<void> {
  await takeEntryAway()
  history.back()
  setTimeout(() => {
    window.close()
    installBackHandling()
  }, 350)
}
