import { ballWords, walks } from './action-words.ts'
import type { Anchor, Board, Line, Material, Point, Token } from './boards.ts'
import {
  atSpotDistance,
  direction,
  distance,
  dot,
  facing,
  isSamePlace,
  nearDistance,
  nearest,
  samePlaceDistance,
} from './geometry.ts'
import { FIELD_GOAL, type Goal, goalAt, goalBehind, goalBeside } from './goals.ts'
import { type BoardPerson, isKeeper, isPlayer, type PeopleIndex } from './people.ts'

/** How many tied lines are followed, one to the next: they may form a ring. */
const MAX_ANCHOR_STEPS = 12

/** A ball that ends on one of these is not meant for whoever stands beside it. */
const BALL_TARGETS = ['goal', 'minigoal', 'rebounder', 'pared']

/** The materials that send balls by themselves. */
const DEVICES = ['cannon', 'rebounder', 'pared']

/** Balls that are played at the goal. */
const STRIKES = ['shot', 'strike', 'volley']

/** A goalkeeper who begins up to this many metres in front of an empty goal guards it. */
const OUT_OF_GOAL = 11

/** How many metres from his place a goalkeeper can get a ball, if need be by diving. */
const REACH = 4

/** What only goalkeepers do. */
const KEEPER_LINES = ['gk', 'dive', 'exit', 'catch', 'punch', 'deflect']

/** What a line's end is tied to. */
interface Tied {
  /** Whoever stands at that place now, or stood there last. */
  readonly person?: BoardPerson | undefined
  readonly token?: Token
  readonly material?: Material
}

interface Stand extends Point {
  readonly person: BoardPerson
  readonly token: Token
}

/**
 * A board whose arrows are played one after the other. It knows where everybody is after the latest one. A walk gives
 * somebody a new place. Whoever goes for a ball keeps the old one, too: his next arrow may begin there or at the ball.
 */
export class Play {
  readonly board: Board
  readonly #index: PeopleIndex
  readonly #places = new Map<BoardPerson, Stand>()
  /** Where people may be now: at their places, and where they went for a ball. The latest to arrive is at the end. */
  #stands: readonly Stand[] = []
  /** By goal, the person who stood in it last, or began in front of it. */
  readonly #keepers = new Map<Goal, BoardPerson>()
  /** Everybody who has already played a ball. */
  readonly #played = new Set<BoardPerson | undefined>()
  /** Whoever has the ball now, or has gone for it. */
  #holder: BoardPerson | undefined
  /** Metres between the ball and the person who has gone for it. Somebody who comes nearer gets it instead. */
  #holderAway = 0
  /** The last ball that was played, and by whom. */
  #ball: { line: Line; passer: BoardPerson | undefined } | undefined

  constructor(board: Board, index: PeopleIndex) {
    this.board = board
    this.#index = index
    const starts = index.startsOn(board)
    for (const goal of board.goals) {
      const isInFront = (token: Token) => token.kind === 'gk' && dot(goal.out, direction(goal, token)) > 0.7
      const keeper = index.de(nearest(starts.filter(isInFront), goal, OUT_OF_GOAL))
      if (keeper) this.#keepers.set(goal, keeper)
    }
    for (const token of starts) this.#come(index.de(token)!, token, token)
  }

