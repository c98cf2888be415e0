/** When requests hang, the account that this device knows is used. */
const LIMIT_MS = 2000

/** Asks about whoever is signed in already. Nobody waits for these; a sign-in under way may take its time. */
const QUESTION = /accounts:lookup|\/v1\/token/

/**
 * Runs the start's talk with the sign-in service, and ends its questions after a while if nothing has been answered:
 * then the line is silent, and the answer `true`. The service's client waits half a minute for each question before it
 * tells who is signed in, and has no setting for that.
 */
export async function withinSignInLimit(start: () => Promise<void>): Promise<boolean> {
  const { fetch } = globalThis
  const limit = AbortSignal.timeout(LIMIT_MS)
  let isSilent = false
  const lift = () => {
    globalThis.fetch = fetch
  }
  globalThis.fetch = async (address, options) => {
    const signal = QUESTION.test(String(address)) ? limit : null
    try {
      const answer = await fetch(address, { signal, ...options })
      lift()
      return answer
    } catch (error) {
      isSilent ||= error === limit.reason
      throw error
    }
  }
  await start().finally(lift)
  return isSilent
}
