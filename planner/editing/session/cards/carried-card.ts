import type { Point } from '../../../../common/held-press.ts'
import { blockTypeOf } from '../../../core/blocks/catalogues.ts'
import { pageZoom } from '../../../shell/base/screen.ts'
import type { DropTarget } from '../model/block-list.ts'

export interface CarriedCard {
  move(to: Point): void
  /** Where the card would land if it were dropped now; undefined until the pointer has moved. */
  target(): DropTarget | undefined
  release(): void
}

/** Within `EDGE` pixels of the window's top or bottom, the page scrolls by `SCROLL_STEP` pixels at each tick. */
const EDGE = 70
const SCROLL_STEP = 14
const TICK_MS = 30

/** A card or an empty part, and where it lies on the page. */
interface Box {
  readonly element: HTMLElement
  readonly top: number
  readonly bottom: number
}

/** Makes a folded card follow the pointer, and marks where it would land: beside the nearest card, or in an empty part. */
export function carryCard(card: HTMLElement, start: Point): CarriedCard {
  document.body.classList.add('kdrag')
  ;(document.activeElement as HTMLElement | null)?.blur()
  getSelection()?.removeAllRanges()
  navigator.vibrate?.(15)

  // Folding the cards has moved them all. Scrolling brings this one back under the pointer, as far as the page allows.
  const home = middleOf(boxOf(card))
  window.scrollTo(0, home - start.y)
  // Nothing else moves until the drop, so the other cards and the empty parts are measured only once.
  const boxes = [...document.querySelectorAll<HTMLElement>('.session-part > [data-bt]')]
    .filter(element => element !== card)
    .map(boxOf)
  const zoom = pageZoom()
  const furthestScroll = document.documentElement.scrollHeight - window.innerHeight
  let pointer = start
  let hasMoved = false
  let marked: { element: HTMLElement; before: boolean } | undefined

  function move(to: Point) {
    pointer = to
    hasMoved ||= Math.hypot(to.x - start.x, to.y - start.y) > 6
    const y = to.y + window.scrollY
    card.style.transform = `translate(${(to.x - start.x) / zoom}px, ${(y - home) / zoom}px) scale(1.01)`
    const nearest = hasMoved ? nearestBox(boxes, y) : undefined
    mark(nearest && { element: nearest.element, before: y < middleOf(nearest) })
  }

  function mark(next: typeof marked) {
    if (next?.element === marked?.element && next?.before === marked?.before) return
    marked?.element.classList.remove('dropb', 'dropa')
    next?.element.classList.add(next.before ? 'dropb' : 'dropa')
    marked = next
  }

  function scrollAtEdges() {
    if (pointer.y < EDGE) window.scrollBy(0, -SCROLL_STEP)
    // The carried card makes the page longer: without `furthestScroll`, scrolling down would never end.
    else if (pointer.y > window.innerHeight - EDGE && window.scrollY < furthestScroll)
      window.scrollBy(0, SCROLL_STEP)
    move(pointer)
  }

  const ticking = setInterval(scrollAtEdges, TICK_MS)
  card.classList.add('dragging')
  move(start)

  return {
    move,
    target() {
      if (!marked) return undefined
      const { id, bt } = marked.element.dataset
      return id ? { id, before: marked.before } : { part: blockTypeOf(bt) }
    },
    release() {
      clearInterval(ticking)
      mark(undefined)
      card.classList.remove('dragging')
      card.style.transform = ''
      document.body.classList.remove('kdrag')
    },
  }
}

function boxOf(element: HTMLElement): Box {
  const { top, bottom } = element.getBoundingClientRect()
  return { element, top: top + window.scrollY, bottom: bottom + window.scrollY }
}

function middleOf({ top, bottom }: Box): number {
  return (top + bottom) / 2
}

function nearestBox(boxes: readonly Box[], y: number): Box | undefined {
  const distance = ({ top, bottom }: Box) => Math.max(0, top - y, y - bottom)
  return boxes.toSorted((one, other) => distance(one) - distance(other))[0]
}
