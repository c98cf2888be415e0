import { itemScale } from './catalog.ts'
import { boardContext, fieldView, viewUnit } from './context.ts'
import { visibleItems } from './layers.ts'
import { buildLinePath, lineNumberPosition } from './lines.ts'
import { lerpPoint, pointDistance } from './points.ts'
import { badgeOffset, ballOffset, TOKEN_RADIUS, tokenLabelPosition } from './tokens.ts'
import type { BoardItem, LabelSide, Point, TokenItem } from './types.ts'

/** Sides in the order in which they are tried. The first is the default, for which nothing is stored. */
const SIDES: readonly LabelSide[] = ['b', 't', 'r', 'l', 'br', 'bl', 'tr', 'tl']
/** A side where the label would cost less than this is taken without trying the next ones. */
const GOOD_ENOUGH = 0.12

/**
 * Puts role labels on the side where they cover the least, except those that the coach placed.
 * Returns whether any label has changed its side.
 */
export function placeTokenLabels(): boolean {
  const labelled = visibleItems().filter((item): item is TokenItem => item.t === 'tok' && !!item.label)
  const free = labelled.filter(token => !token.lp && !token.lo)
  if (!free.length) return false
  const u = viewUnit()
  const surroundings = { obstacles: obstacles(u), samples: lineSamples(u), u }
  const placed = labelled.filter(token => token.lp || token.lo).map(token => labelBox(token, u))

  let changed = false
  for (const token of free) {
    const near = nearby(token, surroundings)
    const cost = (box: Edges) => costOf(box, token, near, placed)
    const side = bestSide(token, u, cost)
    if (side !== (token.la ?? 'b')) changed = true
    if (side === 'b') delete token.la
    else token.la = side
    placed.push(labelBox(token, u))
  }
  return changed
}

/** Left, top, right, bottom. */
type Edges = readonly [number, number, number, number]

interface Obstacle {
  box: Edges
  weight: number
  /** The token whose disc this is. */
  disc?: TokenItem
}

interface Surroundings {
  obstacles: readonly Obstacle[]
  /** Points along all lines. */
  samples: readonly Point[]
  u: number
}

function bestSide(token: TokenItem, u: number, cost: (box: Edges) => number): LabelSide {
  const onSide = (la: LabelSide) => cost(labelBox({ ...token, la }, u))
  // Keeps the present side if it is good enough: labels must not jump about while something passes by.
  if (token.la && onSide(token.la) < GOOD_ENOUGH) return token.la
  let [best, least] = ['b' as LabelSide, Number.POSITIVE_INFINITY]
  for (const [i, side] of SIDES.entries()) {
    // Of two sides that are about as good, the earlier one wins.
    const own = onSide(side)
    if (own + 0.02 * i < least) [best, least] = [side, own + 0.02 * i]
    if (own < GOOD_ENOUGH) break
  }
  return best
}

/** The cost of a label at `box`: it rises with all that the label would hide, and most of all if the label left the view. */
function costOf(
  box: Edges,
  token: TokenItem,
  { obstacles, samples, u }: Surroundings,
  placed: readonly Edges[],
): number {
  const [left, top, right, bottom] = box
  let sum = 0
  // A label may rather lie on its own token than on another one.
  for (const { box: other, weight, disc } of obstacles)
    sum += overlap(box, other) * (disc === token ? 6 : weight)
  for (const other of placed) sum += overlap(box, other) * 12
  const margin = 0.2 * u
  const crossing = samples.filter(
    ({ x, y }) => x >= left - margin && x <= right + margin && y >= top - margin && y <= bottom + margin,
  ).length
  // The length of line under the label, as a share of the label's width.
  sum += Math.min(1.5, (crossing * STEP * u) / (right - left)) * 4
  const [x, y, w, h] = fieldView(boardContext.board?.view).vb
  return left < x || top < y || right > x + w || bottom > y + h ? sum + 20 : sum
}

