import { badgeWords, movementWords } from './action-words.ts'
import type { Line, View } from './boards.ts'
import type { Deed, Words } from './deeds.ts'
import { distance, nearDistance, nearest } from './geometry.ts'
import { joinFilled } from './grammar.ts'
import type { BoardPerson } from './people.ts'
import { directionOf, placeWords, wayWords } from './places.ts'
import type { Play } from './play.ts'

/** Metres from whoever has the ball at which an opponent presses. */
const PRESSING_DISTANCE = 4.5

/** Metres from the goal line. */
const AREA_DEPTH = 16.5

/** Metres from a material to the end of a movement that leads to it. */
const AT_MATERIAL = 0.8

/** Metres from which a goalkeeper's way into the goal is worth telling. */
const RELIEF_DISTANCE = 5

const IN_GOAL = /^en .*la portería/

/** What an arrow of a movement tells. */
export function movementDeed(line: Line, play: Play): Deed {
  const { kind, fin } = line
  const subject = play.performer(line)
  const { verb, noun } = movementWords.get(kind)!
  const { person, token } = play.follow(line.a2)
  const goal = person === subject || kind === 'catch' ? undefined : person
  const words: Words = (subject && namedDeed(line, subject, play)) ?? [
    subject ? verb : noun,
    ...(goal ? ['hacia', goal] : wayOf(line, subject, play)),
  ]
  const shownByLine = kind === 'gk' ? movementWords.get(fin)?.verb : undefined
  const shownByToken = goal ? undefined : badgeWords.get(token?.act ?? '')?.verb
  const ending = subject ? [shownByLine, shownByToken].filter(verb => verb !== undefined) : []
  play.move(line, subject)
  return { tipo: 'mueve', kind, subject, object: undefined, words, ending }
}

/** What has a name of its own because of where everybody and the ball are by now. */
function namedDeed(line: Line, subject: BoardPerson, play: Play): Words | undefined {
  const { kind } = line
  const to = play.endOf(line, subject)
  const { holder } = play
  const toHolder = holder && holder !== subject ? distance(play.placeOf(holder), to) : Infinity
  if (kind === 'exit') {
    if (toHolder <= nearDistance && !play.isHigh) return ['sale', 'a los pies de', holder!]
    const isOut = play.board.view === 'goal' && to.y > AREA_DEPTH && play.placeOf(subject).y <= AREA_DEPTH
    const way = isOut ? ['del área'] : []
    if (play.isAtBall(to, nearDistance)) return ['sale', ...way, 'a por el balón']
    if (isOut) return ['sale', ...way]
    if (holder && isRival(holder) !== isRival(subject)) {
      const before = distance(play.placeOf(holder), play.placeOf(subject))
      if (toHolder < 0.8 * before) return ['sale', 'hacia', holder]
    }
  }
  if (kind === 'run') {
    if (play.isAtBall(to, nearDistance)) return ['va', 'a por el balón']
    if (toHolder <= PRESSING_DISTANCE && isRival(subject) !== isRival(holder!)) return ['presiona a', holder!]
  }
  const home = play.homeOf(subject)
  const isBack = distance(home, to) < 1 && distance(home, line.from) > 1.5
  return isBack && (kind === 'run' || kind === 'gk') ? ['vuelve', 'a su sitio'] : undefined
}

function isRival({ roleBase }: BoardPerson): boolean {
  return roleBase.endsWith('rival')
}

function wayOf(line: Line, subject: BoardPerson | undefined, play: Play): string[] {
  const { kind, from, to } = line
  const { view } = play.board
  const zone = ['gk', 'run', 'dribble'].includes(kind) && play.zoneAt(to)
  if (zone) return [`hasta la zona «${zone.name}»`]
  const material = play.follow(line.a2).material ?? nearest(play.board.materials, to, AT_MATERIAL)
  const landmark = material && !material.kind.startsWith('ball') && `hasta ${play.reach(material)}`
  if (kind === 'run' || kind === 'dribble') return [landmark || wayWords(from, to, view)]
  if (!subject || kind === 'catch') return []
  const relief = kind === 'gk' && !landmark && reliefOf(line, view)
  if (relief) return [relief]
  // An arrow's ends lie at the rims of what they are tied to.
  const start = play.follow(line.a1).token ?? play.follow(line.a1).material ?? from
  const end = play.endOf(line, subject)
  const { along, aside } = directionOf(play.tokenOf(subject), { x: end.x - start.x, y: end.y - start.y })
  const way = { dive: aside || along, exit: aside, punch: aside, deflect: aside || along }[kind]
  if (way !== undefined) return [way].filter(Boolean)
  const direction = joinFilled([along, aside], ' y ')
  return [joinFilled([direction, kind === 'gk' && landmark], ', ')].filter(Boolean)
}

/** Where goalkeepers go who take turns: into the goal, or behind it. */
function reliefOf({ from, to }: Line, view: View): string {
  if (distance(from, to) < RELIEF_DISTANCE) return ''
  const [before, after] = [from, to].map(spot => placeWords(spot, view)) as [string, string]
  if (after === 'detrás de la portería' && after !== before) return `hasta ${after}`
  return IN_GOAL.test(after) && !IN_GOAL.test(before) ? 'hasta la portería' : ''
}
