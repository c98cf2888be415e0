/** What the preference `alock` says: minutes without a touch, or "leave" for as soon as the app is left. */
type AutoLock = string | undefined

const LOOK_MS = 10_000
/** How long the app can be left before "leave" locks it: a glance at another app must not. */
const LEFT_MS = 3000
/** A device may correct its own clock by this much. If it was set back further, somebody did that. */
const CORRECTION_MS = 60_000
const ACTIVITY = ['pointerdown', 'keydown', 'touchstart', 'scroll']

/** Whether the app must be locked after nobody has used it for `awayMs`. The phone may have closed it in the meantime. */
export function isLockDue(setting: AutoLock, awayMs: number): boolean {
  if (!setting) return false
  const limitMs = setting === 'leave' ? LEFT_MS : Number.parseInt(setting, 10) * 60_000
  // A negative time means that somebody has set the clock back.
  return awayMs >= limitMs || awayMs < -CORRECTION_MS
}

/** Two clocks, since people can set the first one back, and the second may stand still while the device sleeps. */
const clocks = () => [Date.now(), performance.now()]

/** Calls `lock` once the app has been left alone for as long as `setting` says. The returned function ends this. */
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
  const noteActivity = () => {
    // The touch that wakes a sleeping device may come before the timer, and must find the app locked.
    lockAtRest()
    activeAt = clocks()
  }
  // Listens in the capture phase: the page's own handlers may stop an event.
  const hear = (source: Document | null) => {
    if (!source || heard.has(source)) return
    heard.add(source)
    for (const type of ACTIVITY)
      source.addEventListener(type, noteActivity, { capture: true, passive: true, signal })
  }
  const onVisibilityChange = () => {
    if (page.hidden) hiddenAt = clocks()
    else if (locksAtRest) look()
    else if (hiddenAt && isDue(hiddenAt)) lock()
  }

  const timer = setInterval(look, LOOK_MS)
  hear(page)
  page.addEventListener('visibilitychange', onVisibilityChange, { signal })
  return () => {
    clearInterval(timer)
    watching.abort()
  }
}
