/** When requests hang, the cached answer is used. */
const LIMIT_MS = 4000

/** Asks about whoever is signed in already. Nobody waits for these; a sign-in under way may take its time. */
const QUESTION = /accounts:lookup|\/v1\/token/

/**
 * Runs the start's talk with the sign-in service, and ends its questions after a while if nothing has been answered.
 * Its client waits half a minute for each before it tells who is signed in, and has no setting for that.
 */
export async function withinSignInLimit(start: () => Promise<void>): Promise<void> {
  const { fetch } = globalThis
  const limit = AbortSignal.timeout(LIMIT_MS)
  const lift = () => {
    globalThis.fetch = fetch
  }
  globalThis.fetch = async (address, options) => {
    const signal = QUESTION.test(String(address)) ? limit : null
    const answer = await fetch(address, { signal, ...options })
    lift()
    return answer
  }
  await start().finally(lift)
}
