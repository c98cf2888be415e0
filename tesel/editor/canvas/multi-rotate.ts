import { type Markup, svg } from '../../../common/markup.ts'
import { boundsOf } from '../../model/fit.ts'
import { endPoints } from '../../model/lines.ts'
import { polylinePathD } from '../../model/path-data.ts'
import { round2 } from '../../model/points.ts'
import { snapAngle } from '../../model/snap.ts'
import type { BoardItem, Point } from '../../model/types.ts'
import { directionAt, shifted } from '../../model/vector.ts'
import { movePoints } from '../items/item-points.ts'
import { handleSvg, MINT, type Scale } from './selection-marks.ts'

/** Several items are turned about their common middle by one handle, which is connected with the middle by a spoke. */

/** The handle of the selection last shown: where its spoke starts, and its direction in degrees. */
let handle: { signature: string; centre: Point; angle: number } | null = null

export function multiRotateHandleSvg(items: readonly BoardItem[], scale: Scale): Markup {
  const at = multiRotateHandle(items)
  if (!at) return svg``
  const { px } = scale
  const { centre, angle } = at
  const end = shifted(centre, directionAt(angle), 56 * px)
  return svg`<path d="${polylinePathD([centre, end])}" stroke="${MINT}" stroke-width="${1.4 * px}" stroke-dasharray="${3 * px} ${3 * px}" pointer-events="none"/><circle cx="${centre.x}" cy="${centre.y}" r="${3 * px}" fill="${MINT}" pointer-events="none"/>${handleSvg('mrot', end, 8 * px, scale, MINT)}`
}

/**
 * Where the handle is: straight above the middle of the items. While it turns them, it turns along, and stays there until
 * they are moved in another way. Null if one of the items is locked.
 */
export function multiRotateHandle(items: readonly BoardItem[]): { centre: Point; angle: number } | null {
  if (items.length < 2 || items.some(({ lock }) => lock)) return null
  const signature = selectionSignature(items)
  if (handle?.signature === signature) return handle
  const bounds = boundsOf(items.flatMap(boundsPoints))
  handle = bounds && {
    signature,
    centre: { x: (bounds.left + bounds.right) / 2, y: (bounds.top + bounds.bottom) / 2 },
    angle: -90,
  }
  return handle
}

/**
 * Turns the items and the handle by `degrees` in all since the drag began. `copies` and `from` are the items and the handle
 * as they were then.
 */
export function rotateMulti(
  items: readonly BoardItem[],
  copies: readonly BoardItem[],
  from: { centre: Point; angle: number },
  degrees: number,
): void {
  const turn = snapAngle(wrapDegrees(degrees))
  const along = directionAt(turn)
  items.forEach((item, i) => {
    const copy = copies[i]!
    movePoints(item, copy, ({ x, y }) => shifted(from.centre, along, x - from.centre.x, y - from.centre.y))
    if ('rot' in item && 'rot' in copy) item.rot = round2((copy.rot || 0) + turn)
  })
  handle = { signature: selectionSignature(items), centre: from.centre, angle: from.angle + turn }
}

/** The same direction between -180 and 180 degrees. */
function wrapDegrees(degrees: number): number {
  return (((degrees % 360) + 540) % 360) - 180
}

/** Differs when an item has moved. Lines that are tied to something are left out: they only follow. */
function selectionSignature(items: readonly BoardItem[]): string {
  return items
    .filter(item => item.t !== 'line' || (!item.a1 && !item.a2))
    .map(item => {
      const { x, y } = boundsPoints(item)[0] ?? { x: '', y: '' }
      return `${item.id}:${x},${y}`
    })
    .join('|')
}

function boundsPoints(item: BoardItem): Point[] {
  if (item.t === 'cone') return []
  if (item.t === 'line') return [...endPoints(item), ...(item.pts ?? [])]
  if (item.x === undefined || item.y === undefined) return []
  const [w, h] = item.t === 'zone' ? [item.w / 2, item.h / 2] : [0, 0]
  return [
    { x: item.x - w, y: item.y - h },
    { x: item.x + w, y: item.y + h },
  ]
}