  #placeOf(person: BoardPerson): Stand {
    return this.#places.get(person)!
  }

  #lastOf(person: BoardPerson): Stand {
    return this.#stands.findLast(stand => stand.person === person)!
  }

  /** The token that shows the person where they stand, or stood last. */
  tokenOf(person: BoardPerson): Token {
    return this.#placeOf(person).token
  }

  /**
   * Which way somebody looks. Whoever stands in a goal that the coach put up looks out of it. On a field without lines, the
   * goal's keeper does so from elsewhere, too, and all others look at the ball. Otherwise people look as they are drawn.
   */
  lookOf(person: BoardPerson): Point {
    const stand = this.#placeOf(person)
    const isFree = this.board.view === 'libre'
    const kept = isFree ? [...this.#keepers].findLast(([, keeper]) => keeper === person)?.[0] : undefined
    const goal = goalAt(stand, this.board) ?? kept
    if (goal && goal !== FIELD_GOAL) return goal.out
    if (!isFree || !this.#ball) return facing(stand.token.rot)
    const { line, passer } = this.#ball
    const isForHim = passer !== person && distance(stand, line.to) < REACH
    return direction(stand, isForHim ? line.from : line.to)
  }

  isAt(person: BoardPerson, spot: Point): boolean {
    return distance(this.#placeOf(person), spot) <= atSpotDistance
  }

  /** Whether `person` has gone for a ball, farther than he dives, and so left `place` to `by`, who is of the same kind. */
  isRelieved(person: BoardPerson, by: BoardPerson, place: Point): boolean {
    const hasGone = distance(this.#lastOf(person), place) > REACH
    return hasGone && by.pos[0]!.kind === person.pos[0]!.kind
  }

  /** Where somebody starts for a ball: where the arrow begins or, if that is only an old spot of his, where he is now. */
  catchStart(person: BoardPerson, { from, to }: Line): Point {
    const place = this.#placeOf(person)
    const isBallHere = this.#ball && isSamePlace(this.#ball.line.to, place)
    return !isSamePlace(from, place) && (isBallHere || distance(from, to) > REACH) ? place : from
  }

  /** The person who plays a ball: the one it is tied to, who has it, or who is near. */
  passer({ kind, a1, from, to }: Line): BoardPerson | undefined {
    const { person, token, material } = this.follow(a1)
    if (material && DEVICES.includes(material.kind)) return undefined
    const goal = STRIKES.includes(kind) && goalBeside(to, this.board)
    // Nobody shoots at the goal that he keeps.
    const isFit = (other: BoardPerson) => !goal || this.#keepers.get(goal) !== other
    // A ball on the ground is played by a goalkeeper only if nobody else is near.
    const isServing = (other: BoardPerson) => isFit(other) && (material?.kind !== 'ball' || !isKeeper(other))
    const isHolder = (other: BoardPerson) => other === this.#holder && isFit(other)
    // The one who has the ball comes first, unless the line is tied to a figure beside him, who plays another ball.
    const passer =
      this.#nearestTo(token ?? from, token ? atSpotDistance : samePlaceDistance, isHolder) ??
      person ??
      this.#nearestTo(from, nearDistance, isServing) ??
      this.#nearestTo(from, nearDistance, isFit)
    // Players don't throw: if a goalkeeper is near, he has come for the ball and throws it.
    const isThrown = isPlayer(passer) && ballWords.get(kind)!.byHand
    return (isThrown && this.#nearestTo(from, nearDistance, isKeeper)) || passer
  }

  /** The person who gets a ball: the one it is tied to, or who stands where it ends. */
  receiver(line: Line, passer: BoardPerson | undefined): BoardPerson | undefined {
    const { kind, a2, to } = line
    const { person, material } = this.follow(a2)
    const goal = STRIKES.includes(kind) && goalBeside(to, this.board)
    const isMeant = (other: BoardPerson) => {
      const isOpponent = isPlayer(passer) && isPlayer(other) && other.pos[0]!.kind !== passer!.pos[0]!.kind
      // Nobody shoots at those who wait beside the goal.
      const isAside = goal && goalBehind(this.#placeOf(other), this.board) !== goal
      return other !== passer && !isOpponent && !isAside
    }
    if (person) return isMeant(person) ? person : undefined
    if (material && BALL_TARGETS.includes(material.kind)) return undefined
    // A person who went there for an earlier ball has left if somebody comes for this one, or if it is a shot at the goal.
    const { lines } = this.board
    const isHere = (spot: Point) => isSamePlace(spot, to)
    const next = lines.slice(lines.indexOf(line) + 1).find(({ from, to }) => isHere(from) || isHere(to))
    const isFetched = next && !ballWords.has(next.kind) && !isHere(next.from)
    // A player who gets his own pass back hasn't left the place from which he passed.
    const returned = passer && passer === this.#holder && isPlayer(this.#ball?.passer) && this.#ball?.passer
    const isThere = (other: BoardPerson) =>
      !(isFetched || goal) || other === returned || isHere(this.#placeOf(other))
    return this.#nearestTo(to, samePlaceDistance, other => isMeant(other) && isThere(other))
  }

  mover({ kind, a1, from }: Line): BoardPerson | undefined {
    const isLeaving = walks.includes(kind)
    const isFit = (person: BoardPerson) => !KEEPER_LINES.includes(kind) || this.tokenOf(person).kind === 'gk'
    const { person } = this.follow(a1, isLeaving)
    if (person && isFit(person)) return person
    // If nobody is there any more, the person who began there has come back.
    const back = this.#index.de(nearest(this.#index.startsOn(this.board), from, nearDistance))
    return this.#nearestTo(from, nearDistance, isFit, isLeaving) ?? person ?? back
  }

  /** The person nearest to a spot; of several at one place, the one who came last or, with `isLeaving`, who leaves first. */
  #nearestTo(spot: Point, radius: number, isMeant: (person: BoardPerson) => boolean, isLeaving = false) {
    const meant = this.#stands.filter(({ person }) => isMeant(person))
    const first = nearest(meant, spot, radius)
    const there = first ? meant.filter(stand => distance(stand, first) <= atSpotDistance) : []
    const [earliest, ...later] = there
    if (!earliest || !isLeaving) return there.at(-1)?.person
    // A player who has gone for a ball doesn't come back, so whoever took his place leaves now. A goalkeeper does come back:
    // he leaves first, and whoever came to his place stays.
    const isNext = ({ person }: Stand) =>
      isPlayer(person) && this.isRelieved(earliest.person, person, earliest)
    return (later.findLast(isNext) ?? earliest).person
  }

  /** What a line's end is tied to, also by way of other lines' ends. A figure stands for whoever is at its place now. */
  follow(anchor: Anchor | undefined, isLeaving = false, steps = 0): Tied {
    const item = anchor && steps < MAX_ANCHOR_STEPS ? this.board.byId.get(anchor.id) : undefined
    if (!item) return {}
    if (item.t === 'tok') {
      const drawn = this.#index.de(item)!
      // A player who hasn't played yet keeps his place: somebody who comes to him only joins him.
      const hasLeft = !this.isAt(drawn, item)
      const hasPlayed = isKeeper(drawn) || this.#played.has(drawn)
      const isNext = (other: BoardPerson) => hasLeft || (hasPlayed && other.pos[0]!.kind === item.kind)
      return { person: this.#nearestTo(item, atSpotDistance, isNext, isLeaving) ?? drawn, token: item }
    }
    if (item.t === 'mat') return { material: item }
    const { e } = anchor!
    return e === '1' || e === '2' ? this.follow(item[`a${e}`], isLeaving, steps + 1) : {}
  }

  playBall(line: Line, passer: BoardPerson | undefined, receiver: BoardPerson | undefined): void {
    this.#played.add(passer)
    this.#holder = receiver
    this.#holderAway = 0
    this.#ball = { line, passer }
    this.#return(passer, line.from)
    this.#return(receiver, line.to)
  }

  /** A person who plays or gets a ball at their own place is back there. */
  #return(person: BoardPerson | undefined, spot: Point): void {
    const place = person && this.#placeOf(person)
    if (place && place !== this.#lastOf(person) && isSamePlace(place, spot))
      this.#stands = [...this.#stands, place]
  }

  /** A walk leads to where the line ends; a punch or a deflection only sends the ball there. */
  move(line: Line, person: BoardPerson | undefined): void {
    const { kind, a2, from, to } = line
    const sendsBall = kind === 'punch' || kind === 'deflect'
    const away = this.#ball ? distance(this.#ball.line.to, to) : Infinity
    const isFetching = away <= samePlaceDistance && (!this.#holder || away < this.#holderAway)
    const isForBall = isFetching || kind === 'dive' || kind === 'catch'
    if (sendsBall || kind === 'exit') this.#holder = undefined
    if (!person || sendsBall) return
    // The person is back where the arrow begins, unless he has got the ball elsewhere.
    const isBack = person !== this.#holder && !isSamePlace(this.#placeOf(person), from)
    if (isBack) this.#come(person, from, this.tokenOf(person))
    if (isForBall || kind === 'dribble') {
      this.#holder = person
      this.#holderAway = isFetching ? away : 0
    }
    const { token } = this.follow(a2)
    const shown = this.#index.de(token) === person ? token! : this.tokenOf(person)
    this.#come(person, token ?? to, shown, isForBall)
  }

  #come(person: BoardPerson, { x, y }: Point, token: Token, isForBall = false): void {
    const stand = { x, y, person, token }
    if (!isForBall) this.#places.set(person, stand)
    const others = this.#stands.filter(other => other.person !== person || other === this.#placeOf(person))
    this.#stands = [...others, stand]
    const goal = token.kind === 'gk' && goalAt({ x, y }, this.board)
    if (!goal) return
    this.#keepers.delete(goal)
    this.#keepers.set(goal, person)
  }
}
