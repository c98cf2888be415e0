import { readLocal, removeLocal, writeLocal } from '../../../common/local-storage.ts'
import { heldNames, hold } from '../../core/base/held.ts'
import { ageOf } from '../../core/cloud/line.ts'
import { dropWork, keepWork, readWork, type WorkKey } from '../../core/profile/device-work.ts'
import { DAY_MS } from '../../core/time/day-numbers.ts'

/**
 * Opening the mailed link leads away from the sign-up. A phone may have ended the whole app by the time somebody is
 * back, and many open the app a second time beside it: neither has given up, and the account must stay.
 */

const KEY = 'velmar-norba-auth-signup'
/** Local storage reaches the disk late; a full device has nothing else. */
const WORK: WorkKey = ['', '', 'signup']

/** Says that somebody is signing up here, or has still to confirm the e-mail, until the answer is called. */
export function holdSignUp(): () => void {
  writeLocal(KEY, `${Date.now()}`)
  void keepWork(WORK, { at: Date.now() })
  const end = hold(KEY)
  return () => {
    removeLocal(KEY)
    void dropWork(WORK)
    end()
  }
}

/** Whether somebody is signing up in some tab, or was until the app was closed. Who isn't back after a day has given up. */
export async function isSigningUp(): Promise<boolean> {
  const at = readLocal(KEY) ?? (await readWork(WORK))?.at
  return ageOf(Number(at)) < DAY_MS || (await heldNames()).has(KEY)
}
