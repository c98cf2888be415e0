import { type BallWords, badgeWords, ballWords, CROSSED } from './action-words.ts'
import type { Board, Line, Material } from './boards.ts'
import type { Deed, Words } from './deeds.ts'
import { distance, nearest, samePlaceDistance } from './geometry.ts'
import { FIELD_GOAL, type Goal, goalAt, goalBehind, goalBeside, isAtOtherGoal } from './goals.ts'
import { definiteNoun, indefiniteNoun, joinFilled } from './grammar.ts'
import { type BoardPerson, isKeeper, isPlayer } from './people.ts'
import { directionOf, isCorner, sideNames, spotWords, wayWords } from './places.ts'
import type { Play } from './play.ts'

/** A ball that ends on one of these is not meant for whoever stands beside it. */
const BALL_TARGETS = ['goal', 'minigoal', 'rebounder', 'pared']

/** Balls that are played at the goal. */
const STRIKES = ['shot', 'strike', 'volley']

/** Metres from a goalkeeper to a ball that he is there to save: one beside him, or one at his goal. */
const BESIDE_KEEPER = 4.5
const IN_HIS_GOAL = 9

/** Metres that a ball may miss somebody by who dives for it, and still have been played at him. */
const AT_HIM = 0.7

/** Metres from which a goalkeeper's throw brings the ball into play, and isn't for a partner close by. */
const THROW_OUT = 12

/** What an arrow of a ball tells. */
export function ballDeed(drawn: Line, play: Play): Deed {
  const target = targetOf(drawn, play)
  const line = drawn.kind === 'shot' && !target ? shotOf(drawn, play) : drawn
  const { kind, to } = line
  const device = play.device(line)
  const subject = device ? undefined : play.performer(line)
  const { material } = play.follow(line.a2)
  const cross = crossOf(line, subject, play)
  const isCaught = !STRIKES.includes(kind) && play.isCaught(line, subject)
  const object = isCaught ? undefined : receiverOf(line, subject, play, cross, target)
  const goal = object ? undefined : goalOf(line, subject, play)
  const isAtGoal = goal !== undefined
  const taker = play.takerOf(line)
  const others = (taker ? [taker] : play.keepersAt(to)).filter(keeper => keeper !== subject)
  const keeper = object
    ? [object].find(isKeeper)
    : play.nearestTo(to, others, isAtGoal || cross || isCaught ? IN_HIS_GOAL : BESIDE_KEEPER)

  const { verb, noun, isStruck } = cross ?? ballNames(line, subject, object, isAtGoal, play.board)
  const words: Words = device ? [nameOf(device, play), deviceVerb(device, kind)] : [subject ? verb : noun]
  if (cross?.side) words.push(cross.side)
  if (object) words.push(isStruck ? 'hacia' : 'a', object)
  else if (isAtGoal)
    words.push(goal === FIELD_GOAL || play.board.goals.length === 1 ? 'a portería' : `a ${goal.name}`)
  else if (target) words.push(`hacia ${nameOf(target, play)}`)
  else if (cross) words.push(cross.target)
  else if (material && material.kind !== 'ball' && !keeper && !isCaught)
    words.push(`hacia ${nameOf(material, play)}`)
  else words.push(...spotOf(line, isCaught ? undefined : keeper, play))

  const badge = keeper && badgeOf(keeper, play)
  play.playBall(line, subject, object)
  return { tipo: 'balon', kind, subject, object, words, keeper, badge, noun }
}

/** What a ball is aimed at that is for nobody. */
function targetOf({ a2, to }: Line, play: Play): Material | undefined {
  const { person, material } = play.follow(a2)
  const targets = play.board.materials.filter(({ kind }) => BALL_TARGETS.includes(kind))
  return person ? undefined : nearest(targets, material ?? to, samePlaceDistance)
}

