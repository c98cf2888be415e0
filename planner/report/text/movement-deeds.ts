import { badgeNouns, movementWords } from './action-words.ts'
import type { Line } from './boards.ts'
import type { BoardAction } from './deeds.ts'
import { distance } from './geometry.ts'
import { bareNoun } from './grammar.ts'
import type { BoardPerson } from './people.ts'
import { CENTRE, directionWords, placeWords, towardsPlace } from './places.ts'
import type { Play } from './play.ts'

/** Metres that a goalkeeper goes and is told which way, and not where to. */
const SHORT_WAY = 3.5

/** What an arrow of a movement tells. */
export function movementDeed(line: Line, play: Play): BoardAction {
  const { kind, fin, a2 } = line
  const subject = play.mover(line)
  const { verb, noun } = movementWords.get(kind)!
  const { person, token } = play.follow(a2)
  const words: BoardAction['words'] = [
    subject ? verb : verb.startsWith('se ') ? bareNoun(noun) : `se ${verb}`,
  ]
  // Nobody goes to somebody who has left, or whom he relieves.
  const spot = token ?? line.to
  const isThere = person && play.isAt(person, spot) && !(subject && play.isRelieved(person, subject, spot))
  if (isThere && person !== subject && kind !== 'catch') words.push('hacia', person)
  else if (subject) words.push(wayOf(line, subject, play))
  const ending = kind === 'gk' ? movementWords.get(fin)?.noun : undefined
  const badge = badgeNouns.get(token?.act ?? '')
  play.move(line, subject)
  return { tipo: 'mueve', kind, subject, object: undefined, words, ending, badge }
}

/** Which way a goalkeeper goes as he sees it, or on a field with lines, from a side and far away, where to. */
function wayOf(line: Line, subject: BoardPerson, play: Play): string {
  const { kind, from, to, a2 } = line
  const { view } = play.board
  if (play.tokenOf(subject).kind !== 'gk')
    return play.follow(a2).person === subject ? towardsPlace(line, view, 'hasta') : ''
  if (kind === 'gk' && view === 'goal') {
    const [start, end] = [from, to].map(spot => placeWords(spot, view)) as [string, string]
    const isAside = !start.includes(CENTRE)
    if (start !== end && (isAside || distance(from, to) > SHORT_WAY)) return towardsPlace(line, view, 'hasta')
    if (isAside) return ''
  }
  const start = kind === 'catch' ? play.catchStart(subject, line) : from
  const way = directionWords(play.lookOf(subject), { x: to.x - start.x, y: to.y - start.y })
  // He catches a ball at his side, but not "forwards".
  return kind === 'catch' ? way.replace(/^hacia \S+(?: y )?/, '') : way
}
