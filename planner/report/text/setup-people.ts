import { capitalize } from '../../core/time/dates.ts'
import type { Board, Material } from './boards.ts'
import type { Formation, Lineup, Starter } from './formations.ts'
import { distance, facesPoint, middleOf, nearDistance, nearest } from './geometry.ts'
import { countedNoun, joinFilled, joinList, numberWord } from './grammar.ts'
import { isKeeper, type PeopleIndex, plainMention, rolePlurals } from './people.ts'
import { CENTRE, combinePlaces, LEFT, RIGHT, withoutSide } from './places.ts'
import { relativeWords } from './surroundings.ts'

interface PeopleSentences {
  readonly sentences: readonly string[]
  /** The material by which somebody was placed, which needs no sentence of its own. */
  readonly landmark: Material | undefined
}

/** Says where everybody starts: the goalkeepers, then those who are lined up, then the rest. */
export function peopleSentences(board: Board, lineup: Lineup, index: PeopleIndex): PeopleSentences {
  const { starters, formations } = lineup
  const grouped = new Set(formations.flatMap(formation => formation.members))
  const between = new Set(formations.map(formation => formation.between))
  const single = starters.filter(starter => !grouped.has(starter) && !between.has(starter))
  const keepers = single.filter(starter => isKeeper(starter.person))

  const mentioned = new Set<Starter>()
  let landmark: Material | undefined
  /** The phrase that placed the last person in relation to somebody else; empty if that person had a place of their own. */
  let lastPhrase = ''

  function singleSentence(starter: Starter): string {
    if (mentioned.has(starter)) return ''
    mentioned.add(starter)
    const { place, beside, moves } = starter
    lastPhrase = place || beside ? '' : referencePhrase(starter)
    const where = combinePlaces(place || lastPhrase, beside)
    return `${joinFilled([capitalize(index.men(starter.person)), moves && 'empieza', where])}.`
  }

  function referencePhrase(starter: Starter): string {
    const others = starters.filter(other => other !== starter)
    const faced = nearest(
      others.filter(other => facesPoint(starter.token, other)),
      starter,
    )
    const reference = faced ?? nearest(others, starter)
    if (!reference) {
      landmark = nearest(board.materials, starter)
      if (!landmark) return 'en el centro del campo'
      return `${relativeWords(starter, landmark, board.view)} ${countedNoun(1, landmark.words)}`
    }
    const isNear = distance(starter, reference) <= nearDistance
    const relation = faced
      ? 'frente a'
      : isNear
        ? 'junto a'
        : relativeWords(starter, reference.token, board.view)
    if (grouped.has(reference) || reference.place || reference.beside)
      return `${relation} ${plainMention(reference.person)}`
    // There is nothing else to say of the other, so this sentence serves for both.
    mentioned.add(reference)
    return `${relation} ${index.men(reference.person)}`
  }

  function formationSentence(formation: Formation): string {
    const { shape, members } = formation
    for (const { person } of members) index.presentar(person)
    if (shape === 'pareja') return joinFilled([pairSentence(members), betweenSentence(formation, index)])

    const keeper = keepers.find(({ token }) => facesPoint(token, middleOf(members)))
    const justNamed =
      keepers.length === 1 && members.some(({ person }) => lastPhrase.endsWith(` ${person.sigla}`))
    return rankSentence(formation, keeper && `frente a ${justNamed ? 'él' : plainMention(keeper.person)}`)
  }

  const sentences = [
    ...keepers.map(singleSentence),
    ...formations.map(formationSentence),
    ...single.map(singleSentence),
  ]
  return { sentences, landmark }
}

/** "Dos lanzadores". */
function headOf(members: readonly Starter[]): string {
  return capitalize(`${numberWord(members.length)} ${rolePlurals[members[0]!.person.roleBase]}`)
}

function pairSentence(members: readonly Starter[]): string {
  const [left, right] = members as [Starter, Starter]
  const [one, other] = [left.person.sigla, right.person.sigla]
  const labels = one && other ? ` (${one} ${LEFT} y ${other} ${RIGHT})` : ''
  return `${joinFilled([headOf(members), left.zone])}, uno a cada lado${labels}${pairMaterials(left, right)}`
}

function pairMaterials({ beside: left, person }: Starter, { beside: right, person: other }: Starter): string {
  const mirrored = (side: string, opposite: string) =>
    left.startsWith(`${side} de `) && right === opposite + left.slice(side.length)
  if (mirrored(LEFT, RIGHT)) return `, cada uno por fuera${left.slice(LEFT.length)}.`
  if (mirrored(RIGHT, LEFT)) return `, cada uno por dentro${left.slice(RIGHT.length)}.`
  if (left === right) return left ? `, cada uno ${left}.` : '.'
  const each = [left && `${plainMention(person)}, ${left}`, right && `${plainMention(other)}, ${right}`]
  return `. ${capitalize(joinFilled(each, '; '))}.`
}

function betweenSentence({ members, between }: Formation, index: PeopleIndex): string {
  if (!between) return ''
  const opening = facesPoint(between.token, middleOf(members)) ? 'Frente a ellos' : 'Entre los dos'
  const who = `${opening} ${between.moves ? 'empieza' : 'está'} ${index.men(between.person)}`
  return `${joinFilled([who, combinePlaces(withoutSide(between.place, CENTRE), between.beside)], ', ')}.`
}

function rankSentence({ shape, members }: Formation, relation: string | undefined): string {
  const labels = members.map(({ person }) => person.sigla)
  const order = shape === 'fila' || shape === 'barrera' ? ', de izquierda a derecha' : ''
  const [{ place, zone }] = members as [Starter]
  const [one, other] = [place, members.at(-1)!.place].toSorted() as [string, string]
  // In a row behind the goal, those far to the side have the place "en la línea de fondo": the whole row still counts as
  // behind the goal.
  const isShared = one === other || (one === 'detrás de la portería' && other.startsWith('en la línea'))
  const where =
    shape === 'grupo'
      ? zone || place || CENTRE
      : joinFilled([`colocados en ${shape}`, relation ?? (isShared && one)], ', ')
  const lined = joinFilled([headOf(members), labels.every(Boolean) && `(${joinList(labels)}${order})`, where])
  const [shared, ...others] = new Set(members.map(({ beside }) => beside))
  if (others.length === 0) return `${lined}${shared && `, cada uno ${shared}`}.`
  const each = members.map(
    ({ person, beside }) => `${plainMention(person)}, ${beside || 'sin material al lado'}`,
  )
  return `${lined}: ${each.join('; ')}.`
}
