import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { itemScale, LINE_KINDS } from './catalog.ts'
import { boardContext, findItem, viewUnit } from './context.ts'
import { goalPosts, isGoalMaterial, viewGoalPosts } from './goal-posts.ts'
import { resolveColor } from './item-colours.ts'
import { polylinePathD } from './path-data.ts'
import { lerpPoint, pointDistance, round2 } from './points.ts'
import { makeId } from './records.ts'
import { TOKEN_RADIUS } from './tokens.ts'
import type { ConeItem, ConeRef, LineItem, Point, Theme, TokenItem } from './types.ts'
import { bearing, direction, directionAt, shifted } from './vector.ts'

/** Shot cones: what a shooter sees of the goal, what the goalkeeper covers of it, and the shot itself. */

/** The shortest shot line, as a share of the cone's axis. */
export const CONE_SHOT_MIN_FRACTION = 0.1

type ConePoints = [a: Point, b: Point, shooter: Point]

/** Brings the cone's points up to date; one whose reference leads nowhere stays where it was. */
export function resolveConePoints(cone: ConeItem): ConePoints {
  const known = cone.pts ?? []
  const points = [cone.a, cone.b, cone.s].map((ref, i) => {
    const { x, y } = (cone.dp?.i === i && cone.dp.p) || referencePoint(ref) || known[i] || { x: 0, y: 0 }
    return { x, y }
  }) as ConePoints
  cone.pts = points
  return points
}

/** How far the goalkeeper reaches, in metres. */
export function coneReach(cone: ConeItem): number {
  return cone.reach || 1.5
}

/** The goalkeeper in the cone who is nearest to the shooter; the people at the cone's corners don't count. */
export function coneKeeper(cone: ConeItem): TokenItem | null {
  const { pts } = cone
  if (pts?.length !== 3) return null
  const own = [cone.a.id, cone.b.id, cone.s.id]
  const shooter = pts[2]!
  const keepers = (boardContext.board?.items ?? []).filter(
    (item): item is TokenItem =>
      item.t === 'tok' &&
      item.kind === 'gk' &&
      !own.includes(item.id) &&
      isInTriangle(item, pts as ConePoints),
  )
  return keepers.reduce<TokenItem | null>(
    (best, keeper) =>
      !best || pointDistance(keeper, shooter) < pointDistance(best, shooter) ? keeper : best,
    null,
  )
}

/** What the goalkeeper covers: the quadrilateral p1, q1, q2, p2 with q1–q2 on the goal's side. */
interface ConeCoverage {
  p1: Point
  p2: Point
  q1: Point
  q2: Point
}

export function coneCoverage(cone: ConeItem): ConeCoverage | null {
  const keeper = coneKeeper(cone)
  if (!keeper) return null
  const [a, b, shooter] = cone.pts as ConePoints
  const distance = pointDistance(shooter, keeper)
  if (distance < 0.3) return null

  // Angles as the shooter sees them, with the goalkeeper at 0. What is covered lies both in the cone and within reach.
  const reach = coneReach(cone)
  const facing = bearing(shooter, keeper)
  const half = distance <= reach ? 90 : (Math.asin(reach / distance) * 180) / Math.PI
  const sides = [a, b].map(post => turnBetween(facing, bearing(shooter, post)))
  const [from, to] = [Math.max(Math.min(...sides), -half), Math.min(Math.max(...sides), half)]
  if (from >= to) return null

  const rays = [directionAt(facing + from), directionAt(facing + to)] as const
  const [q1, q2] = rays.map(ray => meeting(shooter, ray, a, b))
  if (!q1 || !q2) return null
  // The distance at which the lines of sight touch the circle of reach; for a shooter inside the circle, half the way.
  const touch = Math.sqrt(Math.max(0, distance ** 2 - reach ** 2)) || distance / 2
  return { p1: shifted(shooter, rays[0], touch), p2: shifted(shooter, rays[1], touch), q1, q2 }
}

