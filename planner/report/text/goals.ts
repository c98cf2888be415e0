import { groupsOf } from '../../core/base/group-by.ts'
import type { Board, Material, Point, Token, View } from './boards.ts'
import {
  atSpotDistance,
  direction,
  distance,
  dot,
  facing,
  middleOf,
  nearDistance,
  nearest,
} from './geometry.ts'
import { definiteNoun, joinFilled } from './grammar.ts'
import { BESIDE_POST, keeperPlace, POST, placeWords, sideNames, spotWords } from './places.ts'

/** A goal of the field, one that the coach put up, or two marks with a goalkeeper between them. */
export interface Goal extends Point {
  /** "la portería", "la portería de enfrente", "la portería de conos". */
  readonly name: string
  /** The way out of it, as a unit vector; either way where it has no net. */
  readonly out: Point
  /** Metres from its middle to its posts. */
  readonly half: number
  /** Metres behind its line and in front of it within which a goalkeeper keeps it. */
  readonly depth: readonly [behind: number, before: number]
  /** What it is made of: two marks, or what the coach put up whole. */
  readonly marks: readonly Material[]
  /** Whether people are told by it, and what it is made of isn't. */
  readonly isPlace: boolean
}

/** Where a new goalkeeper looks: down the field. */
const UNTURNED = 90

/** Metres from the goal line from which a goalkeeper plays with the one in goal. */
export const IN_FIELD = 7

/** Metres from the posts of another goal than the field's within which somebody waits beside it. */
const BESIDE_OTHER = 4

/** Metres from a mini goal within which a goalkeeper keeps it. */
const MINI_REACH = 2.5

export const FIELD_GOAL: Goal = {
  x: 0,
  y: 0,
  name: 'la portería',
  out: { x: 0, y: 1 },
  half: POST,
  depth: [0.4, 2.6],
  marks: [],
  isPlace: false,
}

/** What serves as posts, and how far apart they are. */
export const POSTS = ['cone', 'flatcone', 'chinos', 'pole', 'dummy']
const WIDTH_OF_MARKS = [3, 8] as const

export function goalsOf(tokens: readonly Token[], materials: readonly Material[], view: View): Goal[] {
  const own = view === 'goal' ? [FIELD_GOAL] : []
  const keepers = tokens.filter(token => token.kind === 'gk' && (view === 'libre' || !isInGoalArea(token)))
  const people = middleOf(tokens)
  const full = materials.filter(
    goal => goal.kind === 'goal' && !own.some(field => distance(goal, field) <= nearDistance),
  )
  const minis = materials.filter(({ kind }) => kind === 'minigoal')
  const keeperOf = (goal: Material, reach = MINI_REACH) => {
    const isBefore = (keeper: Token) => dot(direction(goal, keeper), direction(goal, people)) > 0
    return nearest(keepers.filter(isBefore), goal, reach)
  }
  // Most are only there to be hit, and many have no names.
  const areKept = minis.length < 4 && minis.some(goal => keeperOf(goal))
  const putUp = [
    // Behind the goal somebody only waits, unless nobody else is there.
    ...full.map(goal =>
      putUpGoal(goal, keeperOf(goal, BESIDE_OTHER) ?? nearest(keepers, goal, MINI_REACH) ?? people),
    ),
    ...(areKept ? minis : []).map(goal => putUpGoal(goal, keeperOf(goal) ?? people)),
  ]
  const goals = withSides(putUp, own)
  const ofMarks = groupsOf(materials, ({ kind }) => kind).flatMap(alike =>
    keepers.filter(keeper => !goalAt(keeper, { goals })).flatMap(keeper => goalOfMarks(keeper, alike) ?? []),
  )
  // Of a single one, the marks say enough.
  const marked = withSides(ofMarks).map(goal => ({ ...goal, isPlace: ofMarks.length > 1 }))
  return [...own, ...goals, ...marked]
}

/** Few coaches turn a goal: it opens to whoever keeps it, or to where the people are. */
function putUpGoal(goal: Material, to: Point): Goal {
  const { x, y, rot, kind, words } = goal
  const isMini = kind === 'minigoal'
  const way = direction(goal, to)
  const [out] = (isMini ? [90, 270, 0, 180] : [90, 270])
    .map(turn => facing(rot + turn))
    .sort((a, b) => dot(b, way) - dot(a, way))
  const [half, depth] = isMini ? [MINI_REACH, [0, MINI_REACH] as const] : [POST, [1, 5.5] as const]
  return { x, y, name: definiteNoun(words.singular), out: out!, half, depth, marks: [goal], isPlace: true }
}

function goalOfMarks(keeper: Token, alike: readonly [Material, ...Material[]]): Goal | undefined {
  const [least, most] = WIDTH_OF_MARKS
  if (!POSTS.includes(alike[0].kind)) return undefined
  const [left, right, third] = alike.filter(mark => distance(mark, keeper) <= most / 2 + atSpotDistance)
  if (!left || !right || third) return undefined
  const middle = middleOf([left, right])
  const width = distance(left, right)
  const isOfAnother = alike.some(
    mark => mark !== left && mark !== right && [left, right].some(post => distance(post, mark) < width),
  )
  if (isOfAnother || width < least || width > most || distance(middle, keeper) > atSpotDistance)
    return undefined
  const { x, y } = direction(left, right)
  return {
    ...middle,
    name: `la portería de ${left.words.plural}`,
    out: { x: -y, y: x },
    half: width / 2,
    depth: [1.5, 1.5],
    marks: [left, right],
    isPlace: false,
  }
}

