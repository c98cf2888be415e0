import { badgeNouns, ballWords, HIGH_BALLS } from './action-words.ts'
import type { BoardAction } from './board-action.ts'
import type { Line } from './boards.ts'
import { FIELD_GOAL, goalAt, goalBeside } from './goals.ts'
import { definiteNoun } from './grammar.ts'
import { isKeeper } from './people.ts'
import { placeWords, towardsPlace } from './places.ts'
import type { Play } from './play.ts'

/** The action that a ball's arrow shows. */
export function ballDeed(line: Line, play: Play): BoardAction {
  const { kind, to } = line
  const { board } = play
  const { verb, noun, unplayed = noun, isStruck } = ballWords.get(kind)!
  const subject = play.passer(line)
  const object = play.receiver(line, subject)
  const words: BoardAction['words'] = [subject ? verb : unplayed]
  if (object) words.push(isStruck ? 'hacia' : 'a', object)
  else words.push(...targetOf(line, play))
  const token = object && isKeeper(object) && play.tokenOf(object)
  const save = token && play.isAt(object, token) && badgeNouns.get(token.act)
  if (save) words.push(`, que hace ${save}`)
  play.playBall(line, subject, object)
  // A high ball from the wing that comes down in front of the goal.
  const isCross =
    HIGH_BALLS.includes(kind) &&
    board.view === 'goal' &&
    isFromWing(line) &&
    Math.abs(to.x) <= 11 &&
    to.y <= 12.5
  return { tipo: 'balon', kind, subject, object, words, isCross }
}

/** Says where a ball goes that nobody receives. */
function targetOf(line: Line, play: Play): BoardAction['words'] {
  const { kind, to, a2 } = line
  const { board } = play
  const { material } = play.follow(a2)
  const goal = goalBeside(to, board)
  if (goal && goal !== FIELD_GOAL) return [`${kind === 'shot' ? 'a' : 'hacia'} ${goal.name}`]
  // A shot that ends beside the post may be aimed at a mini goal or a cone there, and not at the goal.
  if (kind === 'shot' && goal && (!material || goalAt(to, board))) return ['a portería']
  if (material) return [`hacia ${definiteNoun(material.words.singular)}`]
  if (kind === 'shot' && placeWords(to, board.view).includes('portería')) return ['a portería']
  return [towardsPlace(line, board.view)]
}

function isFromWing({ from }: Line): boolean {
  return Math.abs(from.x) >= 11 && from.y <= 25
}
