import { ballWords } from './action-words.ts'
import { ballDeed } from './ball-deeds.ts'
import type { BoardAction } from './board-action.ts'
import type { Board } from './boards.ts'
import { joinFilled } from './grammar.ts'
import { movementDeed } from './movement-deeds.ts'
import type { PeopleIndex } from './people.ts'
import { Play } from './play.ts'
import { type ActionRepeat, findRepetition } from './repetition.ts'

/** A board and what happens on it. */
export interface Scene {
  readonly board: Board
  /** What the arrows show, one by one. */
  readonly deeds: readonly BoardAction[]
  /** The deeds as the text tells them: a pass and its return are one. */
  readonly actions: readonly BoardAction[]
  readonly repeat: ActionRepeat | undefined
}

export function readScene(board: Board, index: PeopleIndex): Scene {
  const play = new Play(board, index)
  const deeds = board.lines.map(line => (ballWords.has(line.kind) ? ballDeed : movementDeed)(line, play))
  addSaves(deeds)
  dropContradictingSides(deeds)
  const actions: BoardAction[] = []
  for (const action of deeds) {
    const last = actions.at(-1)
    if (last && returnsBall(last, action)) {
      const manner = action.kind === last.kind ? [] : [ballWords.get(action.kind)!.returned]
      last.words.push(', que se la devuelve', ...manner)
      last.vuelta = true
    } else actions.push(action)
  }
  return { board, deeds, actions, repeat: findRepetition(actions) }
}

/** Puts the save that ends a goalkeeper's movement into the sentence of the next ball he gets, or else of the movement. */
function addSaves(deeds: readonly BoardAction[]): void {
  for (const [at, { ending, badge, subject, words }] of deeds.entries()) {
    if (!subject || !(ending || badge)) continue
    const next = deeds.slice(at + 1).find(deed => deed.object === subject || deed.subject === subject)
    const isOfBall = next?.object === subject
    const end = ending && `${isOfBall ? 'hace' : 'termina con'} ${ending}`
    const saves = joinFilled([end, badge && `hace ${badge}`], ' y ')
    if (!isOfBall) words.push('y', saves)
    else if (next.words.at(-1) === subject) next.words.push(', que', saves)
  }
}

/**
 * Right on the board is the goalkeeper's left: "a la derecha" and "a su izquierda" would seem to contradict each other. So
 * a ball's place is told without its side if the movement that follows has one.
 */
function dropContradictingSides(deeds: readonly BoardAction[]): void {
  for (const [at, { tipo, words }] of deeds.entries()) {
    const place = words.at(-1)
    const answer = deeds[at + 1]?.words ?? []
    const isHis = answer.some(word => typeof word === 'string' && word.includes('a su '))
    if (tipo === 'balon' && typeof place === 'string' && isHis)
      words.splice(-1, 1, place.replace(/, (?:a la|junto al palo) .*/, ''))
  }
}

function returnsBall(last: BoardAction, { subject, object, words }: BoardAction): boolean {
  // "Se la devuelve" doesn't fit after "golpea el balón", which would need "se lo devuelve".
  if (object === undefined || last.vuelta || last.kind === 'strike') return false
  const isBack = object === last.subject && subject === last.object
  return isBack && last.words.at(-1) === subject && words.at(-1) === object
}
