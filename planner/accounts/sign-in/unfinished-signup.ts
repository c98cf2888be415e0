import { heldNames, hold } from '../../core/base/held.ts'

/**
 * Opening the mailed link leads away from the sign-up. A phone may have unloaded the page by the time somebody is
 * back, and many open the app a second time beside it: neither has given up, and the account must stay.
 */

const KEY = 'velmar-norba-auth-signup'

/** Says that somebody is signing up here, or has still to confirm the e-mail, until the answer is called. */
export function holdSignUp(): () => void {
  ofThisTab()?.setItem(KEY, 'on')
  const end = hold(KEY)
  return () => {
    ofThisTab()?.removeItem(KEY)
    end()
  }
}

/** Whether somebody was signing up in this tab, or is in another. */
export async function isSigningUp(): Promise<boolean> {
  return !!ofThisTab()?.getItem(KEY) || (await heldNames()).has(KEY)
}

/** What the browser keeps while the tab is open; nothing where storage is refused. */
function ofThisTab(): Storage | undefined {
  try {
    return sessionStorage
  } catch {
    return undefined
  }
}
