/** On a line that swallows everything, the device's own word has to do. */
const LIMIT_MS = 4000

/**
 * Runs the start's talk with the sign-in service within a limit of time. Its client waits half a minute for each answer
 * before it tells who is signed in, and has no setting for that: meanwhile its requests are ended from here.
 */
export async function withinSignInLimit(start: () => Promise<void>): Promise<void> {
  const { fetch } = globalThis
  const limit = AbortSignal.timeout(LIMIT_MS)
  globalThis.fetch = (address, options) => fetch(address, { signal: limit, ...options })
  try {
    await start()
  } finally {
    globalThis.fetch = fetch
  }
}
