import { clearSelection, getFolderStore, toggleSelection } from '../../core/folders/folder-store.ts'
import { CARD, idOf, isFolder, kindOf } from './card-markup.ts'
import { distance } from './drag-geometry.ts'
import type { DragScene } from './drops.ts'
import { type Lift, lift, SLACK } from './lift.ts'

const HOLD_MS = 350
/** After a drop, taps on cards do nothing for this long. */
const GUARD_MS = 350

const CONTROLS = 'button:not(.folder-card-name), input, textarea, select, a, label, .cfgp, .cfgbg'
const KEEPS_SELECTION = '.selection-bar, .ovl, .cfgp, .cfgbg'

/** Listens for long presses on cards, and for the taps that change a selection. Returns how to stop. */
export function watchCardGestures(scene: DragScene): () => void {
  const watching = new AbortController()
  const { signal } = watching
  let press: AbortController | undefined
  let lifted: Lift | undefined
  let droppedAt = Number.NEGATIVE_INFINITY
  let pressedAt = 0

  function onPointerDown(event: PointerEvent) {
    pressedAt = event.timeStamp
    const card = !press && liftableCard(event)
    if (card) follow(card, event)
  }

  function follow(card: HTMLElement, { pointerId, clientX: x, clientY: y, target }: PointerEvent) {
    press = new AbortController()
    const options = { signal: press.signal, passive: false }
    const hold = setTimeout(() => {
      if (card.isConnected) lifted = lift(scene, card, { x, y })
    }, HOLD_MS)
    press.signal.onabort = () => {
      clearTimeout(hold)
      press = lifted = undefined
    }

    const move = (event: PointerEvent) => {
      if (event.pointerId !== pointerId) return
      const pointer = { x: event.clientX, y: event.clientY }
      if (lifted) lifted.move(pointer)
      else if (distance(pointer, { x, y }) > SLACK) press?.abort()
    }
    const release = (event: PointerEvent) => {
      if (event.pointerId !== pointerId) return
      const held = lifted
      press?.abort()
      if (held) droppedAt = event.timeStamp
      held?.drop()
    }
    document.addEventListener('pointermove', move, options)
    document.addEventListener('pointerup', release, options)
    document.addEventListener('pointercancel', release, options)
    for (const type of ['contextmenu', 'dragstart'])
      document.addEventListener(type, event => event.preventDefault(), options)
    // Touches keep going to their first target, also when selecting the card has taken that off the page.
    target?.addEventListener('touchmove', holdPageStill, options)
  }

  function holdPageStill(event: Event) {
    if (lifted && event.cancelable) event.preventDefault()
  }

  function onClick(event: MouseEvent) {
    const target = event.target as Element
    const card = target.closest<HTMLElement>(CARD)
    const endsTheDrag = pressedAt < droppedAt
    if (event.timeStamp - droppedAt < GUARD_MS && (card || endsTheDrag)) return swallow(event)
    const { msel } = getFolderStore()
    if (!msel || target.closest(KEEPS_SELECTION)) return
    if (!card || kindOf(card) !== msel.w || isFolder(card) !== msel.f) return clearSelection()
    swallow(event)
    toggleSelection(idOf(card))
  }

  document.addEventListener('pointerdown', onPointerDown, { signal })
  // A browser decides as a touch begins whether anybody may keep it from scrolling.
  document.addEventListener('touchmove', holdPageStill, { signal, passive: false })
  document.addEventListener('click', onClick, { signal, capture: true })
  return () => {
    lifted?.putDown()
    press?.abort()
    watching.abort()
  }
}

function liftableCard({ button, target }: PointerEvent): HTMLElement | null {
  const element = target as Element
  const hasOwnHold = element.closest('[data-hold]') && !getFolderStore().msel
  if (button !== 0 || hasOwnHold || element.closest(CONTROLS) || document.querySelector('.ovl')) return null
  return element.closest(CARD)
}

function swallow(event: Event): void {
  event.preventDefault()
  event.stopPropagation()
}