export function renderConeSvg(cone: ConeItem, theme: Theme, u: number): Markup {
  const [a, b, shooter] = resolveConePoints(cone)
  const colour = resolveColor(cone.color || CONE_COLOR, theme)
  const coverage = cone.cov !== false && coneCoverage(cone)
  const line = (from: Point, to: Point, stroke: string, width: number) =>
    svg`<path d="${polylinePathD([from, to])}" fill="none" stroke="${stroke}" stroke-width="${round2(width * u)}" stroke-linecap="round"/>`
  const dashes = (...lengths: number[]) => lengths.map(length => round2(length * u)).join(' ')

  return svg`<path d="${polylinePathD([shooter, a, b])}Z" fill="${colour}" fill-opacity=".17" stroke="${colour}" stroke-opacity=".75" stroke-width="${round2(0.1 * u)}" stroke-dasharray="${dashes(0.45, 0.3)}" stroke-linejoin="round"/>${line(a, b, colour, 0.32)}${
    coverage &&
    svg`<path d="${polylinePathD([coverage.p1, coverage.q1, coverage.q2, coverage.p2])}Z" fill="${COVERED}" fill-opacity=".28"/>${line(coverage.q1, coverage.q2, COVERED, 0.34)}`
  }${
    cone.bis !== false &&
    svg`<path d="${polylinePathD([shooter, lerpPoint(a, b, 0.5)])}" fill="none" stroke="${theme.ink}" stroke-opacity=".75" stroke-width="${round2(0.1 * u)}" stroke-dasharray="${dashes(0.35, 0.28)}"/>`
  }`
}

/** The line from the shooter (`S`) to the middle of the goal's side (`M`), its direction (`ux`, `uy`) and length. */
interface ConeAxis {
  S: Point
  M: Point
  ux: number
  uy: number
  len: number
  /** Where a shot starts: outside the shooter's disc. */
  r0: number
}

export function coneAxis(cone: ConeItem): ConeAxis {
  const [a, b, S] = resolveConePoints(cone)
  const M = lerpPoint(a, b, 0.5)
  const { x: ux, y: uy } = direction(S, M)
  const len = Math.max(1e-6, pointDistance(S, M))
  const shooter = findItem(cone.s.id)
  const r0 =
    shooter?.t === 'tok' ? Math.min(TOKEN_RADIUS * viewUnit() * itemScale(shooter) * 1.1, 0.4 * len) : 0
  return { S, M, ux, uy, len, r0 }
}

export function findConeShotLine(cone: ConeItem): LineItem | undefined {
  return boardContext.board?.items.find((item): item is LineItem => item.t === 'line' && item.cn === cone.id)
}

/** Adds the shot to the board. */
export function addConeShotLine(cone: ConeItem): LineItem {
  const line: LineItem = {
    id: makeId(),
    t: 'line',
    kind: 'shot',
    color: LINE_KINDS.shot.c,
    x1: 0,
    y1: 0,
    x2: 0,
    y2: 0,
    cn: cone.id,
  }
  fitShotLine(line, cone)
  boardContext.board?.items.push(line)
  return line
}

/** Lays a shot line along its cone: always straight, never tied to anything else. */
export function fitShotLine(line: LineItem, cone: ConeItem): void {
  const { S, ux, uy, len, r0 } = coneAxis(cone)
  const share = clamp(line.cf ?? 0.45, CONE_SHOT_MIN_FRACTION, 1)
  const end = Math.max(r0 + 0.3, len * share)
  line.x1 = round2(S.x + r0 * ux)
  line.y1 = round2(S.y + r0 * uy)
  line.x2 = round2(S.x + end * ux)
  line.y2 = round2(S.y + end * uy)
  for (const field of ['a1', 'a2', 'cx', 'cy', 'pts'] as const) delete line[field]
}

const CONE_COLOR = '#FF5A4E'
const COVERED = '#9BF0A8'

function referencePoint(ref: ConeRef): Point | undefined {
  if (ref.post !== undefined) return viewGoalPosts(boardContext.board?.view)?.[ref.post]
  const item = findItem(ref.id)
  if (ref.k !== undefined) return isGoalMaterial(item) ? goalPosts(item)[ref.k] : undefined
  return item?.t === 'tok' || item?.t === 'mat' ? item : undefined
}

function isInTriangle(p: Point, [a, b, c]: ConePoints): boolean {
  const side = (from: Point, to: Point) => (to.x - from.x) * (p.y - from.y) - (to.y - from.y) * (p.x - from.x)
  const sides = [side(a, b), side(b, c), side(c, a)]
  return sides.every(value => value >= 0) || sides.every(value => value <= 0)
}

/** From one angle to another the short way round, -180 to 180. */
function turnBetween(from: number, to: number): number {
  return ((((to - from + 180) % 360) + 360) % 360) - 180
}

/** Where a ray meets the endless line through a and b. */
function meeting(from: Point, ray: Point, a: Point, b: Point): Point | undefined {
  const [dx, dy] = [b.x - a.x, b.y - a.y]
  const across = ray.x * dy - ray.y * dx
  const ahead = ((a.x - from.x) * dy - (a.y - from.y) * dx) / across
  return ahead > 0 && Number.isFinite(ahead) ? shifted(from, ray, ahead) : undefined
}
