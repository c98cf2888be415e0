import { randomText } from './text.ts'

/**
 * A name for each open window of an app, by which it knows its own unsaved work among that of the others. It stays when
 * the page is reloaded, and ends with the window.
 */
export interface WindowName {
  /** The window's name before the page was reloaded; `null` in a new window. */
  before(): string | null
  /** Takes the first of `names` that no other open window has, else a new one. */
  take(names: readonly string[]): Promise<string>
}

export function windowName(app: 'velmar-fisico' | 'velmar-tesel'): WindowName {
  const key = `${app}-ventana`
  let own: string | undefined
  let letGo = () => {}

  /**
   * Takes the name if no other window has it. `isOwn`: this window had it before the page was reloaded. The old page may
   * still hold it for a moment, so this waits.
   */
  function tryToTake(name: string, isOwn: boolean): Promise<boolean> {
    const locks = globalThis.navigator?.locks
    if (!locks) return Promise.resolve(true)
    const options = isOwn ? { signal: AbortSignal.timeout(1500) } : { ifAvailable: true }
    return new Promise(answer => {
      const held = (lock: Lock | null) => {
        answer(!!lock)
        return lock && new Promise<void>(done => (letGo = done))
      }
      // Where the browser refuses locks, every name counts as free.
      locks.request(`${app}-${name}`, options, held).catch(({ name }) => answer(name !== 'TimeoutError'))
    })
  }

  async function firstFree(names: readonly string[]): Promise<string> {
    for (const name of new Set(names)) if (await tryToTake(name, name === before())) return name
    const name = randomText(7)
    await tryToTake(name, false)
    return name
  }

  function before(): string | null {
    try {
      return sessionStorage.getItem(key)
    } catch {
      return null
    }
  }

  // Released here, since the next page in this window starts before the browser has cleared this one away.
  globalThis.addEventListener?.('pagehide', () => letGo())
  globalThis.addEventListener?.('pageshow', ({ persisted }) => {
    if (persisted && own !== undefined) void tryToTake(own, true)
  })

  return {
    before,
    async take(names) {
      own = await firstFree(names)
      try {
        sessionStorage.setItem(key, own)
      } catch {}
      return own
    },
  }
}
