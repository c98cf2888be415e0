/**
 * Opening the mailed link leads away from the sign-up. A phone may have unloaded the page by the time somebody is
 * back, and many open the app a second time beside it: neither has given up, and the account must stay.
 */

/** Kept by the browser for this tab alone, for as long as it is open. */
const KEY = 'velmar-norba-auth-signup'

/** Says that somebody is signing up here, or has still to confirm the e-mail, until the answer is called. */
export function holdSignUp(): () => void {
  sessionStorage.setItem(KEY, 'on')
  let end = () => {}
  const ended = new Promise<void>(resolve => {
    end = resolve
  })
  // Other tabs see who holds a lock, and it goes with the page.
  navigator.locks?.request(KEY, { mode: 'shared' }, () => ended)
  return () => {
    sessionStorage.removeItem(KEY)
    end()
  }
}

/** Whether somebody was signing up in this tab, or is in another. */
export async function isSigningUp(): Promise<boolean> {
  if (sessionStorage.getItem(KEY)) return true
  const locks = await navigator.locks?.query()
  return !!locks?.held?.some(({ name }) => name === KEY)
}
