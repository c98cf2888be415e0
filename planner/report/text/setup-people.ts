import { groupsOf } from '../../core/base/group-by.ts'
import { capitalize } from '../../core/time/dates.ts'
import type { Board, Material } from './boards.ts'
import { type Lineup, type PairAcross, type Rank, type Starter, surround, WITH_BALL } from './formations.ts'
import { distance, facesPoint, hasBackTo, middleOf, nearest } from './geometry.ts'
import { countedNoun, joinFilled, joinList, numberWord } from './grammar.ts'
import { isKeeper, listPeople, type PeopleIndex, plainMention, rolePlurals } from './people.ts'
import { CENTRE, combinePlaces, LEFT, RIGHT, withoutSide } from './places.ts'
import { isHeld, neighbourWords } from './surroundings.ts'

interface PeopleSentences {
  readonly sentences: readonly string[]
  /** The material by which somebody was placed, which needs no sentence of its own. */
  readonly landmark: Material | undefined
}

/** Says where everybody starts: the goalkeepers, then those who are lined up, then the rest. */
export function peopleSentences(board: Board, lineup: Lineup, index: PeopleIndex): PeopleSentences {
  const { starters, formations } = lineup
  const grouped = new Set(formations.flatMap(formation => formation.members))
  const between = new Set(formations.map(formation => formation.shape === 'pair' && formation.between))
  const single = starters.filter(starter => !grouped.has(starter) && !between.has(starter))
  const keepers = single.filter(starter => isKeeper(starter.person))

  const told = new Set<Starter>()
  let landmark: Material | undefined
  /** How the last of them was placed by somebody else. */
  let lastPhrase = ''

  function singleSentence(starter: Starter): string {
    if (told.has(starter)) return ''
    told.add(starter)
    const place = placeOf(starter)
    // What lies around him places the first one only: the next may have the same.
    const isPlaced = place || (starter.isBeside && told.size === 1)
    lastPhrase = isPlaced ? '' : referencePhrase(starter)
    const where = joinFilled([combinePlaces(place || lastPhrase, starter.beside), beforeTwin(starter)], ', ')
    return `${capitalize(index.men(starter.person))}${starter.moves ? ' empieza' : ''} ${where}.`
  }

  /** Tells a goalkeeper from one who has the same place, but stands behind him. */
  function beforeTwin({ person, place, x, y }: Starter): string {
    const twin = [...told].find(
      other =>
        isKeeper(other.person) && other.place === place && y - other.y > Math.max(1.5, Math.abs(x - other.x)),
    )
    return isKeeper(person) && place && twin ? `delante de ${plainMention(twin.person)}` : ''
  }

  function referencePhrase(starter: Starter): string {
    if (formations.some(({ members }) => surround(members, starter))) return CENTRE
    const others = starters.filter(other => other !== starter)
    // How players look isn't known, so two of them are never opposite each other.
    const faced = others.filter(
      other =>
        [starter, other].some(({ person }) => isKeeper(person)) &&
        facesPoint(starter.token, other) &&
        !(isKeeper(other.person) && hasBackTo(other.token, starter)),
    )
    const placed = others.filter(other => told.has(other) || !isUnplaced(other))
    const reference = nearest(faced, starter) ?? nearest(placed, starter) ?? nearest(others, starter)
    if (!reference) {
      const materials = board.materials.filter(
        material => material.kind !== 'goal' && !isHeld(starter.token, material, board.view),
      )
      const material = nearest(materials, starter)
      const relation = material && neighbourWords(starter, material, board.view)
      if (!relation) return 'en el centro del campo'
      landmark = material
      return `${relation} ${countedNoun(1, material.words)}`
    }
    const relation = faced.length > 0 ? 'frente a' : neighbourWords(starter, reference, board.view)
    if (!relation) return CENTRE
    if (grouped.has(reference) || !isUnplaced(reference))
      return `${relation} ${plainMention(reference.person)}`
    // There is nothing else to say of the other, so this sentence serves for both.
    told.add(reference)
    return `${relation} ${index.men(reference.person)}`
  }

  function formationSentence(formation: Rank | PairAcross): string {
    const { members } = formation
    // Among people without a mark, a label alone doesn't tell who it stands for.
    if (members.every(({ person }) => person.marca)) for (const { person } of members) index.presentar(person)
    if (formation.shape === 'pair')
      return joinFilled([pairSentence(formation), betweenSentence(formation, index)])

    const inside = keepers.find(keeper => surround(members, keeper))
    if (inside) return rankSentence(formation, `alrededor de ${plainMention(inside.person)}`)
    const keeper = keepers.find(({ token }) => facesPoint(token, middleOf(members)))
    const justNamed =
      keepers.length === 1 && members.some(({ person }) => lastPhrase.endsWith(` ${person.sigla}`))
    // How goalkeepers on a free field stand to each other, only their arrows tell.
    const isKnown = board.view === 'goal' || !isKeeper(members[0].person)
    const isInShape = keeper && isKnown && formation.shape !== 'grupo'
    // Of a column, whoever is next comes first.
    const inOrder =
      keeper && formation.shape === 'columna'
        ? members.toSorted((a, b) => distance(a, keeper) - distance(b, keeper))
        : members
    return rankSentence(
      { ...formation, members: inOrder },
      isInShape && `frente a ${justNamed ? 'él' : plainMention(keeper.person)}`,
    )
  }

  const sentences = [
    ...keepers.map(singleSentence),
    ...formations.map(formationSentence),
    ...single.map(singleSentence),
  ]
  return { sentences, landmark }
}

