import { ballWords, walks } from './action-words.ts'
import type { Anchor, Board, Line, Material, Point, Token } from './boards.ts'
import {
  atSpotDistance,
  direction,
  distance,
  dot,
  facing,
  nearDistance,
  nearest,
  samePlaceDistance,
} from './geometry.ts'
import { FIELD_GOAL, type Goal, goalAt, goalBehind, goalBeside } from './goals.ts'
import { type BoardPerson, isKeeper, isPlayer, type PeopleIndex } from './people.ts'

/** Lines may be tied to each other in a ring. */
const MAX_ANCHOR_STEPS = 12

/** A ball that ends on one of these is not meant for whoever stands beside it. */
const BALL_TARGETS = ['goal', 'minigoal', 'rebounder', 'pared']

/** The materials that send balls by themselves. */
const DEVICES = ['cannon', 'rebounder', 'pared']

/** Balls that are played at the goal. */
const STRIKES = ['shot', 'strike', 'volley']

/** Metres in front of an empty goal within which a goalkeeper who begins there keeps it. */
const OUT_OF_GOAL = 11

/** Metres from a goalkeeper within which a ball comes to him, also one that he dives for. */
const REACH = 4

/** What only goalkeepers do. */
const KEEPER_LINES = ['gk', 'dive', 'exit', 'catch', 'punch', 'deflect']

/** What a line's end is tied to. */
interface Tied {
  /** Whoever stands there by now, or stood there last. */
  readonly person?: BoardPerson | undefined
  readonly token?: Token
  readonly material?: Material
}

interface Stand extends Point {
  readonly person: BoardPerson
  readonly token: Token
  /** Whether he has walked there, and no ball has been played there since. */
  isWaiting?: boolean
}

/** A board on which the arrows are played one after the other: it knows where everybody stands by now. */
export class Play {
  readonly board: Board
  readonly #index: PeopleIndex
  /** Those who came last to where they stand are at the end. */
  readonly #stands = new Map<BoardPerson, Stand>()
  /** Whoever stood in a goal last, or began in front of it. */
  readonly #keepers = new Map<Goal, BoardPerson>()
  /** Who has dived, and lies there until he does something else. */
  readonly #fallen = new Map<BoardPerson, Stand>()
  #holder: BoardPerson | undefined
  /** The last ball that was played, by whom and to whom. */
  #ball: { line: Line; passer: BoardPerson | undefined; receiver: BoardPerson | undefined } | undefined

  constructor(board: Board, index: PeopleIndex) {
    this.board = board
    this.#index = index
    const starts = index.startsOn(board)
    for (const goal of board.goals) {
      const isBefore = (token: Token) => token.kind === 'gk' && dot(goal.out, direction(goal, token)) > 0.7
      const keeper = index.de(nearest(starts.filter(isBefore), goal, OUT_OF_GOAL))
      if (keeper) this.#keepers.set(goal, keeper)
    }
    for (const token of starts) this.#place(index.de(token)!, token, token)
  }

  /** The token that shows the person where they stand, or stood last. */
  tokenOf(person: BoardPerson): Token {
    return this.#stands.get(person)!.token
  }

