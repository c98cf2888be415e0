import { clamp } from '../../../common/clamp.ts'
import { pageZoom } from '../base/screen.ts'
import { type CardBox, type Drop, findDrop } from './card-layout.ts'

/** How long a card is held until it can be dragged. */
const CARD_HOLD_MS = 450

const CONTROLS = 'input, textarea, select, button, a, [contenteditable]'
const SWALLOW_CLICK_MS = 400

interface Owner {
  /** A press on no card, or the beginning of a drag. */
  unselect(): void
  drop(key: string, drop: Drop | undefined): void
}

interface Press {
  card: HTMLElement
  x: number
  y: number
  timer: ReturnType<typeof setTimeout>
  drag?: Drag
}

interface Drag {
  /** In pixels of the whole document, as everything here. */
  home: CardBox
  grid: CardBox
  others: CardBox[]
  /** Where the card was taken. */
  grip: { x: number; y: number }
  drop?: Drop | undefined
  scrolling: ReturnType<typeof setInterval>
  frame: number
}

/** Lets the cards of a grid (its children with `data-sc`) be picked up by a long press and dragged. */
export function dragCards(grid: HTMLElement, owner: { readonly current: Owner }): () => void {
  const listeners = new AbortController()
  const { signal } = listeners
  let press: Press | undefined

  grid.addEventListener(
    'pointerdown',
    event => {
      const target = event.target as Element
      // A second finger neither picks up another card nor moves or drops the first one's.
      if (!event.isPrimary || event.button !== 0 || target.closest('.card-grid-bar, .card-grid-footer'))
        return
      const card = target.closest<HTMLElement>('[data-sc]')
      if (!card || card.parentElement !== grid || target.closest(CONTROLS)) return owner.current.unselect()
      forget()
      press = { card, x: event.clientX, y: event.clientY, timer: setTimeout(pickUp, CARD_HOLD_MS) }
    },
    { signal },
  )

  window.addEventListener(
    'pointermove',
    event => {
      if (!press || !event.isPrimary) return
      if (!press.drag && Math.hypot(event.clientX - press.x, event.clientY - press.y) > 9) return forget()
      press.x = event.clientX
      press.y = event.clientY
      if (press.drag) press.drag.frame ||= requestAnimationFrame(follow)
    },
    { signal },
  )
  const release = ({ isPrimary }: PointerEvent) => {
    if (!isPrimary) return
    if (press?.drag) letGo(press, press.drag)
    else forget()
  }
  window.addEventListener('pointerup', release, { signal })
  window.addEventListener('pointercancel', release, { signal })

  // Without these the browser would scroll, or open its own menu, under the held finger.
  grid.addEventListener('touchmove', event => press?.drag && event.preventDefault(), {
    signal,
    passive: false,
  })
  grid.addEventListener('contextmenu', event => press && event.preventDefault(), { signal })

  function pickUp() {
    if (!press) return
    owner.current.unselect()
    const { card } = press
    const cards = [...grid.querySelectorAll<HTMLElement>(':scope > [data-sc]:not([hidden])')]
    const home = boxOf(card)
    press.drag = {
      home,
      grid: boxOf(grid),
      others: cards.filter(other => other !== card).map(boxOf),
      grip: { x: press.x + window.scrollX - home.left, y: press.y + window.scrollY - home.top },
      scrolling: setInterval(scrollAtEdges, 30),
      frame: 0,
    }
    document.documentElement.classList.add('ms2drag')
    card.classList.add('drag')
    navigator.vibrate?.(15)
  }

  function follow() {
    if (!press?.drag) return
    const { card, drag } = press
    const { home, grip } = drag
    drag.frame = 0
    const x = press.x + window.scrollX
    const y = press.y + window.scrollY
    const left = clamp(x - grip.x, drag.grid.left, drag.grid.left + drag.grid.width - home.width)
    const top = clamp(y - grip.y, drag.grid.top, drag.grid.top + drag.grid.height - home.height)
    const zoom = pageZoom()
    card.style.transform = `translate(${(left - home.left) / zoom}px, ${(top - home.top) / zoom}px) scale(1.03)`

    drag.drop = findDrop(
      clamp(x, drag.grid.left, drag.grid.left + drag.grid.width),
      clamp(y, drag.grid.top, drag.grid.top + drag.grid.height),
      drag.others,
    )
    markDrop(drag.drop)
  }

  function scrollAtEdges() {
    if (!press?.drag) return
    const step = press.y < 70 ? -14 : press.y > window.innerHeight - 70 ? 14 : 0
    if (!step) return
    const { top, height } = press.drag.grid
    const lowest = Math.max(0, top + height - window.innerHeight + 40)
    window.scrollTo({
      top: clamp(window.scrollY + step, Math.max(0, top - 140), lowest),
      behavior: 'instant',
    })
    follow()
  }

  function letGo({ card }: Press, { drop }: Drag) {
    forget()
    swallowNextClick()
    owner.current.drop(card.dataset.sc!, drop)
  }

  function forget() {
    if (!press) return
    clearTimeout(press.timer)
    clearInterval(press.drag?.scrolling)
    cancelAnimationFrame(press.drag?.frame ?? 0)
    press.card.classList.remove('drag')
    press.card.style.transform = ''
    markDrop(undefined)
    document.documentElement.classList.remove('ms2drag')
    press = undefined
  }

  function markDrop(drop: Drop | undefined) {
    for (const card of grid.querySelectorAll<HTMLElement>(':scope > [data-sc]'))
      if (drop && card.dataset.sc === drop.key) card.dataset.cae = drop.side
      else delete card.dataset.cae
  }

  return () => {
    forget()
    listeners.abort()
  }
}

function boxOf(element: HTMLElement): CardBox {
  const { left, top, width, height } = element.getBoundingClientRect()
  return {
    key: element.dataset.sc ?? '',
    left: left + window.scrollX,
    top: top + window.scrollY,
    width,
    height,
  }
}

/** Letting a card go must not open it as well. */
function swallowNextClick() {
  const swallow = (event: Event) => {
    event.preventDefault()
    event.stopImmediatePropagation()
    stop()
  }
  const stop = () => window.removeEventListener('click', swallow, true)
  window.addEventListener('click', swallow, true)
  setTimeout(stop, SWALLOW_CLICK_MS)
}
