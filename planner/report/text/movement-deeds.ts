import { badgeNouns, movementWords } from './action-words.ts'
import type { BoardAction } from './board-action.ts'
import type { Line } from './boards.ts'
import { distance } from './geometry.ts'
import { bareNoun } from './grammar.ts'
import type { BoardPerson } from './people.ts'
import { CENTRE, directionWords, placeWords, towardsPlace } from './places.ts'
import type { Play } from './play.ts'

/** A goalkeeper's walk of up to so many metres is described by its direction, and not by where it ends. */
const SHORT_WAY = 3.5

/** Puts the arrow of a movement into words. */
export function movementDeed(line: Line, play: Play): BoardAction {
  const { kind, fin, a2 } = line
  const subject = play.mover(line)
  const { verb, noun } = movementWords.get(kind)!
  const { person, token } = play.follow(a2)
  const words: BoardAction['words'] = [
    subject ? verb : verb.startsWith('se ') ? bareNoun(noun) : `se ${verb}`,
  ]
  // "Hacia P2" would be wrong if P2 is no longer there, or if the subject takes his place.
  const spot = token ?? line.to
  const isThere = person && play.isAt(person, spot) && !(subject && play.isRelieved(person, subject, spot))
  if (isThere && person !== subject && kind !== 'catch') words.push('hacia', person)
  else if (subject) words.push(wayOf(line, subject, play))
  const ending = kind === 'gk' ? movementWords.get(fin)?.noun : undefined
  const badge = badgeNouns.get(token?.act ?? '')
  play.move(line, subject)
  return { tipo: 'mueve', kind, subject, object: undefined, words, ending, badge }
}

/**
 * Says where a movement goes: for a goalkeeper in which direction, as he sees it ("a su derecha"). But on a field with
 * lines, a walk that is long or begins at a side is described by the place where it ends.
 */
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
  // A goalkeeper catches a ball "a su derecha", but not "hacia delante".
  return kind === 'catch' ? way.replace(/^hacia \S+(?: y )?/, '') : way
}
