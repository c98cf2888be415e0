/** What the preference `alock` says: minutes without a touch, or "leave" for as soon as the app is left. */
type AutoLock = string | undefined

const LOOK_MS = 10_000
/** A glance at another app locks nothing. */
const LEFT_MS = 3000
const ACTIVITY = ['pointerdown', 'keydown', 'touchstart', 'scroll']

function restOf(setting: string): number {
  return (Number.parseInt(setting, 10) || Number.POSITIVE_INFINITY) * 60_000
}

/** Whether an app that was closed, perhaps by the phone, would be locked by now. */
export function isLockDue(setting: AutoLock, awayMs: number): boolean {
  return !!setting && awayMs >= (setting === 'leave' ? LEFT_MS : restOf(setting))
}

/** Calls `lock` once the app has been left alone; watches until the answer is called. */
export function watchAutoLock(setting: AutoLock, lock: () => void, page: Document = document): () => void {
  if (!setting) return () => {}
  const restMs = restOf(setting)
  let lastActivity = Date.now()
  let hiddenAt = 0
  const heard = new WeakSet<Document>()
  const watching = new AbortController()
  const { signal } = watching

  const look = () => {
    // A coach who draws in the board app or the physical editor touches a page of its own.
    for (const frame of page.querySelectorAll('iframe')) hear(frame.contentDocument)
    if (Date.now() - lastActivity >= restMs) lock()
  }
  const active = () => {
    lastActivity = Date.now()
  }
  // Before the page's own handlers, which may keep an event to themselves.
  const hear = (source: Document | null) => {
    if (!source || heard.has(source)) return
    heard.add(source)
    for (const type of ACTIVITY)
      source.addEventListener(type, active, { capture: true, passive: true, signal })
  }
  const change = () => {
    if (page.hidden) hiddenAt = Date.now()
    else if (setting === 'leave' && hiddenAt && Date.now() - hiddenAt >= LEFT_MS) lock()
    else look()
  }

  const timer = setInterval(look, LOOK_MS)
  hear(page)
  page.addEventListener('visibilitychange', change, { signal })
  return () => {
    clearInterval(timer)
    watching.abort()
  }
}
