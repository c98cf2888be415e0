import {
  ballActionVerbs,
  goalkeeperEndNouns,
  movementVerbs,
  returnPassWords,
  tokenActionNouns,
} from './action-words.ts'
import type { Anchor, Board, Line, Material, Token, View } from './boards.ts'
import { nearDistance, nearest, samePlaceDistance } from './geometry.ts'
import { definiteNoun, joinFilled } from './grammar.ts'
import type { BoardPerson, PeopleIndex } from './people.ts'
import { directionWords, placeWords, towardsPlace } from './places.ts'

/** What one arrow of a board tells. */
export interface BoardAction {
  readonly tipo: 'balon' | 'mueve'
  readonly kind: string
  readonly subject: BoardPerson | undefined
  readonly object: BoardPerson | undefined
  /** The words that end the sentence. */
  readonly resto: string
  /** Set when the ball comes straight back: how it does, empty for the way it went. */
  vuelta?: string
}

/** Metres from the start of a movement within which a person is the one who makes it. */
const MOVER_DISTANCE = 2.5

/** Lines may be tied to each other in a ring. */
const MAX_ANCHOR_STEPS = 12

/** A ball that ends on one of these is not meant for whoever stands beside it. */
const BALL_TARGETS = ['goal', 'minigoal', 'rebounder', 'pared']

/** Movements that have a direction whoever makes them. */
const KEEPER_MOVEMENTS = ['gk', 'dive', 'exit']

/** The actions in their order: the numbered ones, then the others as they were drawn. */
export function boardActions(board: Board, index: PeopleIndex): BoardAction[] {
  const order = (line: Line) => line.n ?? 10_000 + line.position
  const lines = board.lines
    .filter(({ kind }) => ballActionVerbs.has(kind) || movementVerbs.has(kind))
    .sort((a, b) => order(a) - order(b))

  const actions: BoardAction[] = []
  for (const line of lines) {
    const action = (ballActionVerbs.has(line.kind) ? ballAction : movement)(line, board, index)
    const last = actions.at(-1)
    if (!last || !returnsBall(action, last)) actions.push(action)
    else last.vuelta = action.kind === last.kind ? '' : returnPassWords.get(action.kind)
  }
  return actions
}

function returnsBall(action: BoardAction, last: BoardAction): boolean {
  const isPlainPass = ({ tipo, resto, vuelta }: BoardAction) =>
    tipo === 'balon' && !resto && vuelta === undefined
  return (
    isPlainPass(last) &&
    isPlainPass(action) &&
    action.subject === last.object &&
    action.object === last.subject
  )
}

function ballAction(line: Line, board: Board, index: PeopleIndex): BoardAction {
  const start = startToken(line, board, nearDistance)
  const end = ballEnd(line, board, start)
  const subject = index.de(start)
  const receiver = index.de(asToken(end))
  const object = receiver === subject ? undefined : receiver
  const resto = object ? '' : joinFilled([ballTarget(line, end, board.view), actionAt(asToken(end))])
  return { tipo: 'balon', kind: line.kind, subject, object, resto }
}

function ballEnd(line: Line, board: Board, start: Token | undefined): Token | Material | undefined {
  const tied = followAnchor(line.a2, board)
  if (tied && (tied.t === 'tok' || BALL_TARGETS.includes(tied.kind))) return tied
  const others = board.tokens.filter(token => token !== start)
  return nearest(others, line.to, samePlaceDistance) ?? tied
}

function ballTarget(line: Line, end: Token | Material | undefined, view: View): string {
  if (end?.t === 'mat') return `hacia ${definiteNoun(end.words.singular)}`
  const place = placeWords(line.to, view)
  return line.kind === 'shot' && place.includes('portería') ? 'a portería' : towardsPlace(place)
}

function movement(line: Line, board: Board, index: PeopleIndex): BoardAction {
  const start = startToken(line, board, MOVER_DISTANCE)
  const end = asToken(followAnchor(line.a2, board))
  const subject = index.de(start)
  const reached = index.de(end)
  const object = reached === subject ? undefined : reached
  const ownSpot = end && `hasta ${placeWords(line.to, board.view).replace(/^en /, '')}`
  const ending = line.kind === 'gk' && goalkeeperEndNouns.get(line.fin)
  const resto = joinFilled([
    !object && (keeperDirection(line, start) || ownSpot),
    ending && `y termina con ${ending}`,
    actionAt(end),
  ])
  return { tipo: 'mueve', kind: line.kind, subject, object, resto }
}

function keeperDirection({ kind, from, to }: Line, start: Token | undefined): string {
  if (!start || (start.kind !== 'gk' && !KEEPER_MOVEMENTS.includes(kind))) return ''
  return directionWords(start, { x: to.x - from.x, y: to.y - from.y })
}

function actionAt(token: Token | undefined): string {
  const noun = token && tokenActionNouns.get(token.act)
  return noun ? `y hace ${noun}` : ''
}

function startToken(line: Line, board: Board, radius: number): Token | undefined {
  return asToken(followAnchor(line.a1, board)) ?? nearest(board.tokens, line.from, radius)
}

/** The item that a line's end is tied to, also by way of other lines' ends. */
function followAnchor(anchor: Anchor | undefined, board: Board, steps = 0): Token | Material | undefined {
  if (!anchor || steps === MAX_ANCHOR_STEPS) return undefined
  const item = board.byId.get(anchor.id)
  if (item?.t !== 'line') return item
  if (anchor.e !== '1' && anchor.e !== '2') return undefined
  return followAnchor(item[`a${anchor.e}`], board, steps + 1)
}

function asToken(item: Token | Material | undefined): Token | undefined {
  return item?.t === 'tok' ? item : undefined
}
