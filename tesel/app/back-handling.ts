import { catchBack, takeEntryAway } from '../../common/history-entry.ts'
import { native } from '../../common/native.ts'
import { session } from '../model/session.ts'
import { showToast } from '../model/ui-store.ts'
import { backChain } from './back-chain.ts'
import { backToPlanner } from './embed/leave.ts'
import { confirmUnsaved } from './library/save-board.ts'

/** Every way back goes through one chain; only when nothing is left to undo does it lead out of the app. */
export function installBackHandling(): () => void {
  if (session.embed) return catchBack(backToPlanner)
  if (native) {
    const { exitApp } = native
    return native.onBackKey(leavingOnSecondPress(exitApp))
  }
  return catchBack(leavingOnSecondPress(leavePage))
}

const SECOND_PRESS = 2000

/** The first press that finds nothing to undo only says what another one does. */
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
 * Past the app's own entry and its page. A window that was opened for the app has nothing before that, and not each
 * can be closed from here. A page that stays, or that the browser shows again as it was, goes on hearing back.
 */
async function leavePage(): Promise<void> {
  await takeEntryAway()
  history.back()
  setTimeout(() => {
    window.close()
    installBackHandling()
  }, 350)
}