/** Whoever gets the ball: who it is tied to, or who stands where it comes down. */
function receiverOf(
  line: Line,
  subject: BoardPerson | undefined,
  play: Play,
  cross: Cross | undefined,
  target: Material | undefined,
): BoardPerson | undefined {
  const { kind, a2, to } = line
  const isStrike = STRIKES.includes(kind)
  const isDivedFor = play.after(line)[0]?.kind === 'dive'
  const isPlayedOn = !isStrike && play.ballAfter(line)?.a1?.id === line.id
  const reach = isDivedFor ? AT_HIM : isPlayedOn ? samePlaceDistance : undefined
  const spots = target || cross ? [] : [to, play.follow(a2).material ?? to]
  const receiver =
    tiedReceiver(line, subject, play, cross) ??
    spots.map(spot => play.receiverAt(spot, subject, reach)).find(Boolean)
  if (!receiver || receiver === subject) return undefined
  // Nobody shoots at a goalkeeper who waits beside the goal or has left it, nor at a player who covers a post.
  const isThere = distance(play.placeOf(receiver), to) <= (isDivedFor ? samePlaceDistance : BESIDE_KEEPER)
  const isKept = isThere && play.keepersAt(to).includes(receiver)
  const isInTheWay = isPlayer(receiver) || (isKeeper(receiver) && !isKept)
  return isStrike && isInTheWay && goalBeside(to, play.board) ? undefined : receiver
}

/** Who a ball is tied to, unless it only ends beside him. */
function tiedReceiver(
  line: Line,
  subject: BoardPerson | undefined,
  play: Play,
  cross: Cross | undefined,
): BoardPerson | undefined {
  const { kind, a2, to } = line
  const { person } = play.follow(a2)
  if (!person) return undefined
  // Of two who stand close together, it is for the one who takes it.
  const taker = play.takerOf(line)
  if (taker && distance(play.placeOf(taker), to) <= samePlaceDistance) return taker
  // Whoever throws a cross serves it to the one beside whom it ends.
  const isOpponent = play.isOpponent(person, subject, kind === 'lob' && cross !== undefined)
  return isOpponent && (cross || play.isAwaited(to)) ? undefined : person
}

/** Goalkeepers bring balls into play and clear them, where others pass and strike. */
function ballNames(
  line: Line,
  subject: BoardPerson | undefined,
  object: BoardPerson | undefined,
  isAtGoal: boolean,
  board: Board,
): BallWords {
  const { kind, from, to } = line
  const words = ballWords.get(kind)!
  if (isKeeper(subject)) {
    if (kind === 'volley' && distance(from, to) < THROW_OUT) return words
    if (kind === 'volley') return { verb: 'saca de volea', noun: 'saque de volea', isStruck: true }
    if (kind === 'strike' && !object && !isAtGoal) return { verb: 'despeja', noun: 'despeje' }
    if (words.byHand && isAtGoal) return { verb: 'lanza con la mano', noun: 'lanzamiento con la mano' }
    const isPartner = isKeeper(object) && !goalAt(to, board)
    if (words.byHand && distance(from, to) > (isPartner ? 2 : 1) * THROW_OUT && !isServer(object)) {
      const verb = kind === 'hthrow' ? 'saca con la mano' : words.verb.replace('pasa', 'saca')
      return { verb, noun: 'saque con la mano', isStruck: true }
    }
  }
  if (isThrowIn(line, subject)) return { verb: 'saca de banda', noun: 'saque de banda', isStruck: true }
  if (kind === 'volley' && (isAtGoal || isKeeper(object))) return { ...words, verb: 'remata de volea' }
  return words
}

/** Players throw the ball only from the touchline, 30 m and more from the middle. */
function isThrowIn({ kind, from }: Line, subject: BoardPerson | undefined): boolean {
  return ballWords.get(kind)!.byHand === true && isPlayer(subject) && Math.abs(from.x) > 30
}

/** Somebody who serves balls gets them back, and starts no play. */
function isServer(person: BoardPerson | undefined): boolean {
  return person !== undefined && !isKeeper(person) && !isPlayer(person)
}

function deviceVerb({ kind }: Material, ball: string): string {
  const manner = /^pasa (.*?)(?: con la mano)?$/.exec(ballWords.get(ball)!.verb)?.[1]
  const deed = kind === 'cannon' ? 'lanza un balón' : 'devuelve el balón'
  return joinFilled([deed, manner])
}

interface Cross extends BallWords {
  readonly side: string
  readonly target: string
}

