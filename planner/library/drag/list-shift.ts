import { pageZoom } from '../../shell/base/screen.ts'
import { idOf, siblingCards } from './card-markup.ts'
import { type Box, boxesAfter, type Point, reordered, slotAt } from './drag-geometry.ts'

/** Shows where dragged items would land among their siblings: those slide aside, and a hole marks the place. */
export function startListShift(pressed: HTMLElement, group: readonly HTMLElement[]) {
  const container = pressed.parentElement!
  const cards = siblingCards(pressed)
  const dragged = new Set(group.map(card => cards.indexOf(card)))
  const hole = Object.assign(document.createElement('div'), { className: 'tflhueco', hidden: true })
  container.classList.add('drag-container')
  container.append(hole)

  // In the container's own pixels, which neither scrolling nor the shifts change.
  let boxes = cards.map(layoutBox)
  let slot: number | undefined
  // Cards far from the screen have an estimated height until they come near.
  const resizes = new ResizeObserver(() => {
    boxes = cards.map(layoutBox)
    show()
  })
  resizes.observe(container)

  function show() {
    const after = slot === undefined ? boxes : boxesAfter(boxes, dragged, slot)
    cards.forEach((card, index) => {
      const [x, y] = [after[index]!.x - boxes[index]!.x, after[index]!.y - boxes[index]!.y]
      card.style.translate = x || y ? `${x}px ${y}px` : ''
    })
    const { x, y, width, height } = after[cards.indexOf(pressed)]!
    hole.hidden = slot === undefined
    Object.assign(hole.style, { translate: `${x}px ${y}px`, width: `${width}px`, height: `${height}px` })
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
      hole.remove()
      container.classList.remove('drag-container')
      for (const card of cards) card.style.translate = ''
    },
  }
}

function layoutBox({ offsetLeft, offsetTop, offsetWidth, offsetHeight }: HTMLElement): Box {
  return { x: offsetLeft, y: offsetTop, width: offsetWidth, height: offsetHeight }
}
