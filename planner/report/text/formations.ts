import { groupsOf } from '../../core/base/group-by.ts'
import type { Board, Material, Point, Token, View } from './boards.ts'
import { direction, distance, hasBackTo, middleOf } from './geometry.ts'
import { goalAt, standWords } from './goals.ts'
import { joinFilled } from './grammar.ts'
import { shareMaterials } from './material-owners.ts'
import { type BoardPerson, isKeeper, isPlayer, type PeopleIndex, positionsOn } from './people.ts'
import { CENTRE, LEFT, RIGHT, withoutSide } from './places.ts'
import { isHeld, isSurrounded, materialsAround } from './surroundings.ts'

/** How the people and materials of a board stand before the exercise begins. */
export interface Lineup {
  readonly starters: readonly Starter[]
  readonly formations: readonly Formation[]
  /** Materials that are near nobody. */
  readonly loose: readonly Material[]
}

/** A person at their first position. */
export interface Starter extends Point {
  readonly person: BoardPerson
  readonly token: Token
  /** Whether he is a goalkeeper in a goal. */
  readonly isInGoal: boolean
  /** Whether further positions follow. */
  readonly moves: boolean
  /** Empty in the middle of a field without lines, which says nothing. */
  readonly place: string
  /** The place without its side. */
  readonly zone: string
  /** The ball and the materials that the person has there, in words. */
  readonly beside: string
  /** Whether these tell where the person is. */
  readonly isBeside: boolean
  /** The materials along the person's way. */
  readonly route: readonly Material[]
}

/** People of one role who are told in one sentence. */
type Formation = Rank | PairAcross

export interface Rank {
  /** A "grupo" is out of line, but in one zone. */
  readonly shape: 'fila' | 'columna' | 'barrera' | 'triángulo' | 'cuadrado' | 'grupo'
  readonly members: readonly Starter[]
}

/** Two who mirror each other, perhaps with a third between them. */
export interface PairAcross {
  readonly shape: 'pair'
  readonly members: readonly [left: Starter, right: Starter]
  readonly between: Starter | undefined
}

export const WITH_BALL = 'con balón'

/** Metres that the members of a row or a column may be out of line. */
const RANK_WIDTH = 1.8

/** Metres between neighbours from one zone to the next. More than a few make two people no row. */
const RANK_GAP = 14
const GAP_OF_TWO = 5

/** How many times as far from the next as others somebody may stand. */
const EVEN = 4

/** How much neighbours may be out of line, of the metres between them. */
const DIAGONAL = 0.45

/** Metres between neighbours who stand shoulder to shoulder. */
const WALL_GAP = 1.9

export function readLineup(board: Board, index: PeopleIndex): Lineup {
  const positions = index.personas.flatMap(person => positionsOn(person, board))
  const { onWay, ownedBy } = shareMaterials(board, index)
  const starters = groupsOf(positions, token => index.de(token)).map(([token, next]): Starter => {
    const person = index.de(token)!
    const place = standWords(token, board)
    const beside = ownedBy(person)
    // Servers always have one.
    const hasBall =
      token.ball && person.roleBase !== 'lanzador' && !beside.some(({ kind }) => kind.startsWith('ball'))
    return {
      x: token.x,
      y: token.y,
      person,
      token,
      isInGoal: isKeeper(person) && goalAt(token, board) !== undefined,
      moves: next !== undefined,
      place: place === CENTRE ? '' : place,
      zone: [LEFT, RIGHT, CENTRE].reduce(withoutSide, place),
      beside: joinFilled([materialsAround(token, beside, board.view), hasBall && WITH_BALL], ', '),
      isBeside: beside.some(material => !isHeld(token, material, board.view)),
      route: board.materials.filter(material => onWay.get(material) === person),
    }
  })
  return { starters, formations: findFormations(starters, board.view), loose: ownedBy(undefined) }
}

function findFormations(starters: readonly Starter[], view: View): Formation[] {
  // Whoever is in goal is told on his own.
  const outside = starters.filter(({ isInGoal }) => !isInGoal)
  const ranks = groupsOf(outside, ({ person }) => person.roleBase).flatMap(alike => ranksOf(alike, view))
  const free = new Set(starters)
  for (const member of ranks.flatMap(rank => rank.members)) free.delete(member)

  return ranks.map(rank => {
    if (!isPairAcross(rank.members)) return rank
    const [left, right] = rank.members
    // Goalkeepers who wait while another is in goal have nobody before them.
    const isWaiting = isKeeper(left.person) && outside.length < starters.length
    const between = [...free].find(starter => !isWaiting && standsBetween(starter, left, right))
    if (between) free.delete(between)
    return { shape: 'pair', members: [left, right], between }
  })
}

