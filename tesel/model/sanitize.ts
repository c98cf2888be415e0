import { isHexColour } from '../../common/text.ts'
import { isPathData } from './path-data.ts'
import { lookUp } from './records.ts'
import type { Board, BoardItem, Sketch, SketchStroke } from './types.ts'

/**
 * Boards from outside (backups, the planner, the clipboard, storage) pass here once, so that one bad record
 * never stops the app. What is right or unknown stays as it is; a field of the wrong kind is removed; an item
 * without a position or something else that it needs is dropped.
 */
export function sanitizeBoard<T extends object>(record: T): T & Board {
  const board = { ...record } as Record<string, unknown>
  removeWrong(board, BOARD_FIELDS)
  const sketch = sanitizeSketch(board.sk)
  if (sketch) board.sk = sketch
  else delete board.sk
  return {
    title: 'Pizarra',
    view: 'area',
    legend: true,
    created: 0,
    updated: 0,
    ...board,
    items: sanitizeItems(board.items),
  } as T & Board
}

export function sanitizeItems(list: unknown): BoardItem[] {
  return records(list).flatMap(item => validItem(item) ?? [])
}

export function sanitizeSketch(value: unknown): Sketch | undefined {
  if (!isRecord(value)) return
  const sketch: Record<string, unknown> = { ...value }
  removeWrong(sketch, { bg: is('blanco'), exp: isBoolean })
  const strokes = records(value.s).map(stroke =>
    removeWrong({ ...stroke }, STROKE_FIELDS),
  ) as unknown as SketchStroke[]
  return { ...sketch, v: 1, s: strokes }
}

type Check = (value: unknown) => boolean
type Fields = Record<string, Check>

const isText: Check = value => typeof value === 'string'
const isBoolean: Check = value => typeof value === 'boolean'
const isNumber: Check = value => Number.isFinite(value)
const isColour: Check = value => value === 'auto' || isHexColour(value)
/** The range of JavaScript's dates, beyond which formatting throws. */
const isInstant: Check = value => isNumber(value) && Math.abs(value as number) <= 8.64e15
/** No field reaches this far; a line a million metres long would keep its painter busy for good. */
const isMetres: Check = value => isNumber(value) && Math.abs(value as number) <= 1000
const isSize: Check = value => isMetres(value) && (value as number) > 0
const isPoint: Check = value => isRecord(value) && isMetres(value.x) && isMetres(value.y)
const isConeRef: Check = value =>
  isRecord(value) &&
  [value.post, value.k].every(is(0, 1, undefined)) &&
  (value.id === undefined || isText(value.id))
const isAnchorRef: Check = value =>
  isRecord(value) &&
  isText(value.id) &&
  (is('1', '2')(value.e) || value.k === 'a' || Number.isInteger(value.k))

function is(...values: unknown[]): Check {
  return value => values.includes(value)
}

function listOf(check: Check): Check {
  return value => Array.isArray(value) && value.every(check)
}

const BOARD_FIELDS: Fields = {
  title: isText,
  view: isText,
  legend: isBoolean,
  grid: is(1, 2, 5),
  hidden: listOf(isText),
  created: isInstant,
  updated: isInstant,
  versions: listOf(isText),
  thumb: isText,
  exN: isNumber,
  expo: isRecord,
  legPos: isText,
}

const COMMON: Fields = { color: isColour, grp: isText, fr: isNumber }
const CORNER = is('tl', 'tr', 'bl', 'br')
const LABEL_SIDE = is('t', 'l', 'r', 'b', 'tl', 'tr', 'bl', 'br')
const POSITION: Fields = { x: isMetres, y: isMetres }

/** By item type: what the item cannot do without, what else it may hold, and what stands for a missing field. */
const ITEMS: Record<BoardItem['t'], { needs: Fields; may: Fields; given?: object }> = {
  tok: {
    needs: POSITION,
    may: {
      kind: isText,
      rot: isNumber,
      s: isSize,
      num: value => isText(value) || isNumber(value),
      label: isText,
      lp: LABEL_SIDE,
      la: LABEL_SIDE,
      lo: isPoint,
      bp: is(0, 1, 2, 3, 4, 5, 6, 7),
      act: isText,
      ac: CORNER,
      pg: isText,
      ps: isNumber,
      pn: isNumber,
      sc: CORNER,
    },
    given: { kind: 'pl', rot: 0 },
  },
  mat: { needs: { ...POSITION, kind: isText }, may: { rot: isNumber, s: isSize }, given: { rot: 0 } },
  line: {
    needs: { x1: isMetres, y1: isMetres, x2: isMetres, y2: isMetres },
    may: {
      kind: isText,
      cx: isMetres,
      cy: isMetres,
      pts: listOf(isPoint),
      a1: isAnchorRef,
      a2: isAnchorRef,
      off: isMetres,
      n: isNumber,
      ns: isSize,
      nt: isNumber,
      ndx: isMetres,
      ndy: isMetres,
      fin: isText,
      cn: isText,
      cf: isNumber,
    },
    given: { kind: 'pass' },
  },
  zone: {
    needs: { ...POSITION, w: isSize, h: isSize },
    may: { shape: isText, rot: isNumber, name: isText },
    given: { rot: 0 },
  },
  text: { needs: POSITION, may: { rot: isNumber, s: isSize, text: isText }, given: { rot: 0, text: '' } },
  cone: {
    needs: {},
    // `dp` is a corner that is being dragged. In a stored cone it is left from a drag that was cut short.
    may: { a: isConeRef, b: isConeRef, s: isConeRef, pts: listOf(isPoint), reach: isSize, dp: () => false },
    given: { a: {}, b: {}, s: {} },
  },
  meas: {
    needs: { kind: isText },
    may: { z: isText, shape: isText, x: isMetres, y: isMetres, w: isSize, h: isSize },
  },
}

const STROKE_FIELDS: Fields = {
  c: isColour,
  w: is(1, 2, 3),
  p: listOf(isMetres),
  o: isNumber,
  x: isMetres,
  y: isMetres,
  s: isText,
  d: value => typeof value === 'string' && isPathData(value),
}

function validItem(record: Record<string, unknown>): BoardItem | undefined {
  const form = lookUp(ITEMS, record.t as string)
  // A type of a later version stays in the board, though nothing paints it.
  if (!form) return record as unknown as BoardItem
  if (!Object.entries(form.needs).every(([field, check]) => check(record[field]))) return
  const item = {
    ...form.given,
    ...removeWrong(removeWrong({ ...record }, COMMON), form.may),
  } as unknown as BoardItem
  if (item.t === 'cone' && item.pts && item.pts.length !== 3) delete item.pts
  if (item.t === 'meas' && !item.z && [item.x, item.y, item.w, item.h].includes(undefined)) return
  return item
}

function removeWrong(record: Record<string, unknown>, fields: Fields): Record<string, unknown> {
  for (const [field, check] of Object.entries(fields))
    if (field in record && !check(record[field])) delete record[field]
  return record
}

/** The entries of a list that can be told apart: objects with an id and a type. */
function records(list: unknown): Record<string, unknown>[] {
  if (!Array.isArray(list)) return []
  return list.filter(entry => isRecord(entry) && isText(entry.id) && entry.id !== '' && isText(entry.t))
}

function isRecord(value: unknown): value is Record<string, unknown> {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}
