import { groupsOf } from '../../core/base/group-by.ts'
import { actionSentences } from './action-sentences.ts'
import type { Scene } from './actions.ts'
import { type BoardRelation, endSpots } from './board-relation.ts'
import type { Board, Material, Token } from './boards.ts'
import { distance, nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { standWords } from './goals.ts'
import { contractArticles, countedNoun, joinFilled, joinList } from './grammar.ts'
import { type BoardPerson, type PeopleIndex, plainMention, positionsOn } from './people.ts'
import { combinePlaces, placeWords } from './places.ts'
import { materialsAround, relativeWords } from './surroundings.ts'

/** A material that has shifted by up to so many metres counts as unmoved. */
const UNMOVED_DISTANCE = 1.5

/** Two boards side by side. */
interface Comparison {
  readonly before: Board
  readonly after: Board
  readonly index: PeopleIndex
  /** Where everybody begins on the later board. */
  readonly starts: readonly Token[]
}

/** The text for a second board that is a variant of the first: what has changed, then what happens. */
export function variantText(first: Scene, second: Scene, index: PeopleIndex): string {
  const changes = boardChangesText(first.board, second.board, index, 'v')
  const actions = actionSentences([second], index, 'text').join(' ')
  const text = changes ? joinFilled([`${changes}.`, actions]) : index.asClause(actions)
  return text && `Variante: ${text}`
}

/** What changes from one board to the next, as a clause without capital or full stop. */
export function boardChangesText(
  before: Board,
  after: Board,
  index: PeopleIndex,
  relation: BoardRelation,
): string {
  const boards = { before, after, index, starts: index.startsOn(after) }
  const changes = [
    ...index.personas.map(person => personChange(person, relation, boards)),
    ...materialChanges(boards),
  ].filter(Boolean)
  const hasCommas = changes.some(change => change.includes(','))
  return contractArticles(hasCommas ? changes.join('; ') : joinList(changes))
}

function personChange(person: BoardPerson, relation: BoardRelation, boards: Comparison): string {
  const { before, after, index } = boards
  const [was] = positionsOn(person, before)
  const [now] = positionsOn(person, after)
  if (!now) return was && relation === 'v' ? `${index.men(person)} no participa` : ''
  if (!was) {
    const newcomer = joinFilled([`un ${person.roleBase}`, person.sigla && `(${person.sigla})`])
    const name = index.isIntroduced(person) ? plainMention(person) : newcomer
    index.presentar(person)
    return `se añade ${name} ${newPlace(now, was, boards)}`
  }
  const spots = relation === 'v' ? [was] : endSpots(person, before)
  return nearest(spots, now, samePlaceDistance)
    ? ''
    : `${index.men(person)} se coloca ${newPlace(now, was, boards)}`
}

/** Words for somebody's new place: the zone, if it has changed, and materials nearby, or else the nearest person. */
function newPlace(now: Token, was: Token | undefined, { after, index, starts }: Comparison): string {
  const near = changeable(after).filter(material => distance(material, now) <= nearDistance)
  const place = standWords(now, after)
  const hasChanged = !was || standWords(was, after) !== place
  const words = combinePlaces(hasChanged ? place : '', materialsAround(now, near, after.view))
  const neighbour = nearest(
    starts.filter(start => start !== now),
    now,
  )
  if (words || !neighbour) return words || place
  const isNear = distance(neighbour, now) <= nearDistance
  return `${isNear ? 'junto a' : relativeWords(now, neighbour, after.view)} ${plainMention(index.de(neighbour)!)}`
}

function materialChanges(boards: Comparison): string[] {
  const gone = changeable(boards.before)
  const fresh: Material[] = []
  for (const material of changeable(boards.after)) {
    const oldIndex = gone.findIndex(
      old => old.kind === material.kind && distance(old, material) <= UNMOVED_DISTANCE,
    )
    if (oldIndex < 0) fresh.push(material)
    else gone.splice(oldIndex, 1)
  }
  return groupsOf([...fresh, ...gone], material => material.kind).flatMap(alike => {
    const counted = (count: number) => countedNoun(count, alike[0].words)
    const arrived = alike.filter(material => fresh.includes(material))
    const goneCount = alike.length - arrived.length
    // One that is gone and one that is new count as one that was moved.
    const moved = Math.min(arrived.length, goneCount)
    const removed = goneCount - moved
    const movedTo = sharedPlace(arrived.slice(0, moved), boards)
    const news = arrived.slice(moved)
    return [
      clause(
        moved,
        counted(moved),
        agree('cambia', moved),
        'de sitio',
        movedTo && `y ${agree('queda', moved)} ${movedTo}`,
      ),
      clause(news.length, agree('se añade', news.length), counted(news.length), sharedPlace(news, boards)),
      clause(removed, agree('se quita', removed), counted(removed)),
    ]
  })
}

/** Empty for a count of zero. */
function clause(count: number, ...words: string[]): string {
  return count > 0 ? joinFilled(words) : ''
}

function agree(verb: string, count: number): string {
  return count === 1 ? verb : `${verb}n`
}

/** Where the materials lie, if the same words serve for all of them. */
function sharedPlace(materials: readonly Material[], { after, index, starts }: Comparison): string {
  const [place = '', ...others] = materials.map(material => {
    const person = index.de(nearest(starts, material, nearDistance))
    return person ? `junto a ${plainMention(person)}` : placeWords(material, after.view)
  })
  return others.every(other => other === place) ? place : ''
}

/** All materials but balls, which roll about anyway, and goals, which stay. */
function changeable({ materials }: Board): Material[] {
  return materials.filter(({ kind }) => kind !== 'goal' && kind !== 'ball')
}
