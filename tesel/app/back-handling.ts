import { catchBack, takeEntryAway } from '../../common/history-entry.ts'
import { native } from '../../common/native.ts'
import { session } from '../model/session.ts'
import { showToast } from '../model/ui-store.ts'
import { backChain } from './back-chain.ts'
import { stepBackOrLeave } from './embed/leave.ts'
import { confirmUnsaved } from './library/save-board.ts'

/** Each press of "back" closes the innermost thing that is open. If nothing is open, it leads out of the app. */
export function installBackHandling(): () => void {
  if (session.embed) return catchBack(stepBackOrLeave)
  if (native) {
    const { exitApp } = native
    return native.onBackKey(leavingOnSecondPress(exitApp))
  }
  return catchBack(leavingOnSecondPress(leavePage))
}

const SECOND_PRESS_MS = 2000

/** With nothing open, the first press only shows a hint; a second one soon after leaves the app. */
function leavingOnSecondPress(leave: () => void): () => Promise<void> {
  let firstPress = Number.NEGATIVE_INFINITY
  return async () => {
    if (backChain()) return
    const now = performance.now()
    if (now - firstPress > SECOND_PRESS_MS) {
      firstPress = now
      showToast('Vuelve a pulsar atrás para salir')
    } else if (await confirmUnsaved()) leave()
  }
}

/** Goes back to the page that was open before the app, if there was one; otherwise closes the window. */
async function leavePage(): Promise<void> {
  await takeEntryAway()
  history.back()
  // This runs only if the page is still there, or when it is shown again later. If the browser doesn't let the app close
  // the window, the app must handle "back" again.
  setTimeout(() => {
    window.close()
    installBackHandling()
  }, 350)
}
