import { isTypingField } from '../../../shell/typing/text-fields.ts'
import type { DropTarget } from '../model/block-list.ts'
import { type CarriedCard, carryCard, type Point } from './carried-card.ts'
import { cardOf } from './show-card.ts'

const HOLD_MS = 350
/** How far a press may slip and still be held. */
const SLACK = 8

interface DragEvents {
  /** Folds all cards and shows the empty parts. */
  onLift(): void
  /** Takes that back. Without a target the block stays where it was. */
  onDrop(id: string, target: DropTarget | undefined): void
}

/** Lets a long press lift any card of the list. Returns what ends that. */
export function watchBlockDrags(list: HTMLElement, events: DragEvents): () => void {
  const watching = new AbortController()
  const { signal } = watching
  let press: Press | undefined

  list.addEventListener(
    'pointerdown',
    event => {
      const id = press ? undefined : liftableId(event)
      if (id) press = followPress(event, id, events, () => (press = undefined))
    },
    { signal },
  )
  // Browsers let a touch be kept from scrolling only where such a listener was before it began.
  list.addEventListener('touchmove', event => press?.holdPage(event), { signal, passive: false })

  return () => {
    watching.abort()
    press?.abandon()
  }
}

function liftableId(event: PointerEvent): string | undefined {
  const target = event.target as HTMLElement
  if (!event.isPrimary || event.button !== 0 || document.querySelector('.ovl')) return undefined
  // These have long presses of their own.
  if (target.closest(event.pointerType === 'mouse' ? '.mats' : '.mats, .cxth')) return undefined
  const isEditable = isTypingField(target) || target.isContentEditable || target.matches('select')
  if (isEditable && !target.closest('.block-head')) return undefined
  return target.closest<HTMLElement>('.block')?.dataset.id
}

interface Press {
  holdPage(event: TouchEvent): void
  /** Ends it without telling anybody. */
  abandon(): void
}

function followPress(down: PointerEvent, id: string, events: DragEvents, onEnd: () => void): Press {
  const listening = new AbortController()
  const { signal } = listening
  const hold = setTimeout(lift, HOLD_MS)
  let pointer: Point = down
  let carried: CarriedCard | undefined

  function lift() {
    // The same press may have begun to drag the minutes.
    if (cardOf(id)?.querySelector('.drag') !== null) return abandon()
    events.onLift()
    carried = carryCard(cardOf(id)!, pointer)
  }

  function move(to: Point) {
    pointer = to
    if (carried) carried.move(to)
    else if (Math.hypot(to.clientX - down.clientX, to.clientY - down.clientY) > SLACK) abandon()
  }

  function end(isDropped: boolean) {
    const target = isDropped ? carried?.target() : undefined
    abandon()
    if (!carried) return
    swallowClicks()
    events.onDrop(id, target)
    // The cards above it have unfolded: the page follows, so that it stays where it was let go.
    window.scrollBy(0, (cardOf(id)?.getBoundingClientRect().top ?? 0) - pointer.clientY + 30)
  }

  function abandon() {
    clearTimeout(hold)
    listening.abort()
    carried?.release()
    onEnd()
  }

  function holdPage(event: TouchEvent) {
    if (carried && event.cancelable) event.preventDefault()
  }

  const own = (handle: (event: PointerEvent) => void) => (event: PointerEvent) =>
    event.pointerId === down.pointerId && handle(event)
  window.addEventListener('pointermove', own(move), { signal })
  window.addEventListener(
    'pointerup',
    own(() => end(true)),
    { signal },
  )
  window.addEventListener(
    'pointercancel',
    own(() => end(false)),
    { signal },
  )
  for (const type of ['dragstart', 'contextmenu', 'selectstart'])
    window.addEventListener(type, event => event.preventDefault(), { signal })

  // A touch stays with the element it began on, even once folding has taken that out of the page.
  const touched = down.target as HTMLElement
  const moveTouch = (event: TouchEvent) => {
    holdPage(event)
    if (!touched.isConnected && event.touches[0]) move(event.touches[0])
  }
  touched.addEventListener('touchmove', moveTouch, { signal, passive: false })
  touched.addEventListener('touchend', event => event.touches.length || end(true), { signal })
  touched.addEventListener('touchcancel', () => end(false), { signal })

  return { holdPage, abandon }
}

/** The release of a drag is no click on what lies below. */
function swallowClicks(): void {
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopPropagation()
  }
  window.addEventListener('click', swallow, { capture: true, signal: AbortSignal.timeout(350) })
}
