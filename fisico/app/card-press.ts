import type { Point } from '../engine/points.ts'
import { type Card, cardAt } from './cards.ts'

/** A press counts as held after this many milliseconds, if it has moved by no more than `STILL` pixels. */
const HOLD = 450
const STILL = 8

/** Calls `tap` when a card is tapped, and `hold` when a press on it is held, or when it is clicked with the right button. */
export function listenForCards(
  list: HTMLElement,
  { tap, hold }: { tap(card: Card): void; hold(card: Card, at: Point): void },
): void {
  let timer: ReturnType<typeof setTimeout> | undefined
  let from: Point = [0, 0]
  const cancel = () => clearTimeout(timer)

  list.addEventListener('pointerdown', ({ target, button, clientX, clientY }) => {
    cancel()
    const card = cardAt(target as Element)
    if (!card || button) return
    from = [clientX, clientY]
    timer = setTimeout(() => hold(card, from), HOLD)
  })
  list.addEventListener('pointermove', ({ clientX, clientY }) => {
    if (Math.hypot(clientX - from[0], clientY - from[1]) > STILL) cancel()
  })
  for (const end of ['pointerup', 'pointercancel', 'pointerleave'] as const)
    list.addEventListener(end, cancel)
  list.addEventListener('scroll', cancel)

  list.addEventListener('contextmenu', event => {
    const card = cardAt(event.target as Element)
    if (!card) return
    event.preventDefault()
    hold(card, [event.clientX, event.clientY])
  })
  list.addEventListener('click', ({ target }) => {
    const card = cardAt(target as Element)
    if (card) tap(card)
  })
}
