import { groupsOf } from '../../core/base/group-by.ts'
import type { Board, Material, Point, Token } from './boards.ts'
import { distance, nearDistance, nearest } from './geometry.ts'
import { goalBehind, standWords } from './goals.ts'
import { type BoardPerson, isKeeper, isPlayer, type PeopleIndex, positionsOn } from './people.ts'
import { CENTRE, LEFT, RIGHT, withoutSide } from './places.ts'
import { materialsAround } from './surroundings.ts'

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
  /** In words. Empty in the middle of a field without lines, where "en el centro" would say too little. */
  readonly place: string
  /** The place without its side. */
  readonly zone: string
  /** Where the person is among the materials there. */
  readonly beside: string
  /** The materials near somebody who has further positions. */
  readonly route: readonly Material[]
  readonly moves: boolean
}

/** People of one role who are described together in one sentence. */
export interface Formation {
  /** The two of a "pareja" stand mirrored, left and right of the centre; a "grupo" is out of line, but in one zone. */
  readonly shape: 'fila' | 'columna' | 'barrera' | 'triángulo' | 'grupo' | 'pareja'
  readonly members: readonly Starter[]
  /** Who stands between the two of a pair. */
  readonly between?: Starter | undefined
}

/** Metres that the members of a row or a column may be out of line. */
const RANK_WIDTH = 1.8

/** Metres before and behind a person within which `lineFrom` looks for the others of a column. */
const COLUMN_REACH = 8

/** Metres between neighbours who stand shoulder to shoulder. */
const WALL_GAP = 1.9

export function readLineup(board: Board, index: PeopleIndex): Lineup {
  const positions = index.personas.flatMap(person => positionsOn(person, board))
  const materials = board.materials.filter(({ kind }) => kind !== 'goal')
  const ownerOf = (material: Material) => index.de(nearest(positions, material, nearDistance))
  const starters = groupsOf(positions, token => index.de(token)).map(([token, next]): Starter => {
    const person = index.de(token)!
    const own = materials.filter(material => ownerOf(material) === person)
    const place = standWords(token, board)
    return {
      x: token.x,
      y: token.y,
      person,
      token,
      isInGoal: isKeeper(person) && goalBehind(token, board) !== undefined,
      place: place === CENTRE ? '' : place,
      zone: [LEFT, RIGHT, CENTRE].reduce(withoutSide, place),
      beside: next ? '' : materialsAround(token, own, board.view),
      route: next ? own : [],
      moves: next !== undefined,
    }
  })
  const loose = materials.filter(material => !ownerOf(material))
  return { starters, formations: findFormations(starters), loose }
}

function findFormations(starters: readonly Starter[]): Formation[] {
  // A goalkeeper in a goal gets a sentence of his own.
  const outside = starters.filter(({ isInGoal }) => !isInGoal)
  const formations = groupsOf(outside, ({ person }) => person.roleBase).flatMap(formationsOf)
  const free = new Set(starters)
  for (const member of formations.flatMap(({ members }) => members)) free.delete(member)

  return formations.map(formation => {
    const [left, right] = formation.members as [Starter, Starter]
    if (!isPair(formation)) return formation
    const between = [...free].find(starter => standsBetween(starter, left, right))
    if (between) free.delete(between)
    return { shape: 'pareja', members: [left, right], between }
  })
}

/** Divides people of one role into formations: takes out the longest, then the longest of the others, and so on. */
function formationsOf(alike: readonly Starter[]): Formation[] {
  const lines = alike.flatMap(first => [lineFrom(first, 'fila', alike), lineFrom(first, 'columna', alike)])
  const groups = groupsOf(alike, ({ zone, place }) => zone || place).map(
    (members): Formation => ({ shape: 'grupo', members }),
  )
  const formation = isTriangle(alike)
    ? { shape: 'triángulo' as const, members: alike }
    : (longestOf(lines, 3) ?? longestOf(groups, 3) ?? longestOf(lines, 2))
  if (!formation) return []
  return [formation, ...formationsOf(alike.filter(other => !formation.members.includes(other)))]
}

/** Whether three stand about as far from each other. */
function isTriangle([a, b, c, ...others]: readonly Starter[]): boolean {
  if (!a || !b || !c || others.length > 0) return false
  const sides = [distance(a, b), distance(b, c), distance(c, a)]
  return Math.max(...sides) < 1.7 * Math.min(...sides)
}

function longestOf(formations: readonly Formation[], least: number): Formation | undefined {
  const [longest] = formations.toSorted((a, b) => b.members.length - a.members.length)
  return longest && longest.members.length >= least ? longest : undefined
}

/** The people who are in line with `first`. */
function lineFrom(first: Starter, shape: 'fila' | 'columna', alike: readonly Starter[]): Formation {
  const [along, across] = shape === 'fila' ? (['x', 'y'] as const) : (['y', 'x'] as const)
  const members = alike
    .filter(other => other[across] >= first[across] && other[across] < first[across] + RANK_WIDTH)
    .filter(other => shape === 'fila' || Math.abs(other.y - first.y) <= COLUMN_REACH)
    .sort((a, b) => a[along] - b[along])
  const isClose = members.every((member, at) => at === 0 || member.x - members[at - 1]!.x < WALL_GAP)
  const isWall = shape === 'fila' && members.length > 2 && isClose && members.every(mayBlock)
  return { shape: isWall ? 'barrera' : shape, members }
}

/** Walls are made of players who have no ball. */
function mayBlock({ person, token }: Starter): boolean {
  return isPlayer(person) && !token.ball
}

/** Whether two stand mirrored, to the left and to the right of the field's centre, and not next to each other. */
function isPair({ shape, members: [left, right, third] }: Formation): boolean {
  if (shape !== 'fila' || !left || !right || third) return false
  return Math.abs(left.x + right.x) < 2.5 && right.x - left.x > 3 && left.zone === right.zone
}

/** Whether somebody stands between the two of a pair, in front of them or behind them. */
function standsBetween({ x, y, person }: Starter, left: Starter, right: Starter): boolean {
  // A goalkeeper is only mentioned together with other goalkeepers.
  if (person.roleBase === 'portero' && !left.person.roleBase.startsWith('portero')) return false
  const away = Math.abs(y - (left.y + right.y) / 2)
  return x > left.x + 1 && x < right.x - 1 && away >= RANK_WIDTH && away <= right.x - left.x
}
