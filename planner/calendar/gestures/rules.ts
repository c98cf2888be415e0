/** How far and how fast a gesture must be to count, in pixels of the screen and milliseconds. */

/** Returns 1, for the next period, after a swipe to the left, -1 after one to the right, and 0 after any other movement. */
export function swipeSteps(dx: number, dy: number, elapsed: number): number {
  return Math.abs(dx) >= 70 && Math.abs(dx) > 2 * Math.abs(dy) && elapsed < 700 ? -Math.sign(dx) : 0
}

export type Pull = 'open' | 'close'

/** Returns what a pull could do to the summary's sheet now. That depends on where the page is scrolled to. */
type PossiblePull = () => Pull | undefined

/** Follows a finger. A pull counts once, and only if it was possible when the finger came down, before any scrolling. */
export function fingerPull(possible: PossiblePull) {
  let from = 0
  let armed: Pull | undefined
  return {
    start(y: number): void {
      from = y
      armed = possible()
    },
    move(y: number): Pull | undefined {
      const pull = pullOf(from - y, 90)
      if (!pull || pull !== armed) return
      armed = undefined
      return pull
    },
  }
}

/** The same for a wheel. A new pull begins after a pause, and when the direction changes. */
export function wheelPull(possible: PossiblePull) {
  let total = 0
  let last = Number.NEGATIVE_INFINITY
  let armed: Pull | undefined
  return (distance: number, time: number): Pull | undefined => {
    if (time - last > 220 || distance * total < 0) {
      total = 0
      armed = possible()
    }
    last = time
    total += distance
    const pull = pullOf(total, 180)
    if (!pull || pull !== armed) return
    armed = undefined
    return pull
  }
}

function pullOf(down: number, least: number): Pull | undefined {
  if (Math.abs(down) > least) return down > 0 ? 'open' : 'close'
}

export interface StoppedPage {
  /** Scroll positions: where the page has come to rest, where the month fills the window, and the end of the page. */
  readonly y: number
  readonly target: number
  readonly max: number
  readonly wentUp: boolean
  /** Of the window. */
  readonly height: number
  readonly isPhone: boolean
}

/**
 * Whether the page scrolls on to the month's grid by itself. After scrolling up, it does so only from nearby, as the coach
 * may want to see the header.
 */
export function snapsToGrid({ y, target, max, wentUp, height, isPhone }: StoppedPage): boolean {
  const distance = Math.abs(target - y)
  if (y <= 4 || distance <= 2) return false
  if (!isPhone) return y < target && distance < height * (wentUp ? 0.25 : 0.8)
  // A phone's page that is past the grid returns to it only if hardly anything lies below.
  if (y > target && max > target + 8) return false
  return distance < (wentUp ? 60 : height / 3)
}