  /** Which way somebody looks: out of a goal that was put up, on a free field also from afar, at the ball, or as drawn. */
  lookOf(person: BoardPerson): Point {
    const stand = this.#stands.get(person)!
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
    return distance(this.#stands.get(person)!, spot) <= atSpotDistance
  }

  /** Where somebody catches a ball from: whoever has walked somewhere is there, though his arrow begins at his figure. */
  catchStart(person: BoardPerson, { from }: Line): Point {
    const stand = this.#stands.get(person)!
    return stand.isWaiting ? stand : from
  }

  /** Whoever plays a ball: who it is tied to, has it, or is near. */
  passer({ kind, a1, from, to }: Line): BoardPerson | undefined {
    const { person, token, material } = this.follow(a1)
    if (material && DEVICES.includes(material.kind)) return undefined
    const goal = STRIKES.includes(kind) && goalBeside(to, this.board)
    // Nobody shoots at the goal that he keeps.
    const isFit = (other: BoardPerson) => !goal || this.#keepers.get(goal) !== other
    // A ball that lies there is rather a server's.
    const isServing = (other: BoardPerson) => isFit(other) && (material?.kind !== 'ball' || !isKeeper(other))
    const isHolder = (other: BoardPerson) => other === this.#holder
    // Who has dived plays the ball from there, or gets up first.
    const spots = [...this.#fallen.values(), ...this.#stands.values()]
    const passer =
      this.#nearestTo(token ?? from, token ? atSpotDistance : samePlaceDistance, isHolder) ??
      person ??
      this.#nearestTo(from, nearDistance, isServing, spots) ??
      this.#nearestTo(from, nearDistance, isFit, spots)
    // Players don't throw the ball where a goalkeeper has come for it.
    const isThrown = isPlayer(passer) && ballWords.get(kind)!.byHand
    return (isThrown && this.#nearestTo(from, nearDistance, isKeeper)) || passer
  }

  /** Whoever gets a ball: who it is tied to, or who stands where it ends. */
  receiver({ kind, a2, to }: Line, passer: BoardPerson | undefined): BoardPerson | undefined {
    const { person, material } = this.follow(a2)
    const goal = STRIKES.includes(kind) ? goalBeside(to, this.board) : undefined
    const isMeant = (other: BoardPerson) => {
      const isOpponent = isPlayer(passer) && isPlayer(other) && other.pos[0]!.kind !== passer!.pos[0]!.kind
      // Nobody shoots at those who wait beside the goal.
      const isAside = goal && goalBehind(this.#stands.get(other)!, this.board) !== goal
      return other !== passer && !isOpponent && !isAside
    }
    if (person) return isMeant(person) ? person : undefined
    if (material && BALL_TARGETS.includes(material.kind)) return undefined
    const last = passer && this.#ball?.receiver === passer ? this.#ball : undefined
    const returned = last && distance(last.line.from, to) <= samePlaceDistance ? last.passer : undefined
    // Whoever came there for an earlier ball has left, unless this one comes straight back.
    const isThere = (other: BoardPerson) =>
      this.#stands.get(other)!.isWaiting || this.isAt(other, this.tokenOf(other)) || other === returned
    return this.#nearestTo(to, samePlaceDistance, other => isMeant(other) && isThere(other))
  }

  mover({ kind, a1, from }: Line): BoardPerson | undefined {
    const isFit = (person: BoardPerson) => !KEEPER_LINES.includes(kind) || this.tokenOf(person).kind === 'gk'
    const { person } = this.follow(a1, walks.includes(kind))
    if (person && isFit(person)) return person
    const fallen = this.#nearestTo(from, 2.5, isFit, this.#fallen.values())
    return fallen ?? this.#nearestTo(from, 2.5, isFit) ?? person ?? this.#nearestTo(from, 2.5)
  }

  /** Whoever is nearest to a spot; of those who are at one place, who came last. */
  #nearestTo(
    spot: Point,
    radius: number,
    isMeant: (person: BoardPerson) => boolean = () => true,
    among: Iterable<Stand> = this.#stands.values(),
  ) {
    const meant = [...among].filter(({ person }) => isMeant(person))
    const first = nearest(meant, spot, radius)
    return first && meant.findLast(stand => distance(stand, first) <= atSpotDistance)?.person
  }

  /** What a line's end is tied to, also by way of other lines' ends. */
  follow(anchor: Anchor | undefined, isLeaving = false, steps = 0): Tied {
    const item = anchor && steps < MAX_ANCHOR_STEPS ? this.board.byId.get(anchor.id) : undefined
    if (!item) return {}
    if (item.t === 'tok')
      return { person: this.#whoIsAt(item, this.#index.de(item)!, isLeaving), token: item }
    if (item.t === 'mat') return { material: item }
    const { e } = anchor!
    return e === '1' || e === '2' ? this.follow(item[`a${e}`], isLeaving, steps + 1) : {}
  }

  /** Lines are tied to a figure, and mean whoever stands there by now: `drawn`, or who has taken the place. */
  #whoIsAt(spot: Point, drawn: BoardPerson, isLeaving: boolean): BoardPerson {
    const here = [...this.#stands.keys()].filter(person => this.isAt(person, spot))
    const keepers = here.filter(person => isKeeper(person) && isKeeper(drawn))
    const keeper = isLeaving ? keepers[0] : keepers.at(-1)
    return keeper ?? (here.includes(drawn) ? drawn : (here.at(-1) ?? drawn))
  }

  playBall(line: Line, passer: BoardPerson | undefined, receiver: BoardPerson | undefined): void {
    this.#holder = receiver
    this.#ball = { line, passer, receiver }
    this.#endWait(line.from)
  }

  /** Whoever walks goes to where the line ends; who dives gets up where he was, and a ball is only sent there. */
  move(line: Line, person: BoardPerson | undefined): void {
    const { kind, a2, to } = line
    const sendsBall = kind === 'punch' || kind === 'deflect'
    if (sendsBall || kind === 'exit') this.#holder = undefined
    if (!person || sendsBall) return
    const isWaiting = walks.includes(kind)
    if (!isWaiting) this.#endWait(to)
    if (kind === 'dribble' || kind === 'catch') this.#holder = person
    this.#fallen.delete(person)
    const { token } = this.follow(a2)
    const shown = this.#index.de(token) === person ? token! : this.tokenOf(person)
    if (kind === 'dive') this.#fallen.set(person, { ...to, person, token: shown })
    else this.#place(person, token ?? to, shown, isWaiting)
  }

  #endWait(spot: Point): void {
    for (const stand of this.#stands.values())
      if (distance(stand, spot) <= nearDistance) stand.isWaiting = false
  }

  #place(person: BoardPerson, { x, y }: Point, token: Token, isWaiting = false): void {
    this.#stands.delete(person)
    this.#stands.set(person, { x, y, person, token, isWaiting })
    const goal = token.kind === 'gk' && goalAt({ x, y }, this.board)
    if (!goal) return
    this.#keepers.delete(goal)
    this.#keepers.set(goal, person)
  }
}
