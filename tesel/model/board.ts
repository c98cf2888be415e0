import { FIELD_VIEWS } from './catalog.ts'
import { viewUnit, withBoard } from './context.ts'
import { fitItemsToView } from './fit.ts'
import { materialScale } from './material-frame.ts'
import { STANDING_BASE_OFFSETS } from './materials.ts'
import { lookUp, makeId } from './records.ts'
import { sanitizeBoard } from './sanitize.ts'
import { session } from './session.ts'
import type { Board, BoardItem, ViewKey } from './types.ts'
import { fromFrame } from './vector.ts'

/** A new board with the coach's usual view and grid, not stored yet. */
export function newBoard(title?: string): Board {
  const { defView, defGrid } = session.profile
  const now = Date.now()
  const board: Board = {
    id: makeId(),
    title: title || 'Nueva pizarra',
    view: isView(defView) ? defView : 'area',
    items: [],
    legend: true,
    created: now,
    updated: now,
  }
  if (defGrid) board.grid = defGrid
  return board
}

/** All that coaches draw and write on a board, as a text to compare; not its place in the library or its picture. */
export function contentOf(board: Board): string {
  // Lists the fields in a fixed order: stored boards have them in another one.
  const { title, view, items, legend, grid, hidden, sk } = sanitizeBoard(board)
  // Whether pictures show the sketch is left out, too.
  return JSON.stringify([title, view, items, legend, grid || 0, hidden ?? [], { ...sk, exp: undefined }])
}

/** How many of its earlier versions a board remembers. */
const MOST_VERSIONS = 100

/** Makes a new version of a board that is about to be saved; the one before is remembered. */
export function markVersion(board: Board): void {
  board.versions = [...(board.versions ?? []), versionOf(board)].slice(-MOST_VERSIONS)
  board.updated = Date.now()
}

/** Whether `board` is the same version of a board as `version`, or was made from it. */
export function isMadeFrom(board: Board, version: Board): boolean {
  return [versionOf(board), ...(board.versions ?? [])].includes(versionOf(version))
}

function versionOf({ id, updated }: Board): string {
  return `${id}.${updated}`
}

/** If a board's view no longer exists, gives it one that does. Returns whether the board changed. */
export function migrateBoardView(board: Board): boolean {
  if (isView(board.view)) return false
  // Earlier versions also had a view of the whole pitch, "completo".
  board.view = (board.view as string) === 'completo' ? 'tres' : 'area'
  // A cone's points are looked up on the board in the context, so this one must be there.
  withBoard(board, () => fitItemsToView(board.items, board.view))
  return true
}

/** A standing material's position used to be its picture's middle, and is now its foot (`bz`). Returns whether any moved. */
export function migrateStandingBases(items: readonly BoardItem[]): boolean {
  let moved = false
  for (const item of items) {
    const base = item.t === 'mat' && !item.bz && lookUp(STANDING_BASE_OFFSETS, item.kind)
    if (!base) continue
    const foot = fromFrame(item, 0, base * materialScale(item, viewUnit()))
    Object.assign(item, { ...foot, bz: 1 })
    moved = true
  }
  return moved
}

function isView(view: string | undefined): view is ViewKey {
  return lookUp(FIELD_VIEWS, view ?? '') !== undefined
}
