import { itemScale } from './catalog.ts'
import { boardContext, findItem, viewUnit } from './context.ts'
import { goalPosts, isGoalMaterial } from './goal-posts.ts'
import { materialFrame } from './material-frame.ts'
import { materialInfo } from './materials.ts'
import { lerpPoint, pointDistance } from './points.ts'
import { BALL_DIRECTIONS, TOKEN_RADIUS } from './tokens.ts'
import type { AnchorRef, BoardItem, LineItem, MaterialItem, Point, TokenItem, ZoneItem } from './types.ts'
import { directionAt, fromFrame, shifted } from './vector.ts'

/** The points of tokens, zones and materials to which line ends can be tied. */

type Anchorable = TokenItem | ZoneItem | MaterialItem

export function isAnchorable(item: BoardItem | undefined): item is Anchorable {
  if (item?.t === 'mat') return !!materialInfo(item.kind)
  return item?.t === 'tok' || item?.t === 'zone'
}

/** An item's anchors; `k` of an `AnchorRef` is the index in this list. The last one is the item's middle. */
export function anchorPoints(item: Anchorable): Point[] {
  if (item.t === 'tok') return [...around(item, rimRadius(item)), { x: item.x, y: item.y }]
  if (item.t === 'zone') return zoneAnchors(item)
  if (isGoalMaterial(item)) {
    const posts = goalPosts(item)
    return [...posts, lerpPoint(...posts, 0.5)]
  }
  const { cx, cy, hw, hh } = materialFrame(item)
  return [...BOX_RIM.map(([i, j]) => fromFrame(item, cx + i * hw, cy + j * hh)), { x: item.x, y: item.y }]
}

/** How far from a token's centre its lines end. On zones and materials, anchor "a" lies as far from their centre. */
export function rimRadius(item: Anchorable): number {
  return TOKEN_RADIUS * viewUnit() * itemScale(item as TokenItem) * 1.12
}

/** Roughly how far an item reaches from its position. */
export function itemRadius(item: Anchorable): number {
  if (item.t === 'tok') return TOKEN_RADIUS * viewUnit() * itemScale(item)
  if (item.t === 'zone') return Math.hypot(item.w, item.h) / 2
  const { cx, cy, hw, hh } = materialFrame(item)
  return Math.hypot(hw, hh) + Math.hypot(cx, cy)
}

/** An anchor as lines refer to it, and its position. */
export type Anchor = AnchorRef & Point

/**
 * The nearest anchor within 16 screen pixels, but none on the item `skip` or the line `lineId`, nor on line ends that are
 * tied to these.
 */
export function findNearestAnchor(p: Point, skip?: string | null, lineId?: string | null): Anchor | null {
  let nearest: Anchor | null = null
  let best = 16 / boardContext.ppu()
  const offer = (at: Point, ref: AnchorRef) => {
    const distance = pointDistance(at, p)
    if (distance < best) [nearest, best] = [{ ...ref, x: at.x, y: at.y }, distance]
  }
  for (const item of boardContext.board?.items ?? []) {
    if (item.t === 'line') {
      if (item.kind === 'dim' || item.id === lineId) continue
      for (const e of ['1', '2'] as const)
        if ((!skip || item[`a${e}`]?.id !== skip) && !hangsOn(item, e, lineId))
          offer({ x: item[`x${e}`], y: item[`y${e}`] }, { id: item.id, e })
    } else if (item.id !== skip && isAnchorable(item)) {
      for (const [k, at] of anchorPoints(item).entries()) offer(at, { id: item.id, k })
    }
  }
  return nearest
}

/** A text that identifies an anchor. */
export function anchorKey(ref: AnchorRef | null | undefined): string | null {
  if (!ref) return null
  return 'e' in ref ? `${ref.id}.e${ref.e}` : `${ref.id}.${ref.k}`
}

/** An anchor as lines store it. */
export function anchorRef(ref: AnchorRef): AnchorRef {
  return 'e' in ref ? { id: ref.id, e: ref.e } : { id: ref.id, k: ref.k }
}

const BOX_RIM = [
  [0, -1],
  [1, -1],
  [1, 0],
  [1, 1],
  [0, 1],
  [-1, 1],
  [-1, 0],
  [-1, -1],
] as const

function around(centre: Point, radius: number): Point[] {
  return BALL_DIRECTIONS.map(degrees => shifted(centre, directionAt(degrees), radius))
}

function zoneAnchors(zone: ZoneItem): Point[] {
  const [w, h] = [zone.w / 2, zone.h / 2]
  const rim: [number, number][] =
    zone.shape === 'circle'
      ? around({ x: 0, y: 0 }, 1).map(({ x, y }) => [w * x, h * y])
      : zone.shape === 'ellipse'
        ? [
            [0, -h],
            [w, 0],
            [0, h],
            [-w, 0],
          ]
        : [
            [-w, -h],
            [w, -h],
            [w, h],
            [-w, h],
          ]
  return [...rim, [0, 0] as const].map(([x, y]) => fromFrame(zone, x, y))
}

/** Whether a line end is tied to the line `lineId`, directly or through other lines. */
function hangsOn(line: LineItem, end: '1' | '2', lineId: string | null | undefined): boolean {
  // Lines that are tied in a circle would never end: twelve steps are enough.
  let [at, e] = [line, end]
  for (let step = 0; lineId && step < 12; step++) {
    if (at.id === lineId) return true
    const ref = at[`a${e}`]
    if (!ref || !('e' in ref)) return false
    const next = findItem(ref.id)
    if (next?.t !== 'line') return false
    ;[at, e] = [next, ref.e]
  }
  return false
}