/** Tells goals of one name apart, and a single one from the field's own. */
function withSides(goals: readonly Goal[], own: readonly Goal[] = []): Goal[] {
  return groupsOf(goals, ({ name }) => name).flatMap(alike => {
    const [{ x, y, name }, second] = alike
    if (!second) {
      const side =
        Math.abs(x) < Math.min(y, 2 * POST) ? 'de enfrente' : `de la ${x < 0 ? 'izquierda' : 'derecha'}`
      return own.length > 0 ? { ...alike[0], name: `${name} ${side}` } : alike
    }
    const sides = sideNames(alike)
    const top = Math.min(...alike.map(({ y }) => y))
    const [first, last] = own.length > 0 ? ['más cercana', 'más lejana'] : ['de arriba', 'de abajo']
    // "La portería" alone is the field's own, so the others are told by their place.
    const spots = alike.map(goal => own.length > 0 && `de ${spotWords(goal, 'goal')}`)
    const areApart = new Set(spots).size === alike.length
    return alike.map((goal, at) => {
      const order = !areApart && (goal.y === top ? first : last)
      return { ...goal, name: joinFilled([name, ...(sides ? [sides.get(goal)] : [order, spots[at]])]) }
    })
  })
}

/** The goal that somebody keeps at a spot. `around` are the metres beside it and behind it that count as well. */
export function goalAt(spot: Point, { goals }: Pick<Board, 'goals'>, around = 0): Goal | undefined {
  const kept = goals.filter(({ x, y, out, half, depth: [behind, before] }) => {
    const away = { x: spot.x - x, y: spot.y - y }
    const [along, across] = [dot(away, out), Math.abs(dot(away, { x: out.y, y: -out.x }))]
    return across <= half + around && along >= -behind - around && along <= before
  })
  return nearest(kept, spot)
}

/** The same for a ball, which may go past a post. */
export function goalBeside(spot: Point, board: Board): Goal | undefined {
  return goalAt(spot, board, BESIDE_POST)
}

/** The goal that somebody at a spot has behind him, also from farther out in the goal area. */
export function goalBehind(spot: Point, board: Board): Goal | undefined {
  return goalAt(spot, board) ?? (board.view === 'goal' && isInGoalArea(spot) ? FIELD_GOAL : undefined)
}

/** Where a person stands: in a goal that was put up, or beside one, or on the field. */
export function standWords(token: Token, board: Board): string {
  const kept = goalAt(token, board)
  if (kept?.isPlace) return `${token.kind === 'gk' ? 'en' : 'junto a'} ${kept.name}`
  const beside = token.kind === 'gk' && !kept && goalAt(token, board, BESIDE_OTHER)
  if (beside && beside !== FIELD_GOAL) return `junto a ${beside.name}`
  return token.kind === 'gk' && board.view === 'goal' ? keeperPlace(token) : placeWords(token, board.view)
}

/** Whether a goal is there that the coach put up. */
export function isAtOtherGoal(spot: Point, board: Board): boolean {
  const goal = goalBeside(spot, board)
  return goal !== undefined && goal !== FIELD_GOAL
}

/**
 * A goalkeeper whose figure nobody has turned looks out of his goal, and on a free field at the others. A goal of marks is
 * open to both sides: who waits may be behind it, but hardly who shoots.
 */
export function lookingOut(token: Token, tokens: readonly Token[], goals: readonly Goal[]): Token {
  if (token.kind !== 'gk' || token.rot !== UNTURNED) return token
  const goal = goalAt(token, { goals })
  const others = tokens.filter(other => other !== token && !(token.pg && other.pg === token.pg))
  const players = others.filter(({ kind }) => kind !== 'gk')
  if (goal) return { ...token, rot: outOf(goal, middleOf(players.length ? players : others)) }
  const isOnField = goals.includes(FIELD_GOAL)
  const isServing = token.y > IN_FIELD && others.some(other => other.kind === 'gk' && isInGoalArea(other))
  const looksUp = isOnField ? isServing : middleOf(others).y < token.y - 3
  return looksUp ? { ...token, rot: -UNTURNED } : token
}

/**
 * Whoever keeps a goal looks out of it, to the side of the ball where it is open to both; others turn to the ball, before
 * the field's goal only from far aside.
 */
export function turnedTo(token: Token, place: Point, ball: Point, board: Board): Token {
  const goal = goalBehind(place, board)
  if (goal) return { ...token, rot: outOf(goal, ball) }
  const way = direction(place, ball)
  const isBefore = board.view === 'goal' && dot(facing(token.rot), way) > 0.5
  return isBefore ? token : { ...token, rot: degreesOf(way) }
}

/** In degrees. */
function outOf({ x, y, out, marks }: Goal, ball: Point): number {
  const isBehind = marks.length > 1 && dot(out, { x: ball.x - x, y: ball.y - y }) < 0
  return degreesOf(out) + (isBehind ? 180 : 0)
}

function isInGoalArea({ x, y }: Point): boolean {
  return Math.abs(x) <= POST && y >= 0 && y <= 5.5
}

function degreesOf({ x, y }: Point): number {
  return (Math.atan2(y, x) * 180) / Math.PI
}
