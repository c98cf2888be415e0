/** What the preference `alock` says: minutes without a touch, or "leave" for as soon as the app is left. */
type AutoLock = string | undefined

const LOOK_MS = 10_000
/** A glance at another app locks nothing. */
const LEFT_MS = 3000
const ACTIVITY = ['pointerdown', 'keydown', 'touchstart', 'scroll']

/** Calls `lock` once the app has been left alone; watches until the answer is called. */
export function watchAutoLock(setting: AutoLock, lock: () => void, page: Document = document): () => void {
  if (!setting) return () => {}
  const restMs = (Number.parseInt(setting, 10) || Number.POSITIVE_INFINITY) * 60_000
  let lastActivity = Date.now()
  let hiddenAt = 0

  const look = () => {
    if (Date.now() - lastActivity >= restMs) lock()
  }
  const active = () => {
    lastActivity = Date.now()
  }
  const change = () => {
    if (page.hidden) hiddenAt = Date.now()
    else if (setting === 'leave' && hiddenAt && Date.now() - hiddenAt >= LEFT_MS) lock()
    else look()
  }

  const timer = setInterval(look, LOOK_MS)
  // Before the page's own handlers, which may keep an event to themselves.
  for (const type of ACTIVITY) page.addEventListener(type, active, { capture: true, passive: true })
  page.addEventListener('visibilitychange', change)
  return () => {
    clearInterval(timer)
    for (const type of ACTIVITY) page.removeEventListener(type, active, { capture: true })
    page.removeEventListener('visibilitychange', change)
  }
}
