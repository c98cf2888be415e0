import { swallowEndingClick } from '../../../common/ending-click.ts'

/** Closes a side sheet when a finger pushes it to the left, far or fast enough. Returns a function that stops listening. */
export function swipeToClose(panel: HTMLElement, close: () => void): () => void {
  const backdrop = panel.closest<HTMLElement>('.sheet')!
  const listening = new AbortController()
  const { signal } = listening
  let touch: { x: number; y: number; since: number; pushed: number; isPushing: boolean } | undefined

  function start({ touches, timeStamp }: TouchEvent): void {
    // A second finger came down, or the end of the last touch never arrived.
    if (touch?.isPushing) show(0, 1, SLIDE_MS)
    const [finger] = touches
    touch =
      touches.length === 1
        ? { x: finger!.clientX, y: finger!.clientY, since: timeStamp, pushed: 0, isPushing: false }
        : undefined
  }

  function move(event: TouchEvent): void {
    // The touch is already used for something else: a card is being carried, or the list scrolls.
    if (event.defaultPrevented || !event.cancelable) touch = undefined
    if (!touch) return
    const dx = event.touches[0]!.clientX - touch.x
    const dy = Math.abs(event.touches[0]!.clientY - touch.y)
    if (!touch.isPushing) {
      if (dx < -PUSH_DISTANCE && -dx > 1.4 * dy) touch.isPushing = true
      else if (dy > GIVE_UP_DISTANCE || dx > GIVE_UP_DISTANCE) touch = undefined
      if (!touch?.isPushing) return
    }
    event.preventDefault()
    touch.pushed = Math.max(0, -dx)
    show(-touch.pushed, Math.max(0.35, 1 - touch.pushed / (1.4 * panel.offsetWidth)), 0)
  }

  function end({ timeStamp }: TouchEvent): void {
    if (!touch?.isPushing) return
    const { pushed, since } = touch
    touch = undefined
    swallowEndingClick()
    if (pushed > 0.28 * panel.offsetWidth || (pushed > 40 && timeStamp - since < FLICK_MS)) {
      show(-1.05 * panel.offsetWidth, 0, SLIDE_MS)
      setTimeout(() => signal.aborted || close(), SLIDE_MS)
    } else show(0, 1, SLIDE_MS)
  }

  /** Moves the sheet, and darkens the board behind it. The backdrop's opacity can't be used: the sheet would fade, too. */
  function show(left: number, darkness: number, duration: number): void {
    panel.style.transition = `translate ${duration}ms`
    panel.style.translate = `${left}px`
    backdrop.style.transition = `background-color ${duration}ms`
    backdrop.style.backgroundColor =
      darkness === 1 ? '' : `color-mix(in srgb, var(--scrim) ${100 * darkness}%, transparent)`
  }

  panel.addEventListener('touchstart', start, { passive: true, signal })
  panel.addEventListener('touchmove', move, { passive: false, signal })
  panel.addEventListener('touchend', end, { signal })
  panel.addEventListener('touchcancel', end, { signal })
  return () => listening.abort()
}

/** How many pixels a finger moves before it is clear that it pushes the sheet, or that it goes another way. */
const PUSH_DISTANCE = 14
const GIVE_UP_DISTANCE = 16

/** In milliseconds: how long a flick lasts at most, and how long the sheet slides away or back. */
const FLICK_MS = 260
const SLIDE_MS = 180
