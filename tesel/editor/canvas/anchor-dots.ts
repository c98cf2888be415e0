import { type Markup, svg } from '../../../common/markup.ts'
import { type Anchor, anchorKey, anchorPoints, isAnchorable, itemRadius } from '../../model/anchors.ts'
import { boardContext, findItem, viewUnit } from '../../model/context.ts'
import { pointDistance } from '../../model/points.ts'
import { session } from '../../model/session.ts'
import type { LineItem, Point } from '../../model/types.ts'
import { renderConeTargets } from './cone-pick.ts'
import { currentGesture, lastPointer } from './gesture.ts'
import { INK, MINT } from './selection-marks.ts'
import { paintLayer } from './stage-layers.ts'
import { isConeTool, isDragTool } from './tool-state.ts'

/** Anchors are shown up to this distance from the pointer, or from a selected line's ends, in screen pixels. */
const NEAR = 70

/** Shows where a line end or a zone can be tied; `hot` is where it would be tied now. */
export function renderAnchorDots(hot: Anchor | null = null): void {
  const { showTargets } = currentGesture() ?? {}
  if (showTargets) showTargets()
  else if (isConeTool()) renderConeTargets()
  else paintLayer('gAnch', anchorDotsSvg(hot))
}

function anchorDotsSvg(hot: Anchor | null): Markup {
  const gesture = currentGesture()
  const near = anchorFocusPoints()
  // A finger cannot hover to find anchors: on touch screens, a drawing tool shows all of them.
  const all = boardContext.touchUI && isDragTool() && (!gesture || gesture.creates === true)
  if (!near.length && !all) return svg``

  const px = 1 / boardContext.ppu()
  const selected = findItem(session.sel ?? undefined)
  const edited = selected?.t === 'line' ? selected : undefined
  const marked = new Set([edited?.a1, edited?.a2, hot].map(anchorKey))
  const isNear = (at: Point, reach = 0) => all || near.some(p => pointDistance(p, at) <= reach + NEAR * px)

  return svg`<g pointer-events="none">${(boardContext.board?.items ?? []).flatMap(item => {
    if (item.t === 'line')
      return item === edited ? [] : lineEnds(item).flatMap(end => (isNear(end) ? diamond(end) : []))
    if (!isAnchorable(item) || !isNear(item, itemRadius(item))) return []
    const points = anchorPoints(item)
    // Small items have smaller dots: larger ones would hide them.
    const size = Math.min(4.2 * px, 0.3 * pointDistance(points[0]!, points[1]!))
    return points.map((at, k) => dot(at, size, anchorKey({ id: item.id, k })))
  })}</g>`

  function dot({ x, y }: Point, size: number, key: string | null): Markup {
    const lit = marked.has(key)
    return svg`<circle cx="${x}" cy="${y}" r="${lit ? 6.09 * px : size}" ${paint(lit, size)}/>`
  }

  function diamond({ x, y, key, isFree }: LineEnd): Markup {
    const lit = marked.has(key)
    const size = isFree ? 4.2 * px : Math.min(4.2 * px, 0.17 * viewUnit())
    const half = lit ? 5.46 * px : size
    return svg`<rect x="${x - half}" y="${y - half}" width="${2 * half}" height="${2 * half}" rx="${px}" transform="rotate(45 ${x} ${y})" ${paint(lit, size)}/>`
  }

  function paint(lit: boolean, size: number): Markup {
    return svg`fill="${lit ? MINT : '#FFFFFF'}"${!lit && svg` fill-opacity=".85"`} stroke="${INK}" stroke-width="${0.3 * size}"`
  }
}

/** The points near which anchors are shown. */
function anchorFocusPoints(): readonly Point[] {
  const gesture = currentGesture()
  if (gesture) return gesture.anchorsNear?.() ?? []
  if (isDragTool()) return lastPointer.at ? [lastPointer.at] : []
  const selected = findItem(session.sel ?? undefined)
  return selected?.t === 'line' ? lineEnds(selected) : []
}

interface LineEnd extends Point {
  key: string | null
  /** Whether the end is tied to nothing. A tied end has a smaller mark, to hide less of what it is tied to. */
  isFree: boolean
}

function lineEnds(line: LineItem): LineEnd[] {
  return (['1', '2'] as const).map(e => ({
    x: line[`x${e}`],
    y: line[`y${e}`],
    key: anchorKey({ id: line.id, e }),
    isFree: !line[`a${e}`],
  }))
}
