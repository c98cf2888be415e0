import { anchorPoints, isAnchorable, rimRadius } from './anchors.ts'
import { LINE_KINDS } from './catalog.ts'
import { boardContext } from './context.ts'
import { buildLinePath, endPoints, moveBendWithEnds } from './lines.ts'
import { fitShotLine, resolveConePoints } from './shot-cones.ts'
import type { AnchorRef, BoardItem, LineItem, Point } from './types.ts'
import { direction, shifted } from './vector.ts'

/**
 * Moves what is tied to other items to where these now lie: shot cones, their shot lines, ends of lines. Runs
 * before every render, so that moving a token drags its arrows along.
 */
export function resolveAnchors(): void {
  const items = boardContext.board?.items ?? []
  const byId = new Map(items.map(item => [item.id, item]))
  const lines = items.filter((item): item is LineItem => item.t === 'line')

  for (const item of items) if (item.t === 'cone') resolveConePoints(item)
  for (const line of lines) if (line.cn !== undefined) followCone(line, byId.get(line.cn))
  // Lines may be tied to lines that are tied to others: each pass carries a move one line further.
  const tied = lines.filter(line => line.a1 || line.a2)
  for (let pass = 0; pass < 4; pass++) for (const line of tied) followAnchors(line, byId)
  uncross(tied.filter(line => line.off && itemId(line.a1) && itemId(line.a2)))
}

type Items = ReadonlyMap<string, BoardItem>
type End = '1' | '2'
const ENDS: readonly End[] = ['1', '2']

function followCone(line: LineItem, cone: BoardItem | undefined): void {
  if (cone?.t === 'cone') {
    line.color ||= LINE_KINDS.shot.c
    fitShotLine(line, cone)
  } else {
    delete line.cn
    delete line.cf
  }
}

function followAnchors(line: LineItem, byId: Items): void {
  const before = endPoints(line)
  for (const end of ENDS) {
    const ref = line[`a${end}`]
    if (!ref) continue
    const at = anchorPoint(line, end, ref, byId)
    if (at) moveEnd(line, end, at)
    else delete line[`a${end}`]
  }
  if (line.off) stepAside(line, line.off)
  moveBendWithEnds(line, before)
}

/** Where a link leads; nowhere when its target is gone or of the wrong sort. */
function anchorPoint(line: LineItem, end: End, ref: AnchorRef, byId: Items): Point | undefined {
  const target = byId.get(ref.id)
  if ('e' in ref)
    return target?.t === 'line' && target !== line
      ? { x: target[`x${ref.e}`], y: target[`y${ref.e}`] }
      : undefined
  if (!isAnchorable(target)) return
  if (ref.k === 'a') return shifted(target, direction(target, nextPoint(line, end, byId)), rimRadius(target))
  const points = anchorPoints(target)
  return points[ref.k] ?? points.at(-1)
}

/** Where a line goes from its end on an item's rim: to its next bend, else to the item or point at its other end. */
function nextPoint(line: LineItem, end: End, byId: Items): Point {
  const bend = end === '1' ? line.pts?.[0] : line.pts?.at(-1)
  if (bend) return bend
  if (line.cx !== undefined && line.cy !== undefined) return { x: line.cx, y: line.cy }
  const other = end === '1' ? '2' : '1'
  const item = byId.get(itemId(line[`a${other}`]) ?? '')
  return isAnchorable(item) ? item : { x: line[`x${other}`], y: line[`y${other}`] }
}

function itemId(ref: AnchorRef | undefined): string | undefined {
  return ref && !('e' in ref) ? ref.id : undefined
}

/** Moves the ends that are tied to items by `distance`, to the right as seen along the line. */
function stepAside(line: LineItem, distance: number): void {
  const along = direction(...endPoints(line))
  for (const end of ENDS)
    if (itemId(line[`a${end}`]))
      moveEnd(line, end, shifted({ x: line[`x${end}`], y: line[`y${end}`] }, along, 0, distance))
}

function moveEnd(line: LineItem, end: End, { x, y }: Point): void {
  line[`x${end}`] = x
  line[`y${end}`] = y
}

/** A line there and a line back between the same items may cross once one is bent. Then they change sides, if that helps. */
function uncross(lines: LineItem[]): void {
  lines.forEach((there, i) => {
    for (const back of lines.slice(i + 1)) {
      if (itemId(there.a1) !== itemId(back.a2) || itemId(there.a2) !== itemId(back.a1)) continue
      if (!cross(there, back)) continue
      const swap = () => [there, back].forEach(changeSide)
      swap()
      if (cross(there, back)) swap()
    }
  })
}

function changeSide(line: LineItem): void {
  const off = line.off ?? 0
  stepAside(line, -2 * off)
  line.off = -off
}

function cross(one: LineItem, other: LineItem): boolean {
  const [p, q] = [buildLinePath(one).pts, buildLinePath(other).pts]
  return p.some((a, i) => i > 0 && q.some((c, j) => j > 0 && segmentsCross(p[i - 1]!, a, q[j - 1]!, c)))
}

function segmentsCross(a: Point, b: Point, c: Point, d: Point): boolean {
  return side(a, b, c) * side(a, b, d) < 0 && side(c, d, a) * side(c, d, b) < 0
}

function side(a: Point, b: Point, p: Point): number {
  return (b.x - a.x) * (p.y - a.y) - (b.y - a.y) * (p.x - a.x)
}
