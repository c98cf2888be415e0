/** When requests hang, the account that this device knows is used. */
const LIMIT_MS = 2000

/** Asks about whoever is signed in already. */
const QUESTION = /accounts:lookup|\/v1\/token/

/**
 * Runs the start's talk with the sign-in service, and ends its questions after a while: then the answer is `true`. The
 * service's client waits half a minute for each before it tells who is signed in, and has no setting for that.
 */
export async function withinSignInLimit(start: () => Promise<void>): Promise<boolean> {
  const { fetch } = globalThis
  const limit = AbortSignal.timeout(LIMIT_MS)
  let isCut = false
  const lift = () => {
    globalThis.fetch = fetch
  }
  globalThis.fetch = async (address, options) => {
    if (QUESTION.test(String(address)))
      return fetch(address, { signal: limit, ...options }).catch(error => {
        isCut ||= error === limit.reason
        throw error
      })
    // Somebody comes back from Google's page: a sign-in takes its time, and asks the same questions at its end.
    lift()
    return fetch(address, options)
  }
  await start().finally(lift)
  return isCut
}
