import { type Markup, svg } from '../../../common/markup.ts'
import { anchorKey } from '../../model/anchors.ts'
import { THEMES } from '../../model/catalog.ts'
import { boardContext, viewUnit } from '../../model/context.ts'
import { buildMeasureShapes } from '../../model/measures.ts'
import { pointDistance } from '../../model/points.ts'
import { renderItemSvg } from '../../model/render.ts'
import { renderBoard } from '../../model/render-board.ts'
import { shapesToSvg } from '../../model/shapes.ts'
import { snapFeedback } from '../../model/snap-feedback.ts'
import type { BoardItem, MeasureItem, Point, ZoneShape } from '../../model/types.ts'
import { pushUndo } from '../../model/undo.ts'
import { renderAnchorDots } from '../canvas/anchor-dots.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { holds, newMeasure, newZone, snapEnd } from '../items/create.ts'
import { measureFigure, measureZone } from '../items/create-measure.ts'
import { bringWithinReach } from '../items/within-reach.ts'
import { TAP } from './draw-line.ts'

export function drawZoneGesture(from: PointerPosition, shape: ZoneShape): Gesture {
  return drawAreaGesture(from, {
    preview: (a, b) => renderItemSvg(newZone(shape, a, b), THEMES.dark, viewUnit()),
    // New zones lie under the others, but above a larger one around them, under which they could not be grabbed.
    draw(a, b) {
      const zone = newZone(shape, a, b)
      const { items } = boardContext.board!
      const isAround = (item: BoardItem) =>
        item.t === 'zone' && holds(item, zone) && item.w * item.h > zone.w * zone.h
      pushUndo()
      items.splice(items.findLastIndex(isAround) + 1, 0, zone)
      bringWithinReach([zone])
    },
  })
}

export function drawMeasureGesture(from: PointerPosition, kind: MeasureItem['kind']): Gesture {
  return drawAreaGesture(from, {
    preview: (a, b) =>
      svg`<g opacity=".9">${shapesToSvg(buildMeasureShapes(newMeasure(kind, a, b), THEMES.dark, viewUnit()))}</g>`,
    draw: (a, b) => measureFigure(kind, a, b),
    tap: () => measureZone(kind, from.field),
  })
}

interface AreaTool {
  preview: (a: Point, b: Point) => Markup
  draw: (a: Point, b: Point) => void
  tap?: () => void
}

/** Draws from corner to corner, or from a centre outwards. */
function drawAreaGesture(from: PointerPosition, { preview, draw, tap }: AreaTool): Gesture {
  const start = snapEnd(from.field).at
  let [end, at] = [start, from.field]
  return {
    creates: true,
    anchorsNear: () => [start, at],
    move({ field }) {
      at = field
      const { at: rest, anchor } = snapEnd(field)
      end = rest
      snapFeedback('l', anchorKey(anchor))
      renderAnchorDots(anchor)
      paintLayer('gTemp', svg`<g pointer-events="none">${preview(start, end)}</g>`)
    },
    release({ screen }) {
      paintLayer('gTemp')
      if (pointDistance(screen, from.screen) >= TAP) draw(start, end)
      else tap?.()
      renderBoard()
    },
    cancel() {
      paintLayer('gTemp')
      renderAnchorDots()
    },
  }
}
