import { endWasLost } from '../../../common/lost-touch.ts'
import { pointDistance } from '../../model/points.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import type { Point } from '../../model/types.ts'
import { pickTool, setTrayCollapsed } from '../canvas/tool-state.ts'
import { toFieldPoint } from '../canvas/viewport.ts'
import { bringWithinReach } from '../items/within-reach.ts'
import { paletteIconSvg } from './palette-icons.ts'
import { placeItem } from './place-item.ts'
import { toolInfo } from './tool-catalog.ts'

/** A press on a tool of the palette. Dragged onto the field, it places the tool's item there; a tap picks the tool. */
interface PaletteDrag {
  tool: string
  from: Point
  pointerId: number
  pointerType: string
  /** Pressed in the full-screen tray, which folds afterwards; a vertical drag there doesn't count as scrolling. */
  inTray: boolean
  ghost?: HTMLElement
}

let drag: PaletteDrag | null = null

/** A shorter drag than this, in screen pixels, is a tap. */
const TAP = 12

export function startPaletteDrag(event: PointerEvent, inTray: boolean): void {
  const button = (event.target as Element).closest<HTMLElement>('[data-tool]')
  if (!button || event.button !== 0) return
  const { clientX: x, clientY: y, pointerId, pointerType } = event
  // A second finger takes over from the first.
  dropPaletteDrag()
  drag = { tool: button.dataset.tool!, from: { x, y }, pointerId, pointerType, inTray }
}

export function movePaletteDrag({ pointerId, clientX: x, clientY: y }: PointerEvent): void {
  if (drag?.pointerId !== pointerId || !canBeDropped(drag.tool)) return
  if (!drag.ghost) {
    const [dx, dy] = [Math.abs(x - drag.from.x), Math.abs(y - drag.from.y)]
    const scrolls = !drag.inTray && dy > 1.4 * dx
    if (Math.hypot(dx, dy) < TAP || scrolls) return
    drag.ghost = newGhost(drag.tool)
  }
  // Above the finger, where it is seen.
  drag.ghost.style.translate = `${x - 29}px ${y - 44}px`
}

export function endPaletteDrag(event: PointerEvent): void {
  if (drag?.pointerId !== event.pointerId) return
  const { tool, from, inTray, ghost } = drag
  dropPaletteDrag()
  if (event.type === 'pointercancel') return
  const at = { x: event.clientX, y: event.clientY }
  if (ghost) {
    const isOnStage = document.elementFromPoint(at.x, at.y)?.closest('#svg')
    const item = isOnStage && placeItem(tool, toFieldPoint(event))
    if (!item) return
    bringWithinReach([item])
    session.tool = 'select'
    selectItem(null)
    renderBoard()
  } else if (pointDistance(at, from) < TAP) {
    pickTool(tool)
    if (session.tool === 'select') return
  } else return
  if (inTray) setTrayCollapsed(true)
}

/** Forgets the press; nothing is placed. */
function dropPaletteDrag(): void {
  drag?.ghost?.remove()
  drag = null
}

export function dropLostPaletteDrag(next: PointerEvent): void {
  if (drag && endWasLost(drag, next)) dropPaletteDrag()
}

/** Lines, areas and cones are drawn on the field, not dropped there. */
function canBeDropped(tool: string): boolean {
  return ['tok', 'mat', 'text', 'grp'].includes(toolInfo(tool).t)
}

function newGhost(tool: string): HTMLElement {
  const ghost = document.createElement('div')
  ghost.className = 'palette-ghost'
  ghost.innerHTML = String(paletteIconSvg(tool))
  document.body.append(ghost)
  return ghost
}
