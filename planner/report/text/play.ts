import { movementWords } from './action-words.ts'
import type { Anchor, Board, Line, Material, Point, Token, Zone } from './boards.ts'
import { distance, nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { indefiniteNoun } from './grammar.ts'
import { type BoardPerson, isKeeper, type PeopleIndex, positionsOn } from './people.ts'

/** Metres from the start of a movement within which a person is the one who makes it. */
const MOVER_DISTANCE = 2.5

/** Metres that a ball may miss a goalkeeper by and still be played at him: he would have to move for more. */
const KEEPER_REACH = 1.2

/** Lines may be tied to each other in a ring. */
const MAX_ANCHOR_STEPS = 12

/** The materials that send balls by themselves. */
const DEVICES = ['cannon', 'rebounder', 'pared']

/** What only goalkeepers do. */
const KEEPER_LINES = ['gk', 'dive', 'exit', 'catch', 'punch', 'deflect']

const HIGH_BALLS = ['lob', 'mid', 'hthrow', 'htense', 'gkick', 'bounce', 'volley']

/** What a line's end is tied to. */
interface Tied {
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
  /** Whether the last ball came through the air. */
  isHigh = false
  readonly #index: PeopleIndex
  readonly people: readonly BoardPerson[]
  /** The goalkeepers whose turn it is. */
  readonly keepers: readonly BoardPerson[]
  readonly #stands = new Map<BoardPerson, Stand>()
  /** Who is at the ends of the lines that were played, by "line.end". */
  readonly #ends = new Map<string, BoardPerson>()
  readonly #played = new Set<Line>()
  readonly #reached = new Set<Material>()

  constructor(board: Board, index: PeopleIndex) {
    this.board = board
    this.#index = index
    for (const person of index.personas) {
      const [token] = positionsOn(person, board)
      if (!token) continue
      this.#place(person, token, token)
    }
    this.people = [...this.#stands.keys()]
    // Servers are drawn with a ball each, which is not yet in play.
    const carriers = this.people.filter(person => person.roleBase !== 'lanzador' && this.tokenOf(person).ball)
    if (carriers.length === 1) this.holder = carriers[0]
    this.keepers = this.people.filter(person => isKeeper(person) && person.roleBase !== 'portero en espera')
  }

  placeOf(person: BoardPerson): Point {
    return this.#stands.get(person)!
  }

  /** The token that shows the person where they stand, or stood last. */
  tokenOf(person: BoardPerson): Token {
    return this.#stands.get(person)!.token
  }

  /** Where the person began. */
  homeOf(person: BoardPerson): Point {
    return positionsOn(person, this.board)[0]!
  }

  /** Whoever does what a line shows: who it is tied to, else who stands nearest to where it starts. */
  performer(line: Line): BoardPerson | undefined {
    const { person, token } = this.follow(line.a1)
    if (token) this.#place(person!, token, token)
    if (person) return person
    const { kind, from } = line
    if (KEEPER_LINES.includes(kind)) {
      const inGloves = this.people.filter(person => this.tokenOf(person).kind === 'gk')
      const keeper = this.nearestTo(from, inGloves, MOVER_DISTANCE)
      if (keeper || this.keepers.length === 1) return keeper ?? this.keepers[0]
    }
    if (movementWords.has(kind)) return this.nearestTo(from, this.people, MOVER_DISTANCE)
    const holds = this.holder && distance(this.placeOf(this.holder), from) <= samePlaceDistance
    return holds ? this.holder : this.nearestTo(from, this.people, nearDistance)
  }

  /** The machine or the wall that a ball comes from. */
  device(line: Line): Material | undefined {
    const tied = this.follow(line.a1)
    if (tied.person) return undefined
    if (tied.material) return DEVICES.includes(tied.material.kind) ? tied.material : undefined
    const devices = this.board.materials.filter(({ kind }) => DEVICES.includes(kind))
    const device = nearest(devices, line.from, samePlaceDistance)
    const person = this.nearestTo(line.from, this.people, samePlaceDistance)
    const isNearer =
      !person || (device && distance(device, line.from) < distance(this.placeOf(person), line.from))
    return isNearer ? device : undefined
  }

  /** Whoever a ball reaches that comes down at a spot: no opponent, and nobody where another will run to. */
  receiverAt(spot: Point, passer: BoardPerson | undefined): BoardPerson | undefined {
    const isAwaited = this.board.lines.some(
      line => line.kind === 'run' && !this.#played.has(line) && distance(line.to, spot) <= samePlaceDistance,
    )
    const others = this.people.filter(person => {
      if (person === passer || areOpponents(person, passer)) return false
      const away = distance(this.placeOf(person), spot)
      return isKeeper(person) ? away <= KEEPER_REACH : away <= samePlaceDistance && !isAwaited
    })
    return this.nearestTo(spot, others)
  }

  nearestTo(spot: Point, people: readonly BoardPerson[], radius = Infinity): BoardPerson | undefined {
    const stands = people.map(person => this.#stands.get(person)!)
    return nearest(stands, spot, radius)?.person
  }

  zoneAt(spot: Point): Zone | undefined {
    return this.board.zones.find(
      ({ name, x, y, w, h }) => name && Math.abs(spot.x - x) <= w / 2 && Math.abs(spot.y - y) <= h / 2,
    )
  }

  /** What a line's end is tied to, also by way of other lines' ends. */
  follow(anchor: Anchor | undefined, steps = 0): Tied {
    const item = anchor && steps < MAX_ANCHOR_STEPS ? this.board.byId.get(anchor.id) : undefined
    if (!item) return {}
    if (item.t === 'tok') return { person: this.#index.de(item), token: item }
    if (item.t === 'mat') return { material: item }
    const { e } = anchor!
    if (e !== '1' && e !== '2') return {}
    const person = this.#ends.get(`${item.id}.${e}`)
    return person ? { person } : this.follow(item[`a${e}`], steps + 1)
  }

  /** Where a movement leads: to the middle of a material or of the mover's next position, not to its rim. */
  endOf({ a2, to }: Line, mover: BoardPerson | undefined): Point {
    const { person, token, material } = this.follow(a2)
    return material ?? (person === mover ? token : undefined) ?? to
  }

  /** The ball goes to somebody, or to a spot. */
  playBall(line: Line, from: BoardPerson | undefined, to: BoardPerson | undefined): void {
    const { token } = this.follow(line.a2)
    if (to && token) this.#place(to, token, token)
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
    this.#end(line, person, sendsBall ? undefined : person)
    if (sendsBall) {
      this.holder = undefined
      this.looseBall = to
    } else if (person && kind !== 'dive') {
      const { token } = this.follow(line.a2)
      const isOwn = token && this.#index.de(token) === person
      this.#place(person, to, isOwn ? token : this.tokenOf(person))
      if (kind === 'dribble' || kind === 'catch' || (this.isAtBall(to) && !this.isHigh)) {
        this.holder = person
        this.looseBall = undefined
        this.isHigh = false
      }
    }
  }

  /** "un cono", and "otro cono" for the next one to which somebody goes. */
  reach(material: Material): string {
    const noun = indefiniteNoun(material.words.singular)
    const isAnother = [...this.#reached].some(other => other !== material && other.kind === material.kind)
    this.#reached.add(material)
    return isAnother ? noun.replace(/^un(a?)/, (_, ending) => `otr${ending || 'o'}`) : noun
  }

  isAtBall(spot: Point, radius = samePlaceDistance): boolean {
    return this.looseBall !== undefined && distance(this.looseBall, spot) <= radius
  }

  #end(line: Line, first: BoardPerson | undefined, second: BoardPerson | undefined): void {
    this.#played.add(line)
    if (first) this.#ends.set(`${line.id}.1`, first)
    if (second) this.#ends.set(`${line.id}.2`, second)
  }

  #place(person: BoardPerson, { x, y }: Point, token: Token): void {
    this.#stands.set(person, { x, y, person, token })
  }
}

/** Servers and goalkeepers play with everybody. */
function areOpponents(one: BoardPerson, other: BoardPerson | undefined): boolean {
  const roles = [one.roleBase, other?.roleBase]
  return roles.includes('rival') && roles.includes('compañero')
}
