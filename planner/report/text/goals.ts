import type { Board, Material, Point, Token, View } from './boards.ts'
import { direction, distance, dot, facing, middleOf, nearDistance, nearest } from './geometry.ts'
import { placeWords } from './places.ts'

/** A goal of the field, or one that the coach put up. */
export interface Goal extends Point {
  /** "la portería de enfrente". */
  readonly name: string
  /** The way out of it, as a unit vector. */
  readonly out: Point
  /** Metres behind its line and in front of it within which a goalkeeper keeps it. */
  readonly depth: readonly [behind: number, before: number]
}

/** Metres from the middle of a goal to its posts, and from a post to whoever waits beside the goal. */
const POST = 3.66
const BESIDE_POST = 2.6

export const FIELD_GOAL: Goal = { x: 0, y: 0, name: 'la portería', out: { x: 0, y: 1 }, depth: [0.4, 2.6] }

export function goalsOf(tokens: readonly Token[], materials: readonly Material[], view: View): Goal[] {
  const own = view === 'goal' ? [FIELD_GOAL] : []
  const putUp = materials.filter(
    goal => goal.kind === 'goal' && !own.some(field => distance(goal, field) <= nearDistance),
  )
  const keepers = tokens.filter(({ kind }) => kind === 'gk')
  const people = middleOf(tokens)
  const goals = putUp.map((goal): Goal => {
    // Few coaches turn the goals that they put up. So a goal opens towards its keeper or, without one, towards the people.
    const isInFront = (keeper: Token) => dot(direction(goal, keeper), direction(goal, people)) > 0
    const keeper = nearest(keepers.filter(isInFront), goal, 4) ?? nearest(keepers, goal, nearDistance)
    const out = facing(goal.rot + 90)
    // A keeper on the goal's line is on neither side of it.
    const isTurned = dot(out, direction(goal, keeper ?? people)) < -0.1
    const isOnly = own.length + putUp.length === 1
    const name = isOnly ? FIELD_GOAL.name : `la portería ${sideOf(goal, putUp, view)}`
    return { x: goal.x, y: goal.y, name, out: isTurned ? { x: -out.x, y: -out.y } : out, depth: [1, 5.5] }
  })
  return [...own, ...goals]
}

/** What tells a goal from others that were put up, and from the field's own. */
function sideOf(goal: Material, goals: readonly Material[], view: View): string {
  const others = goals.filter(other => other !== goal)
  const { x, y } = others.length > 0 ? middleOf(others) : { x: 0, y: 0 }
  if (Math.abs(goal.x - x) > Math.abs(goal.y - y) / 2) return `de la ${goal.x < x ? 'izquierda' : 'derecha'}`
  if (others.length === 0) return 'de enfrente'
  if (view === 'libre') return goal.y < y ? 'de arriba' : 'de abajo'
  return goal.y < y ? 'del centro' : 'del fondo'
}

/** The goal that somebody at `spot` keeps. `around` are the metres beside it and behind it that count as well. */
export function goalAt(spot: Point, { goals }: Board, around = 0): Goal | undefined {
  const kept = goals.filter(({ x, y, out, depth: [behind, before] }) => {
    const away = { x: spot.x - x, y: spot.y - y }
    const [along, across] = [dot(away, out), Math.abs(dot(away, { x: out.y, y: -out.x }))]
    return across <= POST + around && along >= -behind - around && along <= before
  })
  return nearest(kept, spot)
}

/** `goalAt` for a ball, which may go past a post. */
export function goalBeside(spot: Point, board: Board): Goal | undefined {
  return goalAt(spot, board, BESIDE_POST)
}

/** The goal that somebody at a spot has behind him, also from farther out in the goal area. */
export function goalBehind(spot: Point, board: Board): Goal | undefined {
  const isInArea = board.view === 'goal' && Math.abs(spot.x) <= POST && spot.y >= 0 && spot.y <= 5.5
  return goalAt(spot, board) ?? (isInArea ? FIELD_GOAL : undefined)
}

/** Where a person stands: in a goal that was put up, or beside one, or on the field. */
export function standWords(token: Token, board: Board): string {
  const kept = goalAt(token, board)
  const goal = kept ?? goalAt(token, board, 4)
  if (token.kind !== 'gk' || !goal || goal === FIELD_GOAL) return placeWords(token, board.view)
  return `${kept ? 'en' : 'junto a'} ${goal.name}`
}
