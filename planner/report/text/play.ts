import { ballWords, movementWords, touches, walks } from './action-words.ts'
import type { Anchor, Board, Line, Material, Point, Token, Zone } from './boards.ts'
import { atSpotDistance, distance, isAlong, nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { goalAt, goalBehind, goalBeside, turnedTo } from './goals.ts'
import { anotherNoun, countedNoun, definiteNoun } from './grammar.ts'
import { type BoardPerson, isKeeper, isPlayer, isRival, type PeopleIndex, positionsOn } from './people.ts'
import { POST } from './places.ts'

/** Lines may be tied to each other in a ring. */
const MAX_ANCHOR_STEPS = 12

/** The materials that send balls by themselves. */
const DEVICES = ['cannon', 'rebounder', 'pared']

/** What only goalkeepers do. */
const KEEPER_LINES = ['gk', 'dive', 'exit', 'catch', 'punch', 'deflect']

/** Whoever comes to one of these from one side and ends at its other has gone over it. */
const JUMPED = ['hurdle', 'pica_h']

const HIGH_BALLS = ['lob', 'mid', 'hthrow', 'htense', 'gkick', 'bounce', 'volley']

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
}

/**
 * A board on which the arrows are played one after the other: it knows where everybody stands by now, and who has
 * the ball or where it lies.
 */
export class Play {
  readonly board: Board
  holder: BoardPerson | undefined
  /** Where a ball lies or flies to that nobody has. */
  looseBall: Point | undefined
  #lastBall: Line | undefined
  /** Whether the last ball came through the air. */
  isHigh = false
  readonly #index: PeopleIndex
  readonly people: readonly BoardPerson[]
  /** Those who came last to where they stand are at the end. */
  readonly #stands = new Map<BoardPerson, Stand>()
  /** Who has gone where, one after the other. */
  readonly #arrivals: Stand[] = []
  /** Who has dived, and where to: until he does something else he counts as standing where he was. */
  readonly #fallen = new Map<BoardPerson, Stand>()
  /** Goalkeepers whose place another has taken. */
  readonly #relieved = new Set<BoardPerson>()
  /** Who is at the ends of the lines that were played, by "line.end". */
  readonly #ends = new Map<string, BoardPerson>()
  readonly #reached = new Set<Material>()

  constructor(board: Board, index: PeopleIndex) {
    this.board = board
    this.#index = index
    for (const token of index.startsOn(board)) this.#place(index.de(token)!, token, token)
    this.people = [...this.#stands.keys()]
    const first = board.lines.find(({ kind }) => !movementWords.has(kind))
    const passer = first && this.#passer(first, this.follow(first.a1).person)
    // Who only serves has no ball to lose, nor has a goalkeeper without opponents.
    if (isPlayer(passer) || (isKeeper(passer) && this.people.some(isRival))) this.holder = passer
  }

  /** The goalkeepers whose turn it is. */
  get keepers(): readonly BoardPerson[] {
    return this.people.filter(person => {
      const waits = person.roleBase === 'portero en espera' && !this.#hasMoved(person)
      return isKeeper(person) && !waits && !this.#relieved.has(person)
    })
  }

  /** The goalkeeper who goes for a ball next, or has it. He is then where he is drawn for that. */
  takerOf(ball: Line): BoardPerson | undefined {
    const [next] = this.after(ball)
    const isHis = next && KEEPER_LINES.includes(next.kind)
    if (!isHis || !nearest([next.from, next.to], ball.to, samePlaceDistance)) return undefined
    return this.performer(next)
  }

  /** Those for whom a ball may be that goes to a spot: whoever is in goal takes what comes there. */
  keepersAt(spot: Point): readonly BoardPerson[] {
    const goal = goalBeside(spot, this.board)
    const inGoal = this.keepers.filter(keeper => goal && goalAt(this.placeOf(keeper), this.board) === goal)
    return inGoal.length > 0 ? inGoal : this.keepers
  }

  placeOf(person: BoardPerson): Point {
    return this.#stands.get(person)!
  }

  /** The token that shows the person where they stand, or stood last. */
  tokenOf(person: BoardPerson): Token {
    return this.#stands.get(person)!.token
  }

  /** Somebody as he looks at a ball. */
  lookOf(person: BoardPerson, spot = this.#seenBy(person)): Token {
    const token = this.tokenOf(person)
    return spot ? turnedTo(token, this.placeOf(person), spot, this.board) : token
  }

  /** Where the last ball went to another, or came from. */
  #seenBy(person: BoardPerson): Point | undefined {
    const hasLeft = (this.holder && this.holder !== person) || this.lastPasser === person
    return hasLeft ? this.#lastBall?.to : this.#lastBall?.from
  }

