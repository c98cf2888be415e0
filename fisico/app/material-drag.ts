import { endWasLost } from '../../common/lost-touch.ts'
import { svg } from '../../common/markup.ts'
import { addMatAt } from '../engine/commands.ts'
import { sp, stage, vibrate } from '../engine/stage.ts'
import { editor } from '../engine/state.ts'
import { element } from './dom.ts'

/**
 * Lets the user drag material from the panel's `tiles` onto the stage. A mouse drags at once; a finger must hold still
 * first, so that a swipe still scrolls the panel.
 */
export function dragMaterialFrom(tiles: HTMLElement): void {
  tiles.addEventListener('pointerdown', press)
  // A finger that carries material must not scroll the page. Only a listener that isn't passive can prevent it.
  tiles.addEventListener('touchmove', event => drag?.ghost && event.preventDefault(), { passive: false })
  tiles.addEventListener('contextmenu', event => drag && event.preventDefault())
  // Letting go over the panel must not press a tile.
  tiles.addEventListener('click', swallow, true)
  window.addEventListener('pointermove', move)
  window.addEventListener('pointerup', drop)
  window.addEventListener('pointercancel', ({ pointerId }) => drag?.pointer === pointerId && end())
  // The end of a touch may never arrive: the next press removes what that finger carried.
  window.addEventListener('pointerdown', event => drag && endWasLost(drag, event) && end(), true)
}

/** A finger lifts a tile after this many milliseconds, if it has moved by no more than `STILL` pixels. */
const HOLD = 280
const STILL = 10

interface MaterialDrag {
  kind: string
  pointer: number
  pointerType: string
  x: number
  y: number
  /** Whether the drag may begin: at once with a mouse, after a long press with a finger. */
  armed: boolean
  tile: Element
  ghost?: HTMLElement
  timer?: ReturnType<typeof setTimeout>
}

let drag: MaterialDrag | null = null
let droppedAt = -Infinity

function press(event: PointerEvent): void {
  const tile = (event.target as Element).closest<HTMLElement>('[data-do=material]')
  if (!tile || event.button > 0) return
  end()
  const { pointerId: pointer, pointerType, clientX: x, clientY: y } = event
  const next: MaterialDrag = {
    kind: tile.dataset.key!,
    pointer,
    pointerType,
    x,
    y,
    armed: pointerType !== 'touch',
    tile,
  }
  drag = next
  if (next.armed) return
  next.timer = setTimeout(() => {
    next.armed = true
    vibrate(12)
    carry(next, x, y)
  }, HOLD)
}

function move({ pointerId, clientX, clientY }: PointerEvent): void {
  if (drag?.pointer !== pointerId) return
  const far = Math.hypot(clientX - drag.x, clientY - drag.y)
  if (drag.armed) {
    if (drag.ghost || far >= STILL) carry(drag, clientX, clientY)
  } else if (far > STILL) end()
}

/** Shows a copy of the tile's picture above the finger. */
function carry(carried: MaterialDrag, x: number, y: number): void {
  if (!carried.ghost) {
    carried.ghost = element(svg`<div class="carried"></div>`)
    carried.ghost.append(carried.tile.querySelector('svg')!.cloneNode(true))
    document.body.append(carried.ghost)
  }
  carried.ghost.style.translate = `${x - 32}px ${y - 70}px`
}

function drop(event: PointerEvent): void {
  if (drag?.pointer !== event.pointerId) return
  const { ghost, kind } = drag
  end()
  if (!ghost) return
  droppedAt = performance.now()
  const under = document.elementFromPoint(event.clientX, event.clientY)
  if (!stage!.svg.contains(under)) return
  editor.placeMat = null
  addMatAt(kind, sp(event))
}

function end(): void {
  clearTimeout(drag?.timer)
  drag?.ghost?.remove()
  drag = null
}

function swallow(event: MouseEvent): void {
  if (performance.now() - droppedAt > 350) return
  droppedAt = -Infinity
  event.stopPropagation()
}
