import { pageZoom } from '../../shell/base/screen.ts'
import { idOf, siblingCards } from './card-markup.ts'
import { type Box, boxesAfter, type Point, reordered, slotAt } from './drag-geometry.ts'

/** Shows where dragged items would land among their siblings: those slide aside, and the pressed card marks the place. */
export function startListShift(pressed: HTMLElement, group: readonly HTMLElement[]) {
  const container = pressed.parentElement!
  const cards = siblingCards(pressed)
  const dragged = new Set(group.map(card => cards.indexOf(card)))
  const shifted = new Set<HTMLElement>()

  // The boxes are in the container's own pixels, which neither scrolling nor the shifts change.
  let boxes = measure(cards, container)
  let slot: number | undefined
  // Measures again when heights change: cards far from the screen have an estimated one until they come near.
  const resizes = new ResizeObserver(() => {
    boxes = measure(cards, container)
    show()
  })
  resizes.observe(container)

  function show() {
    const after = slot === undefined ? boxes : boxesAfter(boxes, dragged, slot)
    cards.forEach((card, index) => {
      const [x, y] = [after[index]!.x - boxes[index]!.x, after[index]!.y - boxes[index]!.y]
      // Styles only the few cards that move, as the list may be long.
      if (!x && !y && !shifted.has(card)) return
      shifted.add(card)
      card.classList.add('tflsh')
      card.style.translate = `${x}px ${y}px`
    })
    pressed.classList.toggle('tflhueco', slot !== undefined)
  }

  function inContainer({ x, y }: Point): Point {
    const { left, top } = container.getBoundingClientRect()
    const zoom = pageZoom()
    return { x: (x - left) / zoom, y: (y - top) / zoom }
  }

  return {
    /** Without a pointer, every card returns to its place. */
    follow(pointer?: Point) {
      const next = pointer && slotAt(boxes, dragged, inContainer(pointer))
      if (next === slot) return
      slot = next
      show()
    },

    /** The ids of the container's cards before and after a drop here; nothing without a slot. */
    orders(): { before: string[]; after: string[] } | undefined {
      if (slot === undefined) return undefined
      return {
        before: cards.map(idOf),
        after: reordered(cards, card => group.includes(card), slot).map(idOf),
      }
    },

    end() {
      resizes.disconnect()
      pressed.classList.remove('tflhueco')
      for (const card of shifted) {
        card.classList.remove('tflsh')
        card.style.translate = ''
      }
    },
  }
}

function measure(cards: readonly HTMLElement[], container: HTMLElement): Box[] {
  const [left, top] =
    cards[0]!.offsetParent === container ? [0, 0] : [container.offsetLeft, container.offsetTop]
  return cards.map(card => ({
    x: card.offsetLeft - left,
    y: card.offsetTop - top,
    width: card.offsetWidth,
    height: card.offsetHeight,
  }))
}