/** A high ball from the wing into the box; none for any other ball. */
function crossOf(line: Line, subject: BoardPerson | undefined, play: Play): Cross | undefined {
  const { kind, from, to, a2 } = line
  const { board } = play
  const isIntoBox = Math.abs(to.x) <= 11 && to.y >= -0.4 && to.y <= 12.5
  if (!CROSSED.includes(kind) || board.view !== 'goal' || Math.abs(from.x) < 11 || from.y > 25 || !isIntoBox)
    return undefined
  const byHand = ballWords.get(kind)!.byHand
  if (isThrowIn(line, subject) || (byHand && isKeeper(play.follow(a2).person))) return undefined
  const isAtPost = to.y <= 6 && Math.abs(to.x) >= 2.5
  const side = `la ${from.x < 0 ? 'izquierda' : 'derecha'}`
  const post = from.x * to.x > 0 ? 'al primer palo' : 'al segundo palo'
  const { verb, noun } = isCorner(from)
    ? { verb: 'saca el córner', noun: 'córner' }
    : { verb: 'centra', noun: 'centro' }
  return {
    verb: verb + (byHand ? ' con la mano' : ''),
    noun,
    side: subject?.nombre.endsWith(side) ? '' : `desde ${side}`,
    target: isAtPost ? post : `a ${spotWords(to, board.view).replace('el centro de ', '')}`,
  }
}

/** A shot goes on to the goal, even where its arrow only shows the way. */
function shotOf(line: Line, play: Play): Line {
  const { from, to, a2 } = line
  const isShort = play.board.view === 'goal' && !a2 && to.y > 1.4 && to.y < from.y
  if (!isShort || isAtOtherGoal(to, play.board) || play.receiverAt(to, undefined)) return line
  const x = from.x + ((to.x - from.x) * from.y) / (from.y - to.y)
  return Math.abs(x) > 4.2 ? line : { ...line, to: { x, y: 0 } }
}

/** The goal at which a ball is shot, or thrown by the goalkeeper of another; none for any other ball. */
function goalOf({ kind, to }: Line, subject: BoardPerson | undefined, play: Play): Goal | undefined {
  const { board } = play
  const goal = goalBeside(to, board)
  if (STRIKES.includes(kind)) return goal
  const isThrown = isKeeper(subject) && ballWords.get(kind)?.byHand
  return isThrown && [to, play.placeOf(subject!)].some(spot => isAtOtherGoal(spot, board)) ? goal : undefined
}

/** Where a ball goes that is for nobody: as the goalkeeper beside it sees it, or as the board is seen. */
function spotOf(line: Line, keeper: BoardPerson | undefined, play: Play): Words {
  const { from, to: spot } = line
  const { view } = play.board
  const zone = play.zoneAt(spot)
  if (zone) return [`hacia la zona «${zone.name}»`]
  if (!keeper && view === 'libre') return [wayWords(from, spot, view).replace('hasta', 'hacia')]
  if (!keeper) return [`hacia ${spotWords(spot, view)}`]
  const { x, y } = play.placeOf(keeper)
  const { aside, along } = directionOf(play.lookOf(keeper, from), { x: spot.x - x, y: spot.y - y })
  if (aside) return [`al lado ${aside === 'a su derecha' ? 'derecho' : 'izquierdo'} de`, keeper]
  if (along !== 'hacia atrás') return ['hacia', keeper]
  return goalBehind({ x, y }, play.board) ? ['hacia la portería'] : ['a la espalda de', keeper]
}

/** "la mini portería de la izquierda". */
function nameOf(material: Material, { board }: Play): string {
  const alike = board.materials.filter(({ kind }) => kind === material.kind)
  if (alike.length === 1) return definiteNoun(material.words.singular)
  const side = sideNames(alike)?.get(material)
  return side ? `${definiteNoun(material.words.singular)} ${side}` : indefiniteNoun(material.words.singular)
}

/** What a goalkeeper does at the token on which he stands. */
function badgeOf(keeper: BoardPerson, play: Play): string | undefined {
  const token = play.tokenOf(keeper)
  return play.isAt(keeper, token) ? badgeWords(token.act) : undefined
}