/** Takes the clearest formation out of people of one role, again and again. */
function ranksOf(alike: readonly Starter[], view: View): Rank[] {
  const isFree = view === 'libre'
  const inLine = alike.flatMap(first => [
    ...rowsFrom(first, 'fila', alike),
    ...rowsFrom(first, 'columna', alike),
  ])
  // In midfield, whoever helps or trains is told by whom he faces; before a goal, each goalkeeper by his own place.
  const placed = alike.filter(({ place, person }) => place || isPlayer(person))
  const ofOneZone = alike.filter(({ person }) => !isKeeper(person))
  const formation =
    (isFree && ringOf(alike)) ||
    longestOf(inLine, 3) ||
    (isFree && polygonOf(alike)) ||
    longestOf(groupsBy('zone', ofOneZone), 3) ||
    longestOf(inLine, 2) ||
    longestOf(groupsBy('place', placed), 2)
  if (!formation) return []
  const others = alike.filter(other => !formation.members.includes(other))
  return [formation, ...ranksOf(others, view)]
}

function longestOf(ranks: readonly Rank[], least: number): Rank | undefined {
  const [longest] = ranks.toSorted((a, b) => b.members.length - a.members.length)
  return longest && longest.members.length >= least ? longest : undefined
}

function groupsBy(key: 'zone' | 'place', starters: readonly Starter[]): Rank[] {
  return groupsOf(starters, starter => starter[key]).map(members => ({
    shape: 'grupo',
    members: members.sort((a, b) => a.x - b.x),
  }))
}

/** Those around another of them. */
function ringOf(alike: readonly Starter[]): Rank | undefined {
  const othersThan = (inner: Starter) => alike.filter(other => other !== inner)
  const inner = alike.find(starter => surround(othersThan(starter), starter))
  return inner && { shape: 'grupo', members: othersThan(inner) }
}

/** Whether somebody stands in the middle of at least three others. */
export function surround(members: readonly Starter[], inner: Starter): boolean {
  return isSurrounded(members.map(member => direction(inner, member)))
}

/** All of a role, each as far from the next on either side. */
function polygonOf(alike: readonly Starter[]): Rank | undefined {
  const shape = ({ 3: 'triángulo', 4: 'cuadrado' } as const)[alike.length]
  const middle = middleOf(alike)
  const round = alike.toSorted((a, b) => angleFrom(middle, a) - angleFrom(middle, b))
  const sides = round.map((corner, at) => distance(corner, round.at(at - 1)!))
  const isEven = Math.max(...sides) < 1.7 * Math.min(...sides)
  return shape && isEven ? { shape, members: alike.toSorted((a, b) => a.x - b.x) } : undefined
}

function angleFrom(middle: Point, { x, y }: Point): number {
  return Math.atan2(y - middle.y, x - middle.x)
}

/** The rows or columns among those who are in line with somebody. */
function rowsFrom(first: Starter, shape: 'fila' | 'columna', candidates: readonly Starter[]): Rank[] {
  const [along, across] = shape === 'fila' ? (['x', 'y'] as const) : (['y', 'x'] as const)
  const inLine = candidates
    .filter(other => other[across] >= first[across] && other[across] < first[across] + RANK_WIDTH)
    .sort((a, b) => a[along] - b[along])
  if (isPairAcross(inLine)) return [{ shape, members: inLine }]

  const gapsOf = (row: readonly Starter[]) =>
    row.slice(1).map((member, at) => member[along] - row[at]![along])
  const least = Math.min(...gapsOf(inLine))
  const rows: Starter[][] = []
  for (const [at, member] of inLine.entries()) {
    const last = inLine[at - 1] ?? member
    const gap = member[along] - last[along]
    const isNext = (last.zone === member.zone || gap <= RANK_GAP) && gap <= EVEN * least
    if (isNext && Math.abs(member[across] - last[across]) < DIAGONAL * gap) rows.at(-1)!.push(member)
    else rows.push([member])
  }
  return rows.flatMap(members => {
    const gaps = gapsOf(members)
    if (members.length === 2 && gaps[0]! > GAP_OF_TWO) return []
    const isWall =
      shape === 'fila' && members.length > 2 && Math.max(...gaps) < WALL_GAP && members.every(mayBlock)
    return [{ shape: isWall ? 'barrera' : shape, members }]
  })
}

/** Walls are made of players who have no ball. */
function mayBlock({ person, token, beside }: Starter): boolean {
  return isPlayer(person) && !token.ball && !beside.includes('bal')
}

function isPairAcross(members: readonly Starter[]): members is PairAcross['members'] {
  const [left, right, third] = members
  if (!left || !right || third || Math.abs(left.y - right.y) >= RANK_WIDTH) return false
  const haveSides = left.place.endsWith(LEFT) && right.place.endsWith(RIGHT)
  // The middle of a free field has no sides.
  const areMirrored =
    left.place === right.place &&
    !left.place.endsWith(CENTRE) &&
    Math.abs(left.x + right.x) < 2.5 &&
    right.x - left.x > 3
  return left.zone === right.zone && (haveSides || areMirrored)
}

/** A goalkeeper opens the text on his own. */
function standsBetween({ x, y, person }: Starter, left: Starter, right: Starter): boolean {
  if (isKeeper(person)) return false
  // Nobody stands between two who have their backs to him.
  if (hasBackTo(left.token, { x, y })) return false
  const away = Math.abs(y - (left.y + right.y) / 2)
  const width = right.x - left.x
  return Math.abs(x - (left.x + right.x) / 2) < width / 4 && away >= RANK_WIDTH && away <= width
}