  get lastPasser(): BoardPerson | undefined {
    return this.#ends.get(`${this.#lastBall?.id}.1`)
  }

  /** Where the person began. */
  homeOf(person: BoardPerson): Point {
    return positionsOn(person, this.board)[0]!
  }

  /** Whoever does what a line shows: who is tied to it, and from then on stands there, or who is nearest to its start. */
  performer(line: Line): BoardPerson | undefined {
    const { person, token } = this.follow(line.a1, walks.includes(line.kind))
    const performer = movementWords.has(line.kind) ? this.#mover(line, person) : this.#passer(line, person)
    if (performer && performer === person && token) this.#place(performer, token, token)
    return performer
  }

  #mover({ kind, from, to }: Line, tied: BoardPerson | undefined): BoardPerson | undefined {
    const inGloves = this.people.filter(person => this.tokenOf(person).kind === 'gk')
    if (!KEEPER_LINES.includes(kind) || inGloves.length === 0)
      return tied ?? this.nearestTo(from, this.people, nearDistance)
    // Whoever has come out to somebody takes the ball there.
    const last = touches.includes(kind) ? this.#arrivals.at(-1) : undefined
    if (last && inGloves.includes(last.person) && distance(last, from) <= atSpotDistance) return last.person
    // Nobody dives farther than a goal is wide: whoever is moved to another place drags his dive along.
    if (kind === 'dive' && distance(from, to) > 2 * POST) return this.nearestTo(to, this.keepersAt(to))
    if (tied && inGloves.includes(tied)) return tied
    return nearest(this.#spotsOf(inGloves), from, nearDistance)?.person ?? this.nearestTo(from, this.keepers)
  }

  /** Where people stand, and where those who have dived lie. */
  #spotsOf(people: readonly BoardPerson[]): Stand[] {
    return [this.#fallen, this.#stands].flatMap(spots => people.flatMap(person => spots.get(person) ?? []))
  }

  #passer(line: Line, tied: BoardPerson | undefined): BoardPerson | undefined {
    const { kind, from, a1, a2 } = line
    const holder = this.holder && this.nearestTo(from, [this.holder], samePlaceDistance)
    const last = this.#arrivals.at(-1)
    if (isPlayer(tied)) {
      // The goalkeeper's arrow only begins beside a player, unless he plays on after all.
      const playsOn = this.#isShot(line) || isRival(this.follow(a2).person)
      if (isKeeper(holder) && !playsOn) return holder
      // Players only throw the ball in: elsewhere it is the goalkeeper's who has just come out to them.
      const isThrown = ballWords.get(kind)?.byHand
      if (isThrown && last && isKeeper(last.person) && distance(last, from) <= nearDistance)
        return last.person
    }
    // A ball that lies there may be a few steps away, and whoever has just played it leaves it to another.
    const isLaidOff = this.isAtBall(from)
    // Nobody shoots at the goal that he keeps.
    const target = this.#isShot(line) ? goalBeside(line.to, this.board) : undefined
    const others = this.people.filter(person => {
      if (target && goalAt(this.placeOf(person), this.board) === target) return false
      return !isLaidOff || person !== this.lastPasser || this.isAt(person, from)
    })
    const isLying = isLaidOff || this.follow(a1).material?.kind === 'ball'
    const arrived = last && distance(last, from) <= atSpotDistance ? last.person : undefined
    const nearby = nearest(this.#spotsOf(others), from, isLying ? 2 * nearDistance : nearDistance)
    // A ball that lies there is a server's before that of a goalkeeper who is about as near.
    const reach = isLying && nearby && isKeeper(nearby.person) ? distance(nearby, from) + 1 : 0
    const servers = this.people.filter(person => !isKeeper(person))
    return tied ?? holder ?? arrived ?? this.nearestTo(from, servers, reach) ?? nearby?.person
  }

