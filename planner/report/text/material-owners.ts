import { groupsOf } from '../../core/base/group-by.ts'
import { movementWords, walks } from './action-words.ts'
import type { Board, Line, Material, Point } from './boards.ts'
import { direction, distance, dot, nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { POSTS } from './goals.ts'
import { type BoardPerson, type PeopleIndex, positionsOn } from './people.ts'
import { isSurrounded } from './surroundings.ts'

/** Metres between a person's way and the materials that lie along it. */
const WAY_WIDTH = 2.2

/** What nobody runs through. */
const NOT_ON_THE_WAY = ['ball', 'balls', 'minigoal', 'rebounder', 'cannon', 'pared', 'wall']

/** Metres from somebody to the marks around him, and to the two between which he stands. */
const ENCLOSURE = 5
const BETWEEN = 3.7

/** Metres between two marks that somebody or a ball goes through. */
const GATE_WIDTH = 2.5

/** What shows a place, and is in nobody's way. */
const MARKS = [...POSTS, 'mat', 'bosu', 'luces']

/** Whose the materials of a board are: next to somebody who stands there, along somebody's way, or nobody's. */
export function shareMaterials(board: Board, index: PeopleIndex) {
  const materials = board.materials.filter(
    material =>
      material.kind !== 'goal' &&
      !board.goals.some(({ marks: [mark, other] }) => mark === material && !other),
  )
  const beside = new Map<Material, BoardPerson | undefined>()
  const onWay = new Map<Material, BoardPerson>()
  const starts = index.personas.flatMap(person => positionsOn(person, board).slice(0, 1))
  const ways = index.personas.flatMap(person => waysOf(person, board))

  const neighbourOf = (material: Material) => index.de(nearest(starts, material, nearDistance))

  for (const alike of groupsOf(materials, ({ kind }) => kind)) {
    const [{ kind }] = alike
    const areMarks = MARKS.includes(kind)
    const areAside = areMarks || NOT_ON_THE_WAY.includes(kind)
    const amid = (group: readonly Material[]) =>
      areAside ? index.de(starts.find(start => encloses(group, start))) : undefined
    const rows = amid(alike) ? [alike] : rowsOf(alike)
    // One or two marks show a place, and so do pairs, with a way through between the two.
    const areGates = rows.every(row => row.length === 2)
    const arePlaces = areMarks && (alike.length < 3 || areGates)
    for (const row of rows) {
      const inside = amid(row)
      const isPlace = inside || arePlaces || board.goals.some(({ marks }) => marks.includes(row[0]!))
      const walker = isPlace ? undefined : ways.find(way => leadsAlong(way, row))?.person
      const near = new Set(inside ? [inside] : row.map(neighbourOf))
      const isApart = near.has(undefined) && (areGates || isGate(row))
      const isWhole = near.size === 1 || (row.length < 3 && !isApart)
      for (const material of row) {
        if (walker) onWay.set(material, walker)
        else if (isWhole) beside.set(material, inside ?? neighbourOf(material))
      }
    }
  }
  return {
    onWay,
    ownedBy: (person?: BoardPerson) =>
      materials.filter(material => !onWay.has(material) && beside.get(material) === person),
  }
}

/** Whether somebody stands within a square or a circle of marks, or between two, as far from the one as from the other. */
function encloses(marks: readonly Material[], spot: Point): boolean {
  const ways = marks.map(mark => direction(spot, mark))
  const away = marks.map(mark => distance(spot, mark))
  const farthest = Math.max(...away)
  if (marks.length > 2) return farthest <= ENCLOSURE && isSurrounded(ways)
  const [one, other] = ways
  const isInMiddle = farthest <= BETWEEN && farthest - Math.min(...away) < 1
  return isInMiddle && one !== undefined && other !== undefined && dot(one, other) < -0.5
}

/** Materials of a kind that lie one after the other belong together. */
export function rowsOf(alike: readonly Material[]): Material[][] {
  const rows: Material[][] = []
  const left = new Set(alike)
  for (const first of left) {
    const row = [first]
    left.delete(first)
    for (const member of row) {
      for (const other of left) {
        if (distance(member, other) > nearDistance) continue
        row.push(other)
        left.delete(other)
      }
    }
    rows.push(alike.filter(material => row.includes(material)))
  }
  return rows
}

/** Two marks with a way through between them are in one place. */
export function isGate([one, other, third]: readonly Material[]): boolean {
  return one !== undefined && other !== undefined && !third && distance(one, other) < GATE_WIDTH
}

/** From one position of a person to the next, or along an arrow. */
interface Way {
  readonly person: BoardPerson
  readonly from: Point
  readonly to: Point
  readonly margin: number
  /** Whoever takes another's place only crosses the marks that lie there. */
  readonly isRelief?: boolean
}

function waysOf(person: BoardPerson, board: Board): Way[] {
  const positions = positionsOn(person, board)
  const legs = positions.slice(1).map((to, at) => ({ person, from: positions[at]!, to, margin: 0 }))
  const movements = movementsOf(person, board).filter(({ kind }) => walks.includes(kind))
  return [
    ...legs,
    ...movements.map(({ from, to, a2 }) => {
      const end = board.byId.get(a2?.id ?? '')
      return { person, from, to, margin: 0.1, isRelief: end?.t === 'tok' && !positions.includes(end) }
    }),
  ]
}

function leadsAlong({ from, to, margin, isRelief }: Way, row: readonly Material[]): boolean {
  const { kind } = row[0]!
  if (NOT_ON_THE_WAY.includes(kind) || (isRelief && MARKS.includes(kind))) return false
  return row.some(material => isAlong(material, from, to, margin))
}

/** `margin` is the part of the way at either end that doesn't count. */
export function isAlong(spot: Point, from: Point, to: Point, margin: number, width = WAY_WIDTH): boolean {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  const part = ((spot.x - from.x) * dx + (spot.y - from.y) * dy) / (dx * dx + dy * dy || 1)
  if (margin > 0 && (part < margin || part > 1 - margin)) return false
  const reached = Math.min(1, Math.max(0, part))
  return distance(spot, { x: from.x + reached * dx, y: from.y + reached * dy }) <= width
}

/** The movements that start where the person stands, or where the one before has led. */
export function movementsOf(person: BoardPerson, board: Board): Line[] {
  const positions = positionsOn(person, board)
  const spots: Point[] = [...positions]
  return board.lines.filter(({ kind, a1, from, to }) => {
    const start = board.byId.get(a1?.id ?? '')
    const isHis = start?.t === 'tok' ? positions.includes(start) : nearest(spots, from, samePlaceDistance)
    if (!movementWords.has(kind) || !isHis) return false
    spots.push(to)
    return true
  })
}
