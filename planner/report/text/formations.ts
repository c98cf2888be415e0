import type { Board, Material, Point, Token } from './boards.ts'
import { nearDistance, nearest } from './geometry.ts'
import { groupBy } from './group-by.ts'
import { type BoardPerson, type PeopleIndex, positionsOn } from './people.ts'
import { CENTRE, LEFT, materialsAround, placeWords, RIGHT, withoutSide } from './places.ts'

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
  /** Whether further positions follow. */
  readonly moves: boolean
  /** Empty in the middle of a field without lines, which says nothing. */
  readonly place: string
  /** The materials next to a person who stays, in words. */
  readonly beside: string
  /** The materials along the way of a person who moves. */
  readonly route: readonly Material[]
}

/** People of one role who are lined up. */
type Formation = Rank | PairAcross

export interface Rank {
  readonly shape: 'fila' | 'columna'
  readonly members: readonly Starter[]
}

/** Two who mirror each other, perhaps with a third between them. */
export interface PairAcross {
  readonly shape: 'pair'
  readonly members: readonly [left: Starter, right: Starter]
  readonly between: Starter | undefined
}

/** Metres that the members of a row or a column may be out of line. */
const RANK_WIDTH = 1.8

export function readLineup(board: Board, index: PeopleIndex): Lineup {
  const positions = index.personas.flatMap(person => positionsOn(person, board))
  const materials = board.materials.filter(material => material.kind !== 'goal')
  const owners = new Map(materials.map(item => [item, index.de(nearest(positions, item, nearDistance))]))
  const ownedBy = (person?: BoardPerson) => materials.filter(material => owners.get(material) === person)

  const starters = groupBy(positions, token => index.de(token)).map(([token, next]): Starter => {
    const person = index.de(token)!
    const place = placeWords(token, board.view)
    return {
      x: token.x,
      y: token.y,
      person,
      token,
      moves: next !== undefined,
      place: place === CENTRE ? '' : place,
      beside: next ? '' : materialsAround(token, ownedBy(person), board.view),
      route: next ? ownedBy(person) : [],
    }
  })
  return { starters, formations: findFormations(starters), loose: ownedBy(undefined) }
}

function findFormations(starters: readonly Starter[]): Formation[] {
  const ranks = groupBy(starters, starter => starter.person.roleBase).flatMap(ranksOf)
  const free = new Set(starters)
  for (const member of ranks.flatMap(rank => rank.members)) free.delete(member)

  return ranks.map(rank => {
    if (!isPairAcross(rank)) return rank
    const [left, right] = rank.members
    const between = [...free].find(starter => standsBetween(starter, left, right))
    if (between) free.delete(between)
    return { shape: 'pair', members: [left, right], between }
  })
}

/** Takes the longest row or column out of the candidates, again and again. */
function ranksOf(candidates: readonly Starter[]): Rank[] {
  const longest = candidates
    .flatMap(first => [rankFrom(first, 'fila', candidates), rankFrom(first, 'columna', candidates)])
    .reduce<Rank | undefined>(
      (best, rank) => (rank.members.length > (best?.members.length ?? 1) ? rank : best),
      undefined,
    )
  if (!longest) return []
  const along = longest.shape === 'fila' ? 'x' : 'y'
  const members = longest.members.toSorted((a, b) => a[along] - b[along])
  return [{ ...longest, members }, ...ranksOf(candidates.filter(other => !members.includes(other)))]
}

function rankFrom(first: Starter, shape: Rank['shape'], candidates: readonly Starter[]): Rank {
  const members = candidates.filter(other => {
    const offset = shape === 'fila' ? other.y - first.y : other.x - first.x
    return offset >= 0 && offset < RANK_WIDTH
  })
  return { shape, members }
}

function isPairAcross(rank: Rank): rank is Rank & Pick<PairAcross, 'members'> {
  const [left, right, third] = rank.members
  if (rank.shape !== 'fila' || !left || !right || third) return false
  return Math.abs(left.x + right.x) < 2.5 && right.x - left.x > 3 && zoneOf(left) === zoneOf(right)
}

/** The goalkeeper opens the text on his own, unless the two around him are goalkeepers too. */
function standsBetween({ x, y, person }: Starter, left: Starter, right: Starter): boolean {
  if (person.roleBase === 'portero' && !left.person.roleBase.startsWith('portero')) return false
  return x > left.x + 1 && x < right.x - 1 && Math.abs(y - (left.y + right.y) / 2) >= RANK_WIDTH
}

export function zoneOf({ place }: Starter): string {
  return [LEFT, RIGHT, CENTRE].reduce(withoutSide, place)
}
