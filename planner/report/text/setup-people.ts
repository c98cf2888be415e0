import { capitalize } from '../../core/time/dates.ts'
import type { Board, Material } from './boards.ts'
import { type Lineup, type PairAcross, type Rank, type Starter, zoneOf } from './formations.ts'
import { facesPoint, middleOf, nearest } from './geometry.ts'
import { joinFilled, joinList, numberWord } from './grammar.ts'
import { isKeeper, type PeopleIndex, plainMention, rolePlurals } from './people.ts'
import { besideMaterial, CENTRE, combinePlaces, LEFT, neighbourWords, RIGHT, withoutSide } from './places.ts'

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
  /** How the sentence before placed its person, if it did so by somebody else. */
  let lastReference: { readonly starter: Starter; readonly phrase: string } | undefined

  function singleSentence(starter: Starter): string {
    if (told.has(starter)) return ''
    told.add(starter)
    const phrase = isUnplaced(starter) ? referencePhrase(starter) : ''
    lastReference = phrase ? { starter, phrase } : undefined
    const where = combinePlaces(starter.place || phrase, starter.beside)
    return `${capitalize(index.men(starter.person))}${starter.moves ? ' empieza' : ''} ${where}.`
  }

  function referencePhrase(starter: Starter): string {
    const others = starters.filter(other => other !== starter)
    const faced = others.filter(other => facesPoint(starter.token, other))
    const reference = nearest(faced, starter) ?? nearest(others, starter)
    if (!reference) {
      const materials = board.materials.filter(material => material.kind !== 'goal')
      landmark = nearest(materials, starter)
      return landmark ? besideMaterial(starter, landmark, board.view) : 'en el centro del campo'
    }
    const relation = faced.length > 0 ? 'frente a' : neighbourWords(starter, reference, board.view)
    if (grouped.has(reference) || !isUnplaced(reference))
      return `${relation} ${plainMention(reference.person)}`
    // There is nothing else to say of the other, so this sentence serves for both.
    told.add(reference)
    return `${relation} ${index.men(reference.person)}`
  }

  function formationSentence(formation: Rank | PairAcross): string {
    const { members } = formation
    const reference = lastReference
    lastReference = undefined
    for (const { person } of members) index.presentar(person)
    if (formation.shape === 'pair')
      return joinFilled([pairSentence(formation), betweenSentence(formation, index)])

    const keeper = keepers.find(({ token }) => facesPoint(token, middleOf(members)))
    const justNamed =
      keepers.length === 1 &&
      reference !== undefined &&
      reference.starter === keeper &&
      members.some(({ person }) => reference.phrase.endsWith(` ${person.sigla}`))
    return rankSentence(formation, justNamed ? 'él' : keeper && plainMention(keeper.person))
  }

  const sentences = [
    ...keepers.map(singleSentence),
    ...formations.map(formationSentence),
    ...single.map(singleSentence),
  ]
  return { sentences, landmark }
}

function isUnplaced({ place, beside }: Starter): boolean {
  return !place && !beside
}

/** "Dos lanzadores". */
function headOf(members: readonly Starter[]): string {
  return capitalize(`${numberWord(members.length)} ${rolePlurals[members[0]!.person.roleBase]}`)
}

function pairSentence({ members }: PairAcross): string {
  const [left, right] = members.map(member => member.person.sigla)
  const labels = left && right ? ` (${left} ${LEFT} y ${right} ${RIGHT})` : ''
  return `${joinFilled([headOf(members), zoneOf(members[0])])}, uno a cada lado${labels}${pairMaterials(members)}.`
}

function pairMaterials(members: PairAcross['members']): string {
  const [{ beside: left }, { beside: right }] = members
  const mirrored = (side: string, opposite: string) =>
    left.startsWith(`${side} de `) && right === opposite + left.slice(side.length)
  if (mirrored(LEFT, RIGHT)) return `, cada uno por fuera${left.slice(LEFT.length)}`
  if (mirrored(RIGHT, LEFT)) return `, cada uno por dentro${left.slice(RIGHT.length)}`
  if (left === right) return left && `, cada uno ${left}`
  return `. ${capitalize(eachWithMaterials(members.filter(member => member.beside)))}`
}

function betweenSentence({ members, between }: PairAcross, index: PeopleIndex): string {
  if (!between) return ''
  const opening = facesPoint(between.token, middleOf(members)) ? 'Frente a ellos' : 'Entre los dos'
  const who = `${opening} ${between.moves ? 'empieza' : 'está'} ${index.men(between.person)}`
  return `${joinFilled([who, combinePlaces(withoutSide(between.place, CENTRE), between.beside)], ', ')}.`
}

function rankSentence({ shape, members }: Rank, facingKeeper: string | undefined): string {
  const siglas = members.map(member => member.person.sigla)
  const labels =
    siglas.every(Boolean) && `(${joinList(siglas)}${shape === 'fila' ? ', de izquierda a derecha' : ''})`
  const { place } = members[0]!
  const where = facingKeeper ? `frente a ${facingKeeper}` : place === members.at(-1)?.place && place
  const lined = joinFilled([headOf(members), labels, `colocados en ${shape}`])
  return `${joinFilled([lined, where], ', ')}${rankMaterials(members)}.`
}

function rankMaterials(members: readonly Starter[]): string {
  const { beside } = members[0]!
  if (members.every(member => member.beside === beside)) return beside && `, cada uno ${beside}`
  return `: ${eachWithMaterials(members)}`
}

function eachWithMaterials(members: readonly Starter[]): string {
  return members
    .map(({ person, beside }) => plainMention(person) + (beside ? `, ${beside}` : ' sin material al lado'))
    .join('; ')
}