  /** The machine or the wall that a ball comes from. */
  device(line: Line): Material | undefined {
    const { person, material } = this.follow(line.a1)
    const devices = this.board.materials.filter(({ kind }) => DEVICES.includes(kind))
    return person ? undefined : nearest(devices, material ?? line.from, samePlaceDistance)
  }

  /** Whoever a ball reaches that comes down at a spot: no opponent, and no goalkeeper who has to move for it. */
  receiverAt(spot: Point, passer: BoardPerson | undefined, reach = atSpotDistance): BoardPerson | undefined {
    const others = this.people.filter(person => {
      if (person === passer || this.isOpponent(person, passer)) return false
      const away = distance(this.placeOf(person), spot)
      return away <= (isKeeper(person) ? reach : samePlaceDistance)
    })
    return this.nearestTo(spot, others)
  }

  /** Whether somebody will run to a spot. */
  isAwaited(spot: Point): boolean {
    return this.board.lines.some(({ kind, to }) => kind === 'run' && distance(to, spot) <= samePlaceDistance)
  }

  /**
   * Whether a goalkeeper comes out for another's ball, and nobody plays on from where it comes down. A low ball that
   * is tied to somebody reaches him first.
   */
  isCaught(ball: Line, passer: BoardPerson | undefined): boolean {
    if (!HIGH_BALLS.includes(ball.kind) && this.follow(ball.a2).person) return false
    const later = this.after(ball)
    const next = this.ballAfter(ball)
    const isFetched = later.slice(0, next && later.indexOf(next)).some(({ kind, from, to }) => {
      const isPassers = passer && this.isAt(passer, from)
      return kind === 'exit' && !isPassers && distance(to, ball.to) <= nearDistance
    })
    return isFetched && !(next && distance(next.from, ball.to) <= samePlaceDistance && this.#isShot(next))
  }

  #isShot({ kind, to }: Line): boolean {
    return kind === 'shot' || (!movementWords.has(kind) && goalAt(to, this.board) !== undefined)
  }

  /** Servers and goalkeepers play with everybody, but cross to those who attack the goal. */
  isOpponent(person: BoardPerson | undefined, passer: BoardPerson | undefined, isCross = false): boolean {
    if (!isPlayer(person)) return false
    if (isPlayer(passer)) return person!.roleBase !== passer!.roleBase
    return isCross && person!.roleBase === 'compañero' && this.people.some(isRival)
  }

