import { groupsOf } from '../../core/base/group-by.ts'
import { movementWords } from './action-words.ts'
import type { Board, Line, Material, Point } from './boards.ts'
import { direction, distance, nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { POSTS } from './goals.ts'
import { type BoardPerson, type PeopleIndex, positionsOn } from './people.ts'
import { isSurrounded } from './surroundings.ts'

/** Metres between a person's way and the materials that lie along it. */
const WAY_WIDTH = 2.2

/** What nobody runs through. */
const NOT_ON_THE_WAY = ['ball', 'balls', 'minigoal', 'rebounder', 'cannon', 'pared', 'wall']

/** Metres from somebody to the marks around him. */
const ENCLOSURE = 5

/** Metres between two marks that somebody or a ball goes through. */
const GATE_WIDTH = 2.5

/** What shows a place, and is in nobody's way. */
const MARKS = [...POSTS, 'mat', 'bosu', 'luces']

/** Whose the materials of a board are: next to somebody who stands there, along somebody's way, or nobody's. */
export function shareMaterials(board: Board, index: PeopleIndex) {
  const materials = board.materials.filter(material => material.kind !== 'goal')
  const beside = new Map<Material, BoardPerson | undefined>()
  const onWay = new Map<Material, BoardPerson>()
  const starts = index.personas.flatMap(person => positionsOn(person, board).slice(0, 1))
  const goalOf = (material: Material) => board.goals.find(({ marks }) => marks.includes(material))
  /** Whoever starts within a square or a circle of marks. */
  const enclosedBy = ({ kind }: Material) => {
    const alike = materials.filter(material => material.kind === kind)
    if (!MARKS.includes(kind) || alike.length < 3) return undefined
    return starts.find(
      start =>
        alike.every(mark => distance(mark, start) <= ENCLOSURE) &&
        isSurrounded(alike.map(mark => direction(start, mark))),
    )
  }
  const neighbourOf = (material: Material) =>
    index.de(enclosedBy(material) ?? nearest(starts, goalOf(material) ?? material, nearDistance))

  /** Two marks make no way, and a few beside somebody say where he stands, whoever passes them afterwards. */
  const isPlace = (mark: Material) => {
    const { kind } = mark
    if (goalOf(mark)) return true
    const alike = materials.filter(material => material.kind === kind)
    const neighbours = new Set(alike.map(neighbourOf))
    const areBesideOne = alike.length < 5 && neighbours.size === 1 && !neighbours.has(undefined)
    return MARKS.includes(kind) && (alike.length < 3 || areBesideOne)
  }

  for (const row of groupsOf(materials, ({ kind }) => kind).flatMap(rowsOf)) {
    const walker = isPlace(row[0]!) ? undefined : index.personas.find(person => goesAlong(person, row, board))
    const neighbours = new Set(row.map(neighbourOf))
    const isWhole = neighbours.size === 1 || (row.length < 3 && !(isGate(row) && neighbours.has(undefined)))
    for (const material of row) {
      if (walker) onWay.set(material, walker)
      else if (isWhole) beside.set(material, neighbourOf(material))
    }
  }
  return {
    ownedBy: (person?: BoardPerson) =>
      materials.filter(material => !onWay.has(material) && beside.get(material) === person),
    routeOf: (person: BoardPerson) => materials.filter(material => onWay.get(material) === person),
  }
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

function goesAlong(person: BoardPerson, row: readonly Material[], board: Board): boolean {
  const [{ kind: thing }] = row as [Material]
  if (NOT_ON_THE_WAY.includes(thing)) return false
  const positions = positionsOn(person, board)
  const legs = positions.slice(1).map((to, at) => [positions[at]!, to] as const)
  const movements = movementsOf(person, board).filter(({ kind, a2 }) => {
    const goal = board.byId.get(a2?.id ?? '')
    // Whoever takes another's place only crosses the marks that lie there.
    const isRelief = goal?.t === 'tok' && !positions.includes(goal) && MARKS.includes(thing)
    return ['gk', 'run', 'dribble'].includes(kind) && !isRelief
  })
  return row.some(
    material =>
      legs.some(([from, to]) => isAlong(material, from, to, 0)) ||
      movements.some(({ from, to }) => isAlong(material, from, to, 0.1)),
  )
}

/** `margin` is the part of the way at either end that doesn't count. */
export function isAlong(spot: Point, from: Point, to: Point, margin: number, width = WAY_WIDTH): boolean {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  const part = ((spot.x - from.x) * dx + (spot.y - from.y) * dy) / (dx * dx + dy * dy || 1)
  if (margin > 0 && (part < margin || part > 1 - margin)) return false
  const reached = Math.min(1, Math.max(0, part))
  return distance(spot, { x: from.x + reached * dx, y: from.y + reached * dy }) <= width
}

/** The movements that start where the person stands. */
export function movementsOf(person: BoardPerson, board: Board): Line[] {
  const positions = positionsOn(person, board)
  return board.lines.filter(
    ({ kind, a1, from }) =>
      movementWords.has(kind) &&
      positions.some(token => a1?.id === token.id || distance(from, token) < samePlaceDistance),
  )
}