/** A ball that somebody has tells no place. */
function isUnplaced({ place, isBeside }: Starter): boolean {
  return !place && !isBeside
}

/** A side that is in the name already isn't told twice. */
function placeOf({ person, place }: Starter): string {
  return [LEFT, RIGHT].find(side => person.nombre.endsWith(side.slice(1)))
    ? [LEFT, RIGHT].reduce(withoutSide, place)
    : place
}

/** "Dos lanzadores". */
function headOf(members: readonly Starter[]): string {
  return capitalize(`${numberWord(members.length)} ${rolePlurals[members[0]!.person.roleBase]}`)
}

function pairSentence({ members }: PairAcross): string {
  const [left, right] = members.map(member => member.person.marca)
  const labels = left && right ? ` (${left} ${LEFT} y ${right} ${RIGHT})` : ''
  return `${joinFilled([headOf(members), members[0].zone])}, uno a cada lado${labels}${pairMaterials(members)}.`
}

function pairMaterials(members: PairAcross['members']): string {
  const [{ beside: left }, { beside: right }] = members
  const mirrored = (side: string, opposite: string) =>
    left.startsWith(`${side} de `) && right === opposite + left.slice(side.length)
  if (mirrored(LEFT, RIGHT)) return `, cada uno por fuera${left.slice(LEFT.length)}`
  if (mirrored(RIGHT, LEFT)) return `, cada uno por dentro${left.slice(RIGHT.length)}`
  return materialsOf(members)
}

function betweenSentence({ members, between }: PairAcross, index: PeopleIndex): string {
  if (!between) return ''
  const opening = facesPoint(between.token, middleOf(members)) ? 'Frente a ellos' : 'Entre los dos'
  const who = `${opening} ${between.moves ? 'empieza' : 'está'} ${index.men(between.person)}`
  return `${joinFilled([who, combinePlaces(withoutSide(between.place, CENTRE), between.beside)], ', ')}.`
}

function rankSentence({ shape, members }: Rank, relation: string | false | undefined): string {
  const marks = members.map(member => member.person.marca)
  const isAcross = shape !== 'columna' && members.every(({ x }, at) => at === 0 || x - members[at - 1]!.x > 1)
  const order = isAcross ? ', de izquierda a derecha' : ''
  if (!isAcross && (shape !== 'columna' || !relation))
    marks.sort((a, b) => a.localeCompare(b, 'es', { numeric: true }))
  const labels = marks.every(Boolean) && `(${joinList(marks)}${order})`
  const inShape = shape !== 'grupo' && `colocados en ${shape}`
  const [shared, other] = new Set(members.map(member => member.place))
  const [{ zone }] = members as [Starter]
  const place = other === undefined ? shared || (!inShape && CENTRE) : !inShape && zone
  const lined = joinFilled([headOf(members), labels, joinFilled([inShape, relation || place], ', ')])
  return `${lined}${materialsOf(members)}.`
}

/** What the members of a formation have beside them: all the same, or some of them something. */
function materialsOf(members: readonly Starter[]): string {
  const [shared, ...others] = new Set(members.map(member => member.beside))
  if (others.length === 0) return shared ? `, cada uno ${shared}` : ''
  const some = members.filter(member => member.beside)
  const each = groupsOf(some, member => member.beside).map(alike => {
    const [{ beside }, second] = alike
    const who = listPeople(alike.map(({ person }) => person))
    if (second) return `${who}, cada uno ${beside}`
    return who + (beside === WITH_BALL ? ' tiene el balón' : `, ${beside}`)
  })
  return `. ${capitalize(each.join('; '))}`
}
