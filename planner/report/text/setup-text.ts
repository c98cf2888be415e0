import { groupsOf } from '../../core/base/group-by.ts'
import { capitalize } from '../../core/time/dates.ts'
import type { Anchor, Board, Line, Material, View } from './boards.ts'
import { readLineup, type Starter } from './formations.ts'
import { distance, middleOf, nearest } from './geometry.ts'
import { FIELD_GOAL, type Goal } from './goals.ts'
import { contractArticles, countedNoun, definiteNoun, joinFilled, joinList, metresText } from './grammar.ts'
import { isKeeper, type PeopleIndex, plainMention } from './people.ts'
import { placeWords } from './places.ts'
import { peopleSentences } from './setup-people.ts'

/** A goal has its keeper if a goalkeeper stands within this many metres of it. */
const KEPT_WITHIN = 7

/** Writes the "Disposición inicial" of a board, and marks everybody on it as introduced in `index`. */
export function setupText(board: Board, index: PeopleIndex): string {
  const lineup = readLineup(board, index)
  const { sentences, landmark } = peopleSentences(board, lineup, index)
  const loose = lineup.loose.filter(material => material !== landmark)
  const text = joinFilled([
    ...sentences,
    ...routeSentences(lineup.starters),
    ...looseSentences(loose, board.view),
    ...emptyGoals(board, lineup.starters).map(({ name }) => `${capitalize(name)}, sin portero.`),
    ...board.measures.map(line => measureSentence(line, board, index)),
    ...board.zones.map(zone => zone.name && `Zona «${zone.name}» ${placeWords(zone, board.view)}.`),
  ])
  return contractArticles(text)
}

/** Goals that the coach put up and near which no goalkeeper stands. */
function emptyGoals({ goals }: Board, starters: readonly Starter[]): Goal[] {
  const keepers = starters.filter(({ person }) => isKeeper(person))
  return goals.filter(goal => goal !== FIELD_GOAL && !nearest(keepers, goal, KEPT_WITHIN))
}

function routeSentences(starters: readonly Starter[]): string[] {
  return starters
    .filter(({ route }) => route.length > 0)
    .sort((a, b) => a.route[0]!.position - b.route[0]!.position)
    .map(({ person, route }) => {
      const counts = groupsOf(route, ({ kind }) => kind).map(alike =>
        countedNoun(alike.length, alike[0].words),
      )
      return `En el recorrido de ${plainMention(person)} hay ${joinList(counts)}.`
    })
}

/** One sentence for each kind of material in each zone, with all the sides on which it lies. */
function looseSentences(loose: readonly Material[], view: View): string[] {
  const placed = loose.map(({ kind, words, ...spot }) => {
    const [zone = '', side] = placeWords(spot, view).split(', ')
    return { kind, words, zone, side }
  })
  return groupsOf(placed, ({ kind, zone }) => `${kind} ${zone}`).map(alike => {
    const [{ words, zone }] = alike
    const sides = joinList([...new Set(alike.flatMap(({ side }) => side ?? []))])
    return `${capitalize(countedNoun(alike.length, words))} ${joinFilled([zone, sides], ', ')}.`
  })
}

function measureSentence(line: Line, board: Board, index: PeopleIndex): string {
  const endOf = (anchor: Anchor | undefined) => {
    const item = anchor && board.byId.get(anchor.id)
    if (item?.t === 'tok') return { name: plainMention(index.de(item)!) }
    if (item?.t !== 'mat' || item.kind === 'goal') return undefined
    return { name: definiteNoun(item.words.singular), plural: item.words.plural }
  }
  const first = endOf(line.a1)
  const second = endOf(line.a2)
  const length = metresText(distance(line.from, line.to))
  if (first && second && first.name !== second.name)
    return `Entre ${first.name} y ${second.name} hay ${length}.`
  if (first?.plural && second?.plural) return `Separación entre ${first.plural}: ${length}.`
  return `Medida de ${length} ${placeWords(middleOf([line.from, line.to]), board.view)}.`
}
