import { isRecord, listOf, recordOf, type StoredRecord } from '../../core/base/stored.ts'
import type { Block, BlockPhase } from '../../core/blocks/block.ts'
import { ballWords, movementWords } from './action-words.ts'
import { type Goal, goalsOf } from './goals.ts'
import type { Countable } from './grammar.ts'
import { materialWords } from './material-words.ts'

/** What the texts need of a board. Stored boards may be damaged, so each is read once into these types. */
export interface Board {
  readonly view: View
  readonly tokens: readonly Token[]
  readonly materials: readonly Material[]
  readonly goals: readonly Goal[]
  /** The arrows of balls and movements, in their order. */
  readonly lines: readonly Line[]
  readonly measures: readonly Line[]
  readonly zones: readonly Zone[]
  /** What a line's end may be tied to. */
  readonly byId: ReadonlyMap<string, Token | Material | Line>
}

/** "libre" is a field without lines and goal: places on it are named by thirds. */
export type View = 'goal' | 'libre'

/** Metres: x from the goal's centre to the right, y from the goal line into the field. */
export interface Point {
  readonly x: number
  readonly y: number
}

interface Item {
  readonly id: string
  readonly kind: string
  /** Its index among the board's items. */
  readonly position: number
}

export interface Token extends Item, Point {
  readonly t: 'tok'
  /** Where the person looks, in degrees: 0 to the right, 90 away from the goal. */
  readonly rot: number
  readonly label: string
  /** In upper case, like `num`, which stands on the shirt. */
  readonly color: string
  readonly num: string
  readonly ball: boolean
  /** The id of a step group: its tokens are the positions of one person, one after the other, numbered by `ps`. */
  readonly pg: string
  readonly ps: number
  /** What a goalkeeper does at this position. */
  readonly act: string
}

export interface Material extends Item, Point {
  readonly t: 'mat'
  /** In degrees: a goal with 0 opens in the same direction as the field's own. */
  readonly rot: number
  readonly words: Countable
}

export interface Line extends Item {
  readonly t: 'line'
  readonly from: Point
  readonly to: Point
  readonly a1: Anchor | undefined
  readonly a2: Anchor | undefined
  /** The order number. */
  readonly n: number | undefined
  /** How a goalkeeper's movement ends. */
  readonly fin: string
  /** Whether it is the shot that comes with a shot cone. It has no number. */
  readonly isOfCone: boolean
}

/** An item, or the end `e` ("1" or "2") of another line. */
export interface Anchor {
  readonly id: string
  readonly e: string
}

interface Zone extends Point {
  readonly name: string
}

/** The main board, then those of the phases. */
export function exerciseBoards(block: Block): Board[] {
  return [block, ...phasesInUse(block)].flatMap(slot => boardOf(slot) ?? [])
}

export function hasBoards(block: Block): boolean {
  return [block, ...phasesInUse(block)].some(slot => isRecord(slot.board?.board))
}

/** A normal exercise uses only its first phase, as its second board. */
export function phasesInUse({ cx, ph = [] }: Block): BlockPhase[] {
  return cx ? ph : ph.slice(0, 1)
}

export function boardOf({ board }: Block | BlockPhase): Board | undefined {
  return isRecord(board?.board) ? readBoard(board.board) : undefined
}

export function readBoard(stored: StoredRecord): Board {
  const entries = listOf(stored.items).filter(isRecord)
  const read = entries.flatMap((entry, position) => readItem(entry, position) ?? [])
  const view = stored.view === 'libre' ? 'libre' : 'goal'
  const materials = read.filter(item => item.t === 'mat')
  const lines = read.filter(item => item.t === 'line')
  const tokens = read.filter(item => item.t === 'tok')
  return {
    view,
    tokens,
    materials,
    goals: goalsOf(tokens, materials, view),
    lines: inOrder(lines.filter(({ kind }) => ballWords.has(kind) || movementWords.has(kind))),
    measures: lines.filter(({ kind }) => kind === 'dim'),
    zones: entries
      .filter(entry => entry.t === 'zone')
      .map(({ x, y, name }) => ({ ...pointOf(x, y), name: onlyText(name).trim() })),
    byId: firstById(read),
  }
}

/** Numbered lines, then the others as they were drawn. A shot cone's shot follows the numbered lines drawn before it. */
function inOrder(lines: readonly Line[]): Line[] {
  let last = 0
  const order = new Map<Line, number>()
  for (const line of lines) {
    last = Math.max(last, line.n ?? 0)
    order.set(line, line.n ?? (line.isOfCone ? last + 0.5 : 10_000))
  }
  return lines.toSorted((a, b) => order.get(a)! - order.get(b)!)
}

function firstById<T extends Item>(items: readonly T[]): Map<string, T> {
  return new Map(items.toReversed().map(item => [item.id, item]))
}

function readItem(entry: StoredRecord, position: number): Token | Material | Line | undefined {
  const id = onlyText(entry.id)
  const kind = onlyText(entry.kind)
  const { x, y } = pointOf(entry.x, entry.y)
  switch (entry.t) {
    case 'tok':
      return {
        t: 'tok',
        id,
        kind,
        position,
        x,
        y,
        rot: onlyNumber(entry.rot) ?? (kind === 'gk' ? 90 : -90),
        label: onlyText(entry.label).trim(),
        color: onlyText(entry.color).toUpperCase(),
        num: (onlyText(entry.num) || String(onlyNumber(entry.num) ?? '')).trim().toUpperCase(),
        ball: Boolean(entry.ball),
        pg: onlyText(entry.pg),
        ps: onlyNumber(entry.ps) ?? 0,
        act: onlyText(entry.act),
      }
    case 'mat': {
      const words = materialWords.get(kind)
      return words && { t: 'mat', id, kind, position, x, y, rot: onlyNumber(entry.rot) ?? 0, words }
    }
    case 'line':
      return {
        t: 'line',
        id,
        kind,
        position,
        from: pointOf(entry.x1, entry.y1),
        to: pointOf(entry.x2, entry.y2),
        a1: anchorOf(entry.a1),
        a2: anchorOf(entry.a2),
        n: onlyNumber(entry.n),
        fin: onlyText(entry.fin),
        isOfCone: onlyText(entry.cn) !== '',
      }
    default:
      return undefined
  }
}

function anchorOf(stored: unknown): Anchor | undefined {
  const { id, e } = recordOf(stored)
  return onlyText(id) ? { id: onlyText(id), e: onlyText(e) } : undefined
}

function pointOf(x: unknown, y: unknown): Point {
  return { x: onlyNumber(x) ?? 0, y: onlyNumber(y) ?? 0 }
}

function onlyText(value: unknown): string {
  return typeof value === 'string' ? value : ''
}

function onlyNumber(value: unknown): number | undefined {
  return typeof value === 'number' && Number.isFinite(value) ? value : undefined
}
