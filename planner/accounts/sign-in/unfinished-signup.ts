import { readLocal, removeLocal, writeLocal } from '../../../common/local-storage.ts'
import { heldNames, holdName } from '../../core/base/held.ts'
import { ageOf } from '../../core/cloud/waiting-times.ts'
import { dropWork, keepWork, readWork, type WorkKey } from '../../core/profile/device-work.ts'
import { DAY_MS } from '../../core/time/day-numbers.ts'

/**
 * Remembers an unfinished sign-up, so that its account is not deleted as given up. To open the mailed link, people leave the
 * app: the phone may end it meanwhile, and many people then open it a second time.
 */

const KEY = 'velmar-norba-auth-signup'
/** A second copy, as local storage reaches the disk late. On a full device there is only the one in local storage. */
const WORK: WorkKey = ['', '', 'signup']

/** Marks a sign-up as in progress, the wait for the confirmed e-mail included, until the returned function is called. */
export function holdSignUp(): () => void {
  writeLocal(KEY, `${Date.now()}`)
  void keepWork(WORK, { at: Date.now() })
  const end = holdName(KEY)
  return () => {
    removeLocal(KEY)
    void dropWork(WORK)
    end()
  }
}

/** Whether a sign-up is open in any tab, or was when the app was closed. After a day it counts as given up. */
export async function isSigningUp(): Promise<boolean> {
  const at = readLocal(KEY) ?? (await readWork(WORK))?.at
  return ageOf(Number(at)) < DAY_MS || (await heldNames()).has(KEY)
}
