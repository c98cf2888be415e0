import { badgeWords, ballWords, movementWords, walks } from './action-words.ts'
import type { Board, Line, Point } from './boards.ts'
import type { Deed, Words } from './deeds.ts'
import { distance, isAlong, nearDistance, samePlaceDistance } from './geometry.ts'
import { FIELD_GOAL, goalAt, IN_FIELD, isAtOtherGoal } from './goals.ts'
import { indefiniteNoun, joinFilled } from './grammar.ts'
import { type BoardPerson, isKeeper, isPlayer, isRival } from './people.ts'
import {
  BEHIND_GOAL,
  type Direction,
  directionOf,
  headingWords,
  isAside,
  isTowards,
  keeperWay,
  placeWords,
  SHORT_WAY,
  wayWords,
} from './places.ts'
import type { Play } from './play.ts'

/** Metres from whoever has the ball at which an opponent presses: twice as many for one who runs straight at him. */
const PRESSING_DISTANCE = 4.5

/** Metres from a way to what it leads over. */
const OVER = 0.8

/** Metres from the goal line. */
const AREA_DEPTH = 16.5

/** What an arrow of a movement tells. */
export function movementDeed(line: Line, play: Play): Deed {
  const { kind, fin } = line
  const subject = play.performer(line)
  const { verb, noun } = movementWords.get(kind)!
  const { person, token } = play.follow(line.a2)
  const isThere = person && person !== subject && token && play.isAt(person, token)
  const isPunched = kind === 'punch' || kind === 'deflect'
  const others = isPunched ? play.people.filter(other => other !== subject) : []
  const beside = play.nearestTo(line.to, others, samePlaceDistance)
  const target = isThere && kind !== 'catch' && kind !== 'dive' ? person : beside
  const words: Words = (subject && namedDeed(line, subject, play)) ?? [
    subject ? verb : noun,
    ...(target ? ['hacia', target] : [wayOf(line, subject, play)].filter(Boolean)),
  ]
  const rounded = walks.includes(kind) && play.roundedBy(line)
  if (rounded) {
    words.unshift('rodea', play.reach(rounded, line).noun, 'y')
  }
  const end = kind === 'gk' ? movementWords.get(fin) : undefined
  const shownByLine = end && `termina con ${indefiniteNoun(end.noun)}`
  const shownByToken = target ? undefined : badgeWords(token?.act)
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
    const isRace = isKeeper(holder) && play.wasForNobody(to)
    if (toHolder <= nearDistance && !play.isHigh && !isRace) return ['sale', 'a los pies de', holder!]
    const isOut = play.board.view === 'goal' && to.y > AREA_DEPTH && play.placeOf(subject).y <= AREA_DEPTH
    const way = isOut ? ['del área'] : []
    if (isRace || play.isAtBall(to, nearDistance)) return ['sale', ...way, 'a por el balón']
    if (isOut) return ['sale', ...way]
    if (holder && isRival(holder) !== isRival(subject)) {
      const before = distance(play.placeOf(holder), play.placeOf(subject))
      if (toHolder < 0.8 * before) return ['sale', 'hacia', holder]
    }
  }
  if (kind === 'run') {
    if (!isKeeper(subject) && play.isAtBall(to, nearDistance)) return ['va', 'a por el balón']
    // He feints, and leaves the ball for another.
    const { material: ball } = play.follow(play.ballAfter(line)?.a1)
    const isBetween = ball && [line.from, to].every(end => distance(end, ball) > samePlaceDistance)
    if (ball?.kind === 'ball' && isBetween && isAlong(ball, line.from, to, 0, OVER))
      return ['pasa por encima del balón']
    const isStraight = holder && isTowards(line.from, to, play.placeOf(holder))
    const reach = isStraight ? 2 * PRESSING_DISTANCE : PRESSING_DISTANCE
    if (toHolder <= reach && isPlayer(subject) && isRival(subject) !== isRival(holder!))
      return ['presiona a', holder!]
  }
  if (kind !== 'run' && kind !== 'gk') return undefined
  if (toHolder <= PRESSING_DISTANCE && isPressing(line, subject, play)) return ['presiona a', holder!]
  const home = play.homeOf(subject)
  if (distance(home, to) < 1 && distance(home, line.from) > 1.5) return ['vuelve', 'a su sitio']
  return isKeeper(subject) ? reliefOf(line, subject, play) : undefined
}

/**
 * Whether a goalkeeper runs at another who has got the ball from a third and plays it on with his feet: whoever follows
 * his own pass only takes a place.
 */
function isPressing(line: Line, subject: BoardPerson, play: Play): boolean {
  const { holder, lastPasser } = play
  const next = play.ballAfter(line)
  if (!isKeeper(subject) || !isKeeper(holder) || !next || !lastPasser || lastPasser === subject) return false
  const place = play.placeOf(holder!)
  const playsOn = distance(next.from, place) <= samePlaceDistance && !ballWords.get(next.kind)!.byHand
  return playsOn && isTowards(line.from, line.to, place) && play.follow(next.a2).person !== subject
}

