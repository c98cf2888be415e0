import { capitalize } from '../../core/time/dates.ts'
import { walks } from './action-words.ts'
import type { Scene } from './actions.ts'
import type { BoardAction } from './board-action.ts'
import { contractArticles, joinList, numberWord } from './grammar.ts'
import { type BoardPerson, isKeeper, plainMention } from './people.ts'

/** The opening actions of a board, done again with others in the place of one person. */
export interface ActionRepeat {
  /** The number of actions in one cycle. */
  readonly period: number
  readonly varying: BoardPerson
  /** Who takes that person's place, cycle by cycle. */
  readonly con: readonly BoardPerson[]
  /** How many actions the cycles cover; the last cycle may be cut short. */
  readonly usados: number
}

export function findRepetition(actions: readonly BoardAction[]): ActionRepeat | undefined {
  for (let period = 1; 2 * period <= actions.length; period++) {
    const repeat = repetitionOf(actions, period)
    if (repeat) return repeat
  }
  return undefined
}

function repetitionOf(actions: readonly BoardAction[], period: number): ActionRepeat | undefined {
  if (!isSameDeed(actions[0]!, actions[period]!)) return undefined
  const cycleAt = (start: number) => actions.slice(start, start + period)
  // Players who run into their places, or at the same time, don't take turns.
  if (cycleAt(0).every(({ tipo, subject }) => tipo === 'mueve' && !isKeeper(subject))) return undefined
  const cast = castOf(cycleAt(0))
  // Everybody else keeps their part, so the first part that changes hands tells who varies.
  const part = castOf(cycleAt(period)).findIndex((person, at) => person !== cast[at])
  const varying = cast[part]
  if (!varying) return undefined

  const con: BoardPerson[] = []
  let usados = period
  while (usados < actions.length) {
    const cycle = cycleAt(usados)
    const people = castOf(cycle)
    const standIn = people[part]
    if (!standIn || cast.includes(standIn) || con.includes(standIn)) break
    if (people.some((person, at) => person !== (cast[at] === varying ? standIn : cast[at]))) break
    if (cycle.some((action, at) => !isSameDeed(action, actions[at]!))) break
    con.push(standIn)
    usados += cycle.length
  }
  return con.length > 0 ? { period, varying, con, usados } : undefined
}

/** Who has each part: everybody whom the sentences name, in their order. */
function castOf(actions: readonly BoardAction[]): (BoardPerson | undefined)[] {
  return actions.flatMap(({ subject, words }) => [subject, ...words.filter(word => typeof word !== 'string')])
}

function isSameDeed(a: BoardAction, b: BoardAction): boolean {
  const isSameWord = (word: BoardAction['words'][number], at: number) =>
    typeof word === 'string' ? word === b.words[at] : typeof b.words[at] === 'object'
  return a.kind === b.kind && a.words.length === b.words.length && a.words.every(isSameWord)
}

/** How the turns go, for "Repeticiones/Variantes"; empty where nothing is repeated. */
export function repetitionsText({ actions, repeat }: Scene): string {
  if (!repeat) return ''
  const { period, varying, con, usados } = repeat
  const cycle = actions.slice(0, period)
  // If more actions of these kinds follow the repetition, its number of turns would be wrong.
  if (actions.slice(usados).some(({ kind }) => cycle.some(action => action.kind === kind))) return ''
  const count = numberWord(con.length + 1)
  const first = plainMention(varying)
  const rest = joinList(con.map(plainMention))

  const constant = castOf(cycle).filter(person => person && person !== varying)
  const anchor = constant.find(isKeeper) ?? constant[0]
  if (!anchor) {
    return contractArticles(
      `${capitalize(count)} repeticiones en total, por turnos: primero ${first} y después ${rest}.`,
    )
  }
  const role = con.every(person => person.roleBase === varying.roleBase) ? varying.roleBase : 'compañero'
  // Only walks count: after a dive, or coming out for a ball, the goalkeeper goes back to where he was.
  const moves = cycle.some(({ kind, subject }) => walks.includes(kind) && subject === anchor)
  return contractArticles(
    `${capitalize(plainMention(anchor))} encadena ${count} repeticiones, una con cada ${role}` +
      `${moves ? ', desplazándose para pasar de uno a otro' : ''}. ` +
      `Empieza con ${first} y ${con.length > 1 ? 'continúa' : 'termina'} con ${rest}.`,
  )
}