/** The share of a label that another box covers. */
function overlap([left, top, right, bottom]: Edges, other: Edges): number {
  const width = Math.min(right, other[2]) - Math.max(left, other[0])
  const height = Math.min(bottom, other[3]) - Math.max(top, other[1])
  return width > 0 && height > 0 ? (width * height) / ((right - left) * (bottom - top)) : 0
}

function labelBox(token: TokenItem, u: number): Edges {
  const { x, y, a } = tokenLabelPosition(token, u)
  const letters = Math.min(8, [...String(token.label)].length)
  const width = Math.max(1, 0.46 * letters + 0.25) * u
  const left = a === 'end' ? x - width : a === 'start' ? x : x - width / 2
  const scale = itemScale(token)
  return [
    token.x + left * scale,
    token.y + (y - 0.4 * u) * scale,
    token.x + (left + width) * scale,
    token.y + (y + 0.4 * u) * scale,
  ]
}

/** What a label of this token can touch at all. */
function nearby(token: TokenItem, { obstacles, samples, u }: Surroundings): Surroundings {
  const reach = (TOKEN_RADIUS + 0.8 + 4) * u * itemScale(token)
  const [left, top, right, bottom] = around(token, reach, reach)
  return {
    obstacles: obstacles.filter(
      ({ box }) => box[0] < right && box[2] > left && box[1] < bottom && box[3] > top,
    ),
    samples: samples.filter(({ x, y }) => x > left && x < right && y > top && y < bottom),
    u,
  }
}

function obstacles(u: number): Obstacle[] {
  return visibleItems().flatMap(item => obstaclesOf(item, u))
}

function obstaclesOf(item: BoardItem, u: number): Obstacle[] {
  const square = (at: Point, half: number, weight: number): Obstacle => ({
    box: around(at, half, half),
    weight,
  })
  switch (item.t) {
    case 'tok': {
      const size = u * itemScale(item)
      const beside = (offset: Point) => ({
        x: item.x + offset.x * itemScale(item),
        y: item.y + offset.y * itemScale(item),
      })
      const marks: Obstacle[] = [{ ...square(item, 0.9 * size, 12), disc: item }]
      if (item.ball) marks.push(square(beside(ballOffset(item, u)), 0.46 * size, 10))
      if (item.pg || item.pn) marks.push(square(beside(badgeOffset(item.sc ?? 'tl', u)), 0.52 * size, 10))
      if (item.act) marks.push(square(beside(badgeOffset(item.ac ?? 'tr', u)), 0.52 * size, 10))
      return marks
    }
    case 'line': {
      const { pts } = buildLinePath(item, u)
      const marks = item.kind === 'dim' ? [] : [square(pts.at(-1)!, 0.55 * u, 6)]
      return item.n ? [...marks, square(lineNumberPosition(item, pts), 0.65 * u, 10)] : marks
    }
    case 'mat':
      return [square(item, 0.75 * u * itemScale(item), 7)]
    case 'text': {
      const size = u * itemScale(item)
      const half = Math.max(1, 0.28 * [...item.text].length) * size
      return [{ box: around(item, half, 0.6 * size), weight: 8 }]
    }
    case 'meas':
      if (item.x === undefined || item.y === undefined) return []
      return [{ box: around({ x: item.x, y: item.y }, 1.6 * u, 0.5 * u), weight: 6 }]
    default:
      return []
  }
}

/** Distance between the points that `lineSamples` takes along a line, in view units. */
const STEP = 0.18

function lineSamples(u: number): Point[] {
  const samples: Point[] = []
  for (const item of visibleItems()) {
    if (item.t !== 'line') continue
    const { pts } = buildLinePath(item, u)
    for (let i = 1; i < pts.length; i++) {
      const [a, b] = [pts[i - 1]!, pts[i]!]
      const pieces = Math.ceil(pointDistance(a, b) / (STEP * u))
      for (let piece = 0; piece <= pieces; piece++) samples.push(lerpPoint(a, b, pieces ? piece / pieces : 0))
    }
  }
  return samples
}

function around({ x, y }: Point, halfWidth: number, halfHeight: number): Edges {
  return [x - halfWidth, y - halfHeight, x + halfWidth, y + halfHeight]
}
