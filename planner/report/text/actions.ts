import { ballWords, touches } from './action-words.ts'
import { ballDeed } from './ball-deeds.ts'
import type { Board } from './boards.ts'
import { addDeed, type BoardAction, type Deed, type Words } from './deeds.ts'
import { movementDeed } from './movement-deeds.ts'
import type { BoardPerson, PeopleIndex } from './people.ts'
import { Play } from './play.ts'
import { type ActionRepeat, findRepetition } from './repetition.ts'
import { tellSaves } from './saves.ts'

/** A board and what happens on it. */
export interface Scene {
  readonly board: Board
  /** What the arrows show, one by one. */
  readonly deeds: readonly Deed[]
  /** The same as it is told. */
  readonly actions: readonly BoardAction[]
  readonly repeat: ActionRepeat | undefined
}

export function readScene(board: Board, index: PeopleIndex): Scene {
  const play = new Play(board, index)
  const deeds = board.lines.map(line => (ballWords.has(line.kind) ? ballDeed : movementDeed)(line, play))
  tellSaves(deeds)
  const actions: BoardAction[] = []
  for (const action of deeds) {
    const last = actions.at(-1)
    if (!last || !goesOn(last, action)) actions.push(action)
  }
  return { board, deeds, actions, repeat: findRepetition(actions) }
}

/** Adds an action to the last one where both are one deed: a ball that comes back, a keeper who comes out and catches. */
function goesOn(last: BoardAction, action: BoardAction): boolean {
  const { kind, subject, words } = action
  if (last.words.at(-1) === `hacia ${words[0]}` && !words.includes(', que')) {
    last.words.push(', que', ...words.slice(1))
    return true
  }
  if (!subject) return false
  if (returnsBall(last, action)) {
    const manner = kind === last.kind ? [] : [mannerOfReturn(last, action)]
    last.words.push(endsWith(last, subject) ? ', que se la devuelve' : 'y se la devuelve', ...manner)
    last.vuelta = true
    return true
  }
  const isRun = kind === 'run' || kind === 'exit'
  if (isRun && last.kind === kind && last.subject !== subject && isSameWay(last.words, words)) {
    last.words.push(', y', subject, 'también')
    return true
  }
  const isTouch = touches.includes(kind)
  const isBesideHim = last.tipo === 'balon' && endsWith(last, subject) && !last.words.includes(', que')
  const isForHim = last.object === subject || isBesideHim
  if (isTouch && isForHim && !last.vuelta) {
    if (endsWith(last, subject)) last.words.push(', que', ...words)
    else addDeed(last.words, ...words)
    return true
  }
  if (last.subject !== subject || last.tipo !== 'mueve') return false
  const isPartOfExit = last.kind === 'exit' && (kind === 'dive' || (kind === 'strike' && !action.object))
  if (!isTouch && !isPartOfExit) return false
  if (!last.words.includes(words[0]!))
    addDeed(last.words, ...words.filter(word => !last.words.includes(word)))
  return true
}

function returnsBall(last: BoardAction, action: BoardAction): boolean {
  const { kind, subject, object } = action
  const arePasses = [last.kind, kind].every(pass => ballWords.get(pass)?.returned)
  const isBack = subject === last.object && object !== undefined && object === last.subject
  return arePasses && isBack && !last.vuelta && endsWith(action, object)
}

/** "rodada con la mano", or "rodada" where the ball came by hand too. */
function mannerOfReturn(last: BoardAction, { kind }: BoardAction): string {
  const { returned = '', byHand } = ballWords.get(kind)!
  return byHand && ballWords.get(last.kind)!.byHand ? returned.replace(' con la mano', '') : returned
}

/** Whether nothing is told after the person, such as a save. */
function endsWith({ words }: BoardAction, person: BoardPerson): boolean {
  return words.at(-1) === person
}

/** Whether the new words are how the last sentence began. */
function isSameWay(told: Words, words: Words): boolean {
  return words.every((word, at) => word === told[at])
}
