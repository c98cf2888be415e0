import { swallowEndingClick } from './ending-click.ts'
import { endWasLost } from './lost-touch.ts'

/** A position in the window. */
export interface Point {
  readonly x: number
  readonly y: number
}

/** The finger let go, the browser took the press away, or the screen was closed. */
type Ending = 'dropped' | 'cancelled' | 'gone'

/** What a long press has lifted, to be dragged. */
export interface Lifted {
  move(to: Point): void
  end(how: Ending, last: Point): void
}

interface HoldOptions<T> {
  ms: number
  /** How far the pointer may move within `ms`. */
  slack: number
  /** What a press would lift. */
  find(press: PointerEvent): T | null | undefined
  lift(found: T, at: Point): Lifted | undefined
  /** The press begins on text, and must not select it. */
  isOnText?: boolean
}

/** Lets a long press lift things in `area`, one at a time, until the returned function is called. */
export function liftByHolding<T>(
  area: HTMLElement,
  { ms, slack, find, lift, isOnText }: HoldOptions<T>,
): () => void {
  const watching = new AbortController()
  const { signal } = watching
  let endPress: ((how: Ending) => void) | undefined

  function begin(down: PointerEvent) {
    const found = endPress || down.button !== 0 ? undefined : find(down)
    if (!found) return
    const following = new AbortController()
    const options = { signal: following.signal, passive: false }
    let last: Point = down
    let lifted: Lifted | undefined
    const holdTimer = setTimeout(() => {
      lifted = lift(found, last)
      if (!lifted) end('cancelled')
    }, ms)

    function move(to: Point) {
      last = to
      if (lifted) lifted.move(to)
      else if (Math.hypot(to.x - down.x, to.y - down.y) > slack) end('cancelled')
    }

    function end(how: Ending) {
      clearTimeout(holdTimer)
      following.abort()
      endPress = undefined
      if (!lifted) return
      swallowEndingClick()
      lifted.end(how, last)
    }
    endPress = end

    const isOwn = ({ pointerId }: PointerEvent) => pointerId === down.pointerId
    window.addEventListener('pointermove', event => isOwn(event) && move(event), options)
    window.addEventListener('pointerup', event => isOwn(event) && end('dropped'), options)
    window.addEventListener('pointercancel', event => isOwn(event) && end('cancelled'), options)
    // The end of a touch may never arrive. Without this, nothing could be lifted again.
    const endLost = (next: PointerEvent) => endWasLost(down, next) && end('cancelled')
    window.addEventListener('pointerdown', endLost, { ...options, capture: true })
    for (const type of ['contextmenu', 'dragstart', ...(isOnText ? ['selectstart'] : [])])
      window.addEventListener(type, event => event.preventDefault(), options)

    // If a second finger scrolled the page, the browser would cancel the press of the first.
    const holdPage = (event: TouchEvent) => lifted && event.cancelable && event.preventDefault()
    area.addEventListener('touchmove', holdPage, options)

    // If lifting takes the touched element out of the page, the browser reports the touch only to that element.
    const touched = down.target as HTMLElement
    const moveTouch = (event: TouchEvent) => {
      if (lifted && event.cancelable) event.preventDefault()
      const [finger] = event.targetTouches
      if (finger && !touched.isConnected) move({ x: finger.clientX, y: finger.clientY })
    }
    touched.addEventListener('touchmove', moveTouch, options)
    // Touches that began on the element's children bubble up to it, and don't end this press.
    const endTouch = (how: Ending) => (event: TouchEvent) =>
      event.target === touched && !event.targetTouches.length && end(how)
    touched.addEventListener('touchend', endTouch('dropped'), options)
    touched.addEventListener('touchcancel', endTouch('cancelled'), options)
  }

  area.addEventListener('pointerdown', begin, { signal })
  // Browsers let `holdPage` stop the scrolling only if such a listener was there before the touch began.
  area.addEventListener('touchmove', () => undefined, { signal, passive: false })
  return () => {
    watching.abort()
    endPress?.('gone')
  }
}
