import { clamp } from '../../../common/clamp.ts'
import { type Lifted, liftByHolding, type Point } from '../../../common/held-press.ts'
import { pageZoom } from '../base/screen.ts'
import { type CardBox, type Drop, findDrop } from './card-layout.ts'

const CONTROLS = 'input, textarea, select, button, a, [contenteditable]'

interface Owner {
  /** Called for a press beside the cards or on a control in one, and when a drag begins. */
  unselect(): void
  drop(key: string, drop: Drop | undefined): void
}

/** Lets the cards of a grid (its children with `data-sc`) be picked up by a long press and dragged. */
export function dragCards(grid: HTMLElement, owner: { readonly current: Owner }): () => void {
  return liftByHolding(grid, {
    ms: 450,
    slack: 9,
    find({ isPrimary, target }) {
      const pressed = target as Element
      if (!isPrimary || pressed.closest('.card-grid-bar, .card-grid-footer')) return undefined
      const card = pressed.closest<HTMLElement>('[data-sc]')
      if (card?.parentElement === grid && !pressed.closest(CONTROLS)) return card
      owner.current.unselect()
      return undefined
    },
    lift: (card, at) => pickUp(grid, card, at, owner),
  })
}

/** Boxes are measured from the document's top left corner, as the page may scroll during the drag. */
function pickUp(grid: HTMLElement, card: HTMLElement, at: Point, owner: { readonly current: Owner }): Lifted {
  owner.current.unselect()
  const cards = [...grid.querySelectorAll<HTMLElement>(':scope > [data-sc]:not([hidden])')]
  const others = cards.filter(other => other !== card).map(boxOf)
  const home = boxOf(card)
  const box = boxOf(grid)
  /** Where on the card the pointer holds it. */
  const grip = { x: at.x + window.scrollX - home.left, y: at.y + window.scrollY - home.top }
  const scrolling = setInterval(scrollAtEdges, 30)
  let pointer = at
  let frame = 0
  let drop: Drop | undefined
  document.documentElement.classList.add('ms2drag')
  card.classList.add('drag')
  navigator.vibrate?.(15)

  function follow() {
    frame = 0
    const x = pointer.x + window.scrollX
    const y = pointer.y + window.scrollY
    const left = clamp(x - grip.x, box.left, box.left + box.width - home.width)
    const top = clamp(y - grip.y, box.top, box.top + box.height - home.height)
    const zoom = pageZoom()
    card.style.transform = `translate(${(left - home.left) / zoom}px, ${(top - home.top) / zoom}px) scale(1.03)`
    drop = findDrop(clamp(x, box.left, box.left + box.width), clamp(y, box.top, box.top + box.height), others)
    markDrop(drop)
  }

  function scrollAtEdges() {
    const step = pointer.y < 70 ? -14 : pointer.y > window.innerHeight - 70 ? 14 : 0
    if (!step) return
    const lowest = Math.max(0, box.top + box.height - window.innerHeight + 40)
    window.scrollTo({
      top: clamp(window.scrollY + step, Math.max(0, box.top - 140), lowest),
      behavior: 'instant',
    })
    follow()
  }

  function markDrop(drop: Drop | undefined) {
    for (const other of cards)
      if (drop && other.dataset.sc === drop.key) other.dataset.cae = drop.side
      else delete other.dataset.cae
  }

  return {
    move(to) {
      pointer = to
      frame ||= requestAnimationFrame(follow)
    },
    end(how) {
      clearInterval(scrolling)
      cancelAnimationFrame(frame)
      card.classList.remove('drag')
      card.style.transform = ''
      markDrop(undefined)
      document.documentElement.classList.remove('ms2drag')
      if (how !== 'gone') owner.current.drop(card.dataset.sc!, drop)
    },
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
