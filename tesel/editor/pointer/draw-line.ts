import { svg } from '../../../common/markup.ts'
import { anchorKey } from '../../model/anchors.ts'
import { LINE_PAIRS, THEMES } from '../../model/catalog.ts'
import { boardContext, viewUnit } from '../../model/context.ts'
import { pointDistance } from '../../model/points.ts'
import { lookUp } from '../../model/records.ts'
import { renderItemSvg } from '../../model/render.ts'
import { renderBoard } from '../../model/render-board.ts'
import { selectItem } from '../../model/session.ts'
import { snapFeedback } from '../../model/snap-feedback.ts'
import type { LineItem, Point } from '../../model/types.ts'
import { pushUndo } from '../../model/undo.ts'
import { renderAnchorDots } from '../canvas/anchor-dots.ts'
import type { Gesture, PointerPosition } from '../canvas/gesture.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { startTwoTapLine } from '../canvas/two-tap.ts'
import { toScreenPoint } from '../canvas/viewport.ts'
import { areTogether, type DrawnEnd, newLine, newLinePair, snapLineEnd } from '../items/create.ts'
import { freeHand, isFreehandLineTool } from '../items/free-hand.ts'
import { nextAutoNumber } from '../items/numbering.ts'
import { areBeyond, bringWithinReach, withinReach } from '../items/within-reach.ts'

/** A shorter drag than this, in screen pixels, is a tap. */
export const TAP = 14

/**
 * Draws a line of the tool's kind from its start to where the pointer is released. After a mere tap, the start waits for
 * another press, which passes the line's other end as `second`.
 */
export function drawLineGesture(
  from: PointerPosition,
  kind: string,
  start: DrawnEnd,
  second?: DrawnEnd,
): Gesture {
  const way = !second && isFreehandLineTool(kind) ? freeHand(from.field) : null
  // A release near this point is a tap. With `second`, that is a tap on the line's own start, which goes on waiting.
  const tapPoint = second ? toScreenPoint(start.at) : from.screen
  let end = second ?? start
  let at = from.field

  function bent(): Partial<LineItem> {
    const pts = way?.bends(start.at, end.at)
    return pts?.length ? { pts } : {}
  }

  function preview(): void {
    const shown = lookUp(LINE_PAIRS, kind)?.a ?? (kind as LineItem['kind'])
    const line = renderItemSvg(newLine(shown, start, end, bent()), THEMES.dark, viewUnit())
    paintLayer('gTemp', svg`<g opacity=".85" pointer-events="none">${line}</g>`)
  }

  if (second) preview()
  return {
    creates: true,
    anchorsNear: () => [start.at, at],
    lineEnd: () => ({ at: end.at }),
    move({ field }) {
      at = field
      way?.add(field)
      end = snapLineEnd(field, start)
      snapFeedback('l', anchorKey(end.anchor))
      renderAnchorDots(end.anchor)
      preview()
    },
    release({ screen }) {
      paintLayer('gTemp')
      if (tapPoint && pointDistance(screen, tapPoint) < TAP) {
        renderBoard()
        startTwoTapLine(start)
      } else {
        if (!areTogether(start.at, end.at)) addLine(kind, start, end, bent())
        renderBoard()
      }
    },
    cancel() {
      paintLayer('gTemp')
      renderAnchorDots()
    },
  }
}

function addLine(kind: string, from: DrawnEnd, to: DrawnEnd, { pts }: Partial<LineItem>): void {
  const { items } = boardContext.board!
  const isPair = Object.hasOwn(LINE_PAIRS, kind)
  // A line drawn wholly outside the view is moved back in one piece; of other lines, only points outside the view are.
  const rest = areBeyond([from.at, to.at]) ? (p: Point) => p : withinReach
  const [start, end] = [from, to].map(end => (end.anchor ? end : { ...end, at: rest(end.at) }))
  const more = pts ? { pts: pts.map(rest) } : {}
  const lines = isPair
    ? newLinePair(kind, start!, end!)
    : [newLine(kind as LineItem['kind'], start!, end!, more)]
  bringWithinReach(lines)
  pushUndo()
  for (const line of lines) {
    const n = line.kind === 'plain' || line.kind === 'dim' ? undefined : nextAutoNumber()
    items.push(n ? { ...line, n } : line)
  }
  if (isPair) selectItem(lines[0]!.id)
}