  nearestTo(spot: Point, people: readonly BoardPerson[], radius = Infinity): BoardPerson | undefined {
    const stands = people.map(person => this.#stands.get(person)!)
    return nearest(stands, spot, radius)?.person
  }

  /** The goalkeeper nearest to a spot outside the goals, of those who stand there for their turn. */
  waitingAt(spot: Point, ...others: readonly BoardPerson[]): BoardPerson | undefined {
    const waiting = this.people.filter(
      person => isKeeper(person) && !others.includes(person) && !goalAt(this.placeOf(person), this.board),
    )
    return this.nearestTo(spot, waiting, nearDistance)
  }

  zoneAt(spot: Point): Zone | undefined {
    return this.board.zones.find(
      ({ name, x, y, w, h }) => name && Math.abs(spot.x - x) <= w / 2 && Math.abs(spot.y - y) <= h / 2,
    )
  }

  /** What a line's end is tied to, also by way of other lines' ends. */
  follow(anchor: Anchor | undefined, isLeaving = false, steps = 0): Tied {
    const item = anchor && steps < MAX_ANCHOR_STEPS ? this.board.byId.get(anchor.id) : undefined
    if (!item) return {}
    if (item.t === 'tok')
      return { person: this.#whoIsAt(item, this.#index.de(item)!, isLeaving), token: item }
    if (item.t === 'mat') return { material: item }
    const { e } = anchor!
    if (e !== '1' && e !== '2') return {}
    const person = this.#ends.get(`${item.id}.${e}`)
    if (!person) return this.follow(item[`a${e}`], isLeaving, steps + 1)
    return { person: this.#whoIsAt(e === '1' ? item.from : item.to, person, isLeaving) }
  }

  /** Lines are tied to a figure, and mean whoever stands there by now: `drawn`, or somebody who has taken the place. */
  #whoIsAt(spot: Point, drawn: BoardPerson, isLeaving: boolean): BoardPerson {
    const here = [...this.#stands.keys()].filter(person => this.isAt(person, spot))
    const relieved = here.find(person => this.#relieved.has(person))
    if (isLeaving && relieved) return relieved
    if (here.includes(drawn) && drawn !== relieved) return drawn
    const last = this.#arrivals.findLast(stand => distance(stand, spot) <= atSpotDistance)?.person
    return here.at(-1) ?? last ?? drawn
  }

  hasPlayed(person: BoardPerson): boolean {
    return [...this.#ends.values()].includes(person)
  }

  #hasMoved(person: BoardPerson): boolean {
    return this.#arrivals.some(stand => stand.person === person)
  }

  /** The lines that are played after one. */
  after({ position }: Line): readonly Line[] {
    const { lines } = this.board
    return lines.slice(lines.findIndex(line => line.position === position) + 1)
  }

  ballAfter(line: Line): Line | undefined {
    return this.after(line).find(({ kind }) => !movementWords.has(kind))
  }

  /** The goalkeeper whose turn another takes who walks to his place, unless he has the ball and plays it. */
  relievedBy(line: Line, mover: BoardPerson | undefined): BoardPerson | undefined {
    const { kind, to, a2 } = line
    if (!isKeeper(mover) || !['gk', 'run'].includes(kind)) return undefined
    const next = this.ballAfter(line)
    const spot = this.follow(a2).token ?? to
    const inGoal = this.keepers.filter(
      keeper => keeper !== mover && goalBehind(this.placeOf(keeper), this.board),
    )
    const relieved = this.nearestTo(spot, inGoal, atSpotDistance)
    const plays = next && this.nearestTo(next.from, this.people, samePlaceDistance)
    return relieved === plays ? undefined : relieved
  }

  isAt(person: BoardPerson, spot: Point): boolean {
    return distance(this.placeOf(person), spot) <= atSpotDistance
  }

  /** What a movement goes round; nothing where it winds through several. */
  roundedBy({ bends }: Line): Material | undefined {
    const [first, second] = this.board.materials.filter(
      material => material.kind !== 'ball' && nearest(bends, material, atSpotDistance),
    )
    return second ? undefined : first
  }

  /**
   * The material to which a movement leads: not to a goal's corner, round it, over it, or to the top of a pole, two
   * metres from its foot.
   */
  landmarkOf(line: Line): Material | undefined {
    const { material } = this.follow(line.a2)
    if (!material || material.kind === 'goal' || material === this.roundedBy(line)) return undefined
    const isAtTop = material.kind === 'pole' && distance(material, line.to) > atSpotDistance
    const isOver =
      JUMPED.includes(material.kind) && distance(line.from, line.to) > distance(line.from, material)
    return isAtTop || isOver ? undefined : material
  }

  /** Where a movement leads: to the middle of a material or of a place that the mover takes, not to its rim. */
  endOf(line: Line, mover: BoardPerson | undefined): Point {
    const relieved = this.relievedBy(line, mover)
    if (relieved) return this.placeOf(relieved)
    return this.follow(line.a2).token ?? this.landmarkOf(line) ?? line.to
  }

  /** The ball goes to somebody, or to a spot. */
  playBall(line: Line, from: BoardPerson | undefined, to: BoardPerson | undefined): void {
    const { token } = this.follow(line.a2)
    if (to && token) this.#place(to, token, token)
    // He has gone to where it lay.
    if (from && !this.isAt(from, line.from)) this.#place(from, line.from, this.tokenOf(from))
    this.#lastBall = line
    this.holder = to
    this.looseBall = to ? undefined : line.to
    this.isHigh = HIGH_BALLS.includes(line.kind)
    this.#end(line, from, to)
  }

  /** The person goes to where the line ends, and takes a ball along or picks it up there. */
  move(line: Line, person: BoardPerson | undefined): void {
    const { kind } = line
    const to = this.endOf(line, person)
    const sendsBall = kind === 'punch' || kind === 'deflect'
    if (person) this.#fallen.delete(person)
    if (person && kind === 'dive') this.#fallen.set(person, { ...to, person, token: this.tokenOf(person) })
    this.#end(line, person, sendsBall ? undefined : person)
    if (sendsBall) {
      this.holder = undefined
      this.looseBall = to
    } else if (person && kind !== 'dive') {
      const relieved = this.relievedBy(line, person)
      if (relieved) this.#relieved.add(relieved)
      this.#relieved.delete(person)
      this.#place(person, to, this.tokenOf(person))
      this.#arrivals.push(this.#stands.get(person)!)
      const isFetched = this.isAtBall(to) && (kind === 'exit' || !this.isHigh)
      const isTaken = kind === 'exit' && this.nearestTo(to, this.people.filter(isRival), samePlaceDistance)
      if (kind === 'dribble' || kind === 'catch' || isFetched || isTaken) {
        this.holder = person
        this.looseBall = undefined
        this.isHigh = false
      }
    }
  }

  /**
   * "el cono", "el otro cono", "la última valla"; "un cono" where it may be any of its kind, so that only the way there
   * tells which.
   */
  reach(material: Material, { from, to }: Line): { readonly noun: string; readonly isKnown: boolean } {
    const { words, kind } = material
    const others = this.board.materials.filter(other => other !== material && other.kind === kind)
    // He starts at one, or has been there.
    const ownDistance = Math.min(samePlaceDistance, distance(material, from) / 2)
    const known = others.filter(other => this.#reached.has(other) || distance(other, from) < ownDistance)
    this.#reached.add(material)
    const isLast = others.length > 0 && others.every(other => isAlong(other, from, to, 0.1))
    if (isLast) return { noun: definiteNoun(words.singular, 'últim'), isKnown: true }
    if (others.length === 0) return { noun: definiteNoun(words.singular), isKnown: true }
    if (known.length === 0) return { noun: countedNoun(1, words), isKnown: false }
    return others.length === 1
      ? { noun: definiteNoun(words.singular, 'otr'), isKnown: true }
      : { noun: anotherNoun(1, words), isKnown: false }
  }

  isAtBall(spot: Point, radius = samePlaceDistance): boolean {
    return this.looseBall !== undefined && distance(this.looseBall, spot) <= radius
  }

  /** Whether the last ball came to a spot where nobody was, so that several may run for it. */
  wasForNobody(spot: Point): boolean {
    const ball = this.#lastBall
    return ball !== undefined && !this.#ends.has(`${ball.id}.2`) && distance(ball.to, spot) <= nearDistance
  }

  #end(line: Line, first: BoardPerson | undefined, second: BoardPerson | undefined): void {
    if (first) this.#ends.set(`${line.id}.1`, first)
    if (second) this.#ends.set(`${line.id}.2`, second)
  }

  #place(person: BoardPerson, { x, y }: Point, token: Token): void {
    const stand = this.#stands.get(person)
    if (stand && distance(stand, { x, y }) > atSpotDistance) this.#stands.delete(person)
    this.#stands.set(person, { x, y, person, token })
  }
}