/** Where goalkeepers go who take turns: into the goal, behind it, or to where another was. */
function reliefOf(line: Line, subject: BoardPerson, play: Play): Words | undefined {
  const { board } = play
  const to = play.endOf(line, subject)
  const from = play.placeOf(subject)
  const [home, goal] = [from, to].map(spot => goalAt(spot, board))
  const relieved = play.relievedBy(line, subject)
  // Those who keep a goal each change places, and who has had no ball yet only waits there.
  if (relieved && !home && play.hasPlayed(relieved)) return ['releva a', relieved]
  const { person, token } = play.follow(line.a2)
  const left = token && person !== subject && isKeeper(person) && !play.isAt(person!, to) && person
  const isShort = !left && distance(line.from, to) < (goal ? samePlaceDistance : SHORT_WAY)
  if (isShort || play.landmarkOf(line)) return undefined
  const post = /palo .*/.exec(goal === FIELD_GOAL ? placeWords(to, board.view) : '')?.[0]
  if (goal) return goal === home ? undefined : ['se desplaza', `hasta ${post ? `el ${post}` : goal.name}`]
  const [before, after] = [from, to].map(spot => placeWords(spot, board.view))
  if (after === BEHIND_GOAL && after !== before) return ['se desplaza', `hasta ${after}`]
  if (left) return ['ocupa el sitio de', left]
  const last = play.waitingAt(to, subject)
  if (!last) return undefined
  const { x, y } = play.placeOf(last)
  const next = play.waitingAt({ x, y }, subject, last)
  // Whoever comes from a queue himself may go to another.
  if (!next || play.waitingAt(from, subject)) return ['se desplaza', 'hacia', last]
  const isColumn = Math.abs(play.placeOf(next).y - y) > Math.abs(play.placeOf(next).x - x)
  return ['se desplaza', `hasta el final de la ${isColumn ? 'columna' : 'fila'}`]
}

/** Where a movement leads; empty where that says nothing. */
function wayOf(line: Line, subject: BoardPerson | undefined, play: Play): string {
  const { kind, from, to } = line
  const zone = walks.includes(kind) && play.zoneAt(to)
  if (zone) return `hasta la zona «${zone.name}»`
  const material = play.landmarkOf(line)
  const isLandmark = material && walks.includes(kind) && (kind === 'run' || !material.kind.startsWith('ball'))
  const landmark = isLandmark && play.reach(material, line)
  if (landmark && (kind !== 'gk' || landmark.isKnown)) return `hasta ${landmark.noun}`
  if (kind === 'run' || kind === 'dribble') return wayWords(from, to, play.board.view)
  if (!subject || kind === 'catch') return ''
  // An arrow's ends lie at the rims of what they are tied to.
  const place = play.placeOf(subject)
  const start = kind === 'dive' || distance(place, from) <= samePlaceDistance ? place : from
  const end = play.endOf(line, subject)
  const own = directionOf(play.lookOf(subject), { x: end.x - start.x, y: end.y - start.y })
  const way = {
    dive: diveWords(own, play.board, place, end),
    exit: own.aside,
    punch: own.aside,
    deflect: own.aside || own.along,
  }[kind]
  const heading = way ?? headingOf(start, end, own, play.board, !landmark)
  return joinFilled([heading, landmark && `hasta ${landmark.noun}`], ', ')
}

/** Nobody dives backwards: the arrow only leads to the ball. */
function diveWords({ along, aside }: Direction, { materials }: Board, from: Point, to: Point): string {
  const isOver = materials.some(
    material => material.kind === 'hurdle' && isAlong(material, from, to, 0.1, OVER),
  )
  const side = aside || (along === 'hacia atrás' ? '' : along)
  return joinFilled([side, isOver && 'por encima de la valla'], ', ')
}

/** Which way a goalkeeper walks: to a place, unless something else tells where to, or as he sees it. */
function headingOf(
  from: Point,
  to: Point,
  { along, aside }: Direction,
  board: Board,
  mayNamePlace: boolean,
): string {
  // On a free field nobody knows which way he looks who keeps no goal.
  if (board.view === 'libre' && !goalAt(from, board)) return headingWords(from, to)
  const isAtField = board.view === 'goal' && !isAtOtherGoal(from, board)
  // For whoever leaves the middle, but stays before the goal, "hacia delante" says enough.
  const isAway = aside || (isAside(from) && isAside(to))
  const place = isAtField && isAway ? keeperWay(from, to) : ''
  if (place && (mayNamePlace || place.startsWith('hacia'))) return place
  // Only who is near the goal drops back: others run there.
  const isBack = isAtField && from.y > IN_FIELD && isTowards(from, to)
  return isBack ? 'hacia la portería' : joinFilled([along, aside], ' y ')
}
