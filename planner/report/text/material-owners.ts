import { groupsOf } from '../../core/base/group-by.ts'
import { movementWords, walks } from './action-words.ts'
import type { Board, Line, Material, Point, Token } from './boards.ts'
import { direction, distance, dot, isAlong, nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { POSTS } from './goals.ts'
import { type BoardPerson, type PeopleIndex, positionsOn } from './people.ts'
import { isSurrounded } from './surroundings.ts'

/** Metres between a person's way and the materials that lie along it. */
const WAY_WIDTH = 1.6

/** What nobody runs through. */
const NOT_ON_THE_WAY = ['ball', 'balls', 'minigoal', 'rebounder', 'cannon', 'pared', 'wall']

/** Metres between materials that belong together, and from somebody to those around him. */
const ROW_GAP = 5

/** Metres from somebody to either of two marks between which he stands. */
const BETWEEN = 3.7

/** What may only show where a way ends. */
const MARKS = [...POSTS, 'ring', 'mat', 'bosu', 'luces']

/** Whose the materials of a board are: next to somebody who stands there, along somebody's way, or nobody's. */
export function shareMaterials(board: Board, index: PeopleIndex) {
  const materials = board.materials.filter(
    material =>
      material.kind !== 'goal' &&
      !board.goals.some(({ marks, isPlace }) => isPlace && marks.includes(material)),
  )
  const beside = new Map<Material, BoardPerson | undefined>()
  const onWay = new Map<Material, BoardPerson>()
  const starts = index.startsOn(board)
  const walkers = index.personas.map(person => ({ person, ways: waysOf(person, board) }))

  for (const set of groupsOf(materials, ({ kind }) => kind).flatMap(setsOf)) {
    const walker = walkers.find(({ ways }) => areCrossed(ways, set))?.person
    if (walker) {
      for (const material of set) onWay.set(material, walker)
      continue
    }
    const inside = index.de(starts.find(start => encloses(set, start)))
    const neighbours = set.map(material => inside ?? index.de(neighbourOf(material, starts)))
    const owners = new Set(neighbours)
    // What lies partly elsewhere is nobody's, nor is a row beside several people.
    const areWhole = !owners.has(undefined) && (owners.size === 1 || rowsOf(set).length === set.length)
    if (areWhole) for (const [at, material] of set.entries()) beside.set(material, neighbours[at])
  }
  return {
    onWay,
    ownedBy: (person?: BoardPerson) =>
      materials.filter(material => !onWay.has(material) && beside.get(material) === person),
  }
}

/** Whoever is next to a material, if nobody else is as near. */
function neighbourOf(material: Material, starts: readonly Token[]): Token | undefined {
  const neighbour = nearest(starts, material, nearDistance)
  const others = starts.filter(start => start !== neighbour)
  return neighbour && nearest(others, material, distance(neighbour, material) + 1) ? undefined : neighbour
}

/** Those of a kind that lie one after the other belong together, or all where each lies apart, as in a square. */
function setsOf(alike: readonly Material[]): readonly (readonly Material[])[] {
  const rows = rowsOf(alike)
  return rows.every(({ length }) => length === 1) ? [alike] : rows
}

/** Whether most of what lies there is on somebody's ways. */
function areCrossed(ways: readonly Way[], set: readonly Material[]): boolean {
  const crossed = set.filter(material => ways.some(way => leadsAlong(way, material)))
  return crossed.length > set.length / 2
}

/** Whether somebody stands within a square or a circle of marks, or between two. */
function encloses(marks: readonly Material[], spot: Point): boolean {
  const reach = marks.length > 2 ? ROW_GAP : BETWEEN
  if (marks.some(mark => distance(spot, mark) > reach)) return false
  const ways = marks.map(mark => direction(spot, mark))
  const [one, other, third] = ways
  return third ? isSurrounded(ways) : one !== undefined && other !== undefined && dot(one, other) < -0.5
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
        if (distance(member, other) > ROW_GAP) continue
        row.push(other)
        left.delete(other)
      }
    }
    rows.push(alike.filter(material => row.includes(material)))
  }
  return rows
}

/** From one position of a person to the next, or along an arrow. */
interface Way {
  readonly from: Point
  readonly to: Point
  readonly margin: number
  readonly bends: readonly Point[]
}

function waysOf(person: BoardPerson, board: Board): Way[] {
  const positions = positionsOn(person, board)
  const legs = positions.slice(1).map((to, at) => ({ from: positions[at]!, to, bends: [], margin: 0 }))
  const movements = movementsOf(person, board).filter(({ kind }) => walks.includes(kind))
  return [...legs, ...movements.map(({ from, to, bends }) => ({ from, to, bends, margin: 0.05 }))]
}

function leadsAlong({ from, to, bends, margin }: Way, material: Material): boolean {
  if (NOT_ON_THE_WAY.includes(material.kind)) return false
  if (nearest(bends, material, WAY_WIDTH)) return true
  return isAlong(material, from, to, MARKS.includes(material.kind) ? margin : 0, WAY_WIDTH)
}

/** The movements that start where the person stands, or where the one before has led. */
export function movementsOf(person: BoardPerson, board: Board): Line[] {
  const positions = positionsOn(person, board)
  const spots: Point[] = [...positions]
  return board.lines.filter(({ kind, a1, from, to }) => {
    if (!movementWords.has(kind)) return false
    const start = board.byId.get(a1?.id ?? '')
    if (!(start?.t === 'tok' ? positions.includes(start) : nearest(spots, from, samePlaceDistance)))
      return false
    spots.push(to)
    return true
  })
}
