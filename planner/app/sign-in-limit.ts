/** After this time, the app starts with the account that this device knows. */
const LIMIT_MS = 2000

/** The requests that check an account which is signed in already. */
const ACCOUNT_CHECK = /accounts:lookup|\/v1\/token/

/**
 * Runs `start`, which asks the sign-in service who is signed in, and aborts its requests after a while; returns whether
 * it had to. The service's client would wait half a minute for each of them, and has no setting for that.
 */
export async function withinSignInLimit(start: () => Promise<void>): Promise<boolean> {
  const { fetch } = globalThis
  const limit = AbortSignal.timeout(LIMIT_MS)
  let wasAborted = false
  const lift = () => {
    globalThis.fetch = fetch
  }
  globalThis.fetch = async (address, options) => {
    if (ACCOUNT_CHECK.test(String(address)))
      return fetch(address, { signal: limit, ...options }).catch(error => {
        wasAborted ||= error === limit.reason
        throw error
      })
    // Any other request belongs to a sign-in with Google. From then on nothing is limited, as that may take longer.
    lift()
    return fetch(address, options)
  }
  await start().finally(lift)
  return wasAborted
}
