import { groupsOf } from '../../core/base/group-by.ts'
import { capitalize } from '../../core/time/dates.ts'
import type { Anchor, Board, Line, Material, View } from './boards.ts'
import { readLineup, type Starter } from './formations.ts'
import { direction, distance, middleOf, nearDistance, nearest } from './geometry.ts'
import type { Goal } from './goals.ts'
import {
  contractArticles,
  countedNoun,
  definiteNoun,
  indefiniteNoun,
  joinFilled,
  joinList,
  metresText,
  numberWord,
} from './grammar.ts'
import { rowsOf } from './material-owners.ts'
import { isKeeper, listPeople, type PeopleIndex, plainMention } from './people.ts'
import { CENTRE, placeWords, withoutSide } from './places.ts'
import { peopleSentences } from './setup-people.ts'
import { isSurrounded } from './surroundings.ts'

/** Metres. */
const KEPT_WITHIN = 7

/** The "Disposición inicial" of a board. Everybody on it is introduced in `index` afterwards. */
export function setupText(board: Board, index: PeopleIndex): string {
  const lineup = readLineup(board, index)
  const { sentences, landmark } = peopleSentences(board, lineup, index)
  const loose = lineup.loose.filter(material => material !== landmark)
  const text = joinFilled([
    ...sentences,
    ...routeSentences(lineup.starters),
    ...groupsOf(loose, ({ kind }) => kind).flatMap(
      alike => aroundSentence(alike, lineup.starters, board.view) || looseSentences(alike, board.view),
    ),
    ...emptyGoals(board, lineup.starters).map(({ name }) => `${capitalize(name)}, sin portero.`),
    ...board.measures.map(line => measureSentence(line, board, index)),
    ...board.zones.map(zone => zone.name && `Zona «${zone.name}» ${placeWords(zone, board.view)}.`),
  ])
  return contractArticles(text)
}

/** Goals that the coach put up and near which no goalkeeper stands. */
function emptyGoals({ goals }: Board, starters: readonly Starter[]): Goal[] {
  const keepers = starters.filter(({ person }) => isKeeper(person))
  return goals.filter(goal => goal.isPlace && !nearest(keepers, goal, KEPT_WITHIN))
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

/** A square on a free field in which people play; empty for any other materials of a kind. */
function aroundSentence(
  alike: readonly [Material, ...Material[]],
  starters: readonly Starter[],
  view: View,
): string {
  const inside = starters.filter(starter => isSurrounded(alike.map(mark => direction(starter, mark))))
  const [first, second] = inside
  // One alone may just stand somewhere in it.
  const isAround = second ?? (first && distance(first, middleOf(alike)) <= nearDistance)
  if (view !== 'libre' || !isAround) return ''
  const who = listPeople(inside.map(({ person }) => person))
  return `${capitalize(countedNoun(alike.length, alike[0].words))} alrededor de ${who}.`
}

/** One sentence for the materials of a kind in a zone, with all the sides that they lie on. */
function looseSentences(alike: readonly Material[], view: View): string[] {
  const rows = rowsOf(alike)
  const inOrder = alike.toSorted((a, b) => a.x - b.x)
  const [left, right, third] = inOrder
  // On a free field they may lie on either side of its middle, and in it.
  if (view === 'libre' && left && right && !third && right.x - left.x > 8) {
    const place = withoutSide(placeWords(middleOf(alike), view), CENTRE)
    return [`${joinFilled([capitalize(countedNoun(2, left.words)), place])}, ${oneEach(left)} a cada lado.`]
  }
  const placed = inOrder.map(material => {
    const row = rows.find(row => row.includes(material))!
    const [zone, side] = placeWords(row.length === 2 ? middleOf(row) : material, view).split(', ')
    return { material, row, zone, side }
  })
  return groupsOf(placed, ({ zone }) => zone).map(alike => {
    const [{ material, zone }] = alike
    return `${capitalize(countedNoun(alike.length, material.words))} ${joinFilled([zone, sidesOf(alike)], ', ')}.`
  })
}

/** "a la derecha", "una a cada lado", "uno en cada palo", "dos a cada lado", "en fila". */
function sidesOf(
  alike: readonly { material: Material; row: Material[]; side: string | undefined }[],
): string {
  const sides = [...new Set(alike.flatMap(({ side }) => side ?? []))]
  const [left, right, third] = alike.map(({ material }) => material)
  if (third) {
    const [one, other, more] = new Set(alike.map(({ row }) => row))
    const areMirrored = one && other && !more && one.length === other.length
    if (areMirrored && sides.length === 2 && !sides.includes(CENTRE))
      return `${numberWord(one.length)} a cada lado`
    const depths = alike.map(({ material }) => material.y)
    const isRow = sides.length > 1 && Math.max(...depths) - Math.min(...depths) < 1
    return isRow ? 'en fila' : joinList(sides)
  }
  if (!left || !right || sides.length < 2) return joinList(sides)
  // One of the two that lie about as far from the middle may just count as in it.
  if (sides.includes(CENTRE) && Math.abs(left.x + right.x) > 2) return joinList(sides)
  return `${oneEach(left)} ${sides[0]?.includes('palo') ? 'en cada palo' : 'a cada lado'}`
}

function oneEach({ words }: Material): string {
  return indefiniteNoun(words.singular).startsWith('una') ? 'una' : 'uno'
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
