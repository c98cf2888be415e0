/**
 * Opening the mailed link leads away from the sign-up. A phone may have unloaded the page by the time somebody is
 * back, and many open the app a second time beside it: neither has given up, and the account must stay.
 */

const KEY = 'velmar-norba-auth-signup'

/** Says that somebody is signing up here, or has still to confirm the e-mail, until the answer is called. */
export function holdSignUp(): () => void {
  ofThisTab()?.setItem(KEY, 'on')
  let end = () => {}
  const ended = new Promise<void>(resolve => {
    end = resolve
  })
  // Other tabs see who holds a lock, and it goes with the page.
  navigator.locks?.request(KEY, { mode: 'shared' }, () => ended).catch(() => {})
  return () => {
    ofThisTab()?.removeItem(KEY)
    end()
  }
}

/** Whether somebody was signing up in this tab, or is in another. */
export async function isSigningUp(): Promise<boolean> {
  if (ofThisTab()?.getItem(KEY)) return true
  const locks = await navigator.locks?.query().catch(() => undefined)
  return !!locks?.held?.some(({ name }) => name === KEY)
}

/** What the browser keeps while the tab is open; nothing where storage is refused. */
function ofThisTab(): Storage | undefined {
  try {
    return sessionStorage
  } catch {
    return undefined
  }
}
