/** What the preference `alock` says: minutes without a touch, or "leave" for as soon as the app is left. */
type AutoLock = string | undefined

const LOOK_MS = 10_000
/** A glance at another app locks nothing. */
const LEFT_MS = 3000
/** How far back a device sets its clock by itself. */
const CORRECTION_MS = 60_000
const ACTIVITY = ['pointerdown', 'keydown', 'touchstart', 'scroll']

/** Whether an app that was left so long ago, and perhaps closed by the phone since, is to be locked. */
export function isLockDue(setting: AutoLock, awayMs: number): boolean {
  if (!setting) return false
  const limitMs = setting === 'leave' ? LEFT_MS : Number.parseInt(setting, 10) * 60_000
  // A negative time means that somebody has set the clock back.
  return awayMs >= limitMs || awayMs < -CORRECTION_MS
}

/** People can set the first clock back, and the second may stand still while the device sleeps. */
const clocks = () => [Date.now(), performance.now()]

/** Calls `lock` once the app has been left alone, until the returned function is called. */
export function watchAutoLock(setting: AutoLock, lock: () => void, page: Document = document): () => void {
  if (!setting) return () => {}
  const locksAtRest = setting !== 'leave'
  let activeAt = clocks()
  let hiddenAt: number[] | undefined
  const heard = new WeakSet<Document>()
  const watching = new AbortController()
  const { signal } = watching

  const isDue = (since: number[]) => clocks().some((now, i) => isLockDue(setting, now - since[i]!))
  const lockAtRest = () => {
    if (locksAtRest && isDue(activeAt)) lock()
  }
  const look = () => {
    // Touches in the board app or the physical editor reach only the page in their frame.
    for (const frame of page.querySelectorAll('iframe')) hear(frame.contentDocument)
    lockAtRest()
  }
  const active = () => {
    // The touch that wakes a sleeping device may come before the timer, and must find the app locked.
    lockAtRest()
    activeAt = clocks()
  }
  // Listens in the capture phase: the page's own handlers may stop an event.
  const hear = (source: Document | null) => {
    if (!source || heard.has(source)) return
    heard.add(source)
    for (const type of ACTIVITY)
      source.addEventListener(type, active, { capture: true, passive: true, signal })
  }
  const change = () => {
    if (page.hidden) hiddenAt = clocks()
    else if (locksAtRest) look()
    else if (hiddenAt && isDue(hiddenAt)) lock()
  }

  const timer = setInterval(look, LOOK_MS)
  hear(page)
  page.addEventListener('visibilitychange', change, { signal })
  return () => {
    clearInterval(timer)
    watching.abort()
  }
}
