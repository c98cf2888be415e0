import { isDataImage } from '../../../common/image.ts'
import { THEMES } from '../../model/catalog.ts'
import { viewUnit, withBoard } from '../../model/context.ts'
import { deepClone, makeId } from '../../model/records.ts'
import { renderItemsSvg } from '../../model/render.ts'
import { resolveAnchors } from '../../model/resolve-anchors.ts'
import { sanitizeBoard } from '../../model/sanitize.ts'
import { renderSketchSvg } from '../../model/sketch.ts'
import type { Board } from '../../model/types.ts'

/** Whether a value can be a record's id: safe in attributes, addresses and as a key. */
export function isValidId(value: unknown): value is string {
  return typeof value === 'string' && /^[A-Za-z0-9_.-]{1,80}$/.test(value)
}

/** Makes a board from outside (a backup file, the planner) safe to store and show. Returns null if it isn't a board. */
export function normalizeImportedBoard(value: unknown): Board | null {
  if (typeof value !== 'object' || value === null || Array.isArray(value)) return null
  const { id, thumb, folder, ex } = value as Record<string, unknown>
  if (id === undefined || id === null || id === '') return null

  const board = sanitizeBoard({ ...value, id: isValidId(id) ? id : makeId() })
  if (!isDataImage(thumb)) delete board.thumb
  if (folder !== undefined && !isValidId(folder)) board.folder = null
  if (ex !== undefined && !isValidId(ex)) {
    delete board.ex
    delete board.exN
  }
  return canBePainted(board) ? board : null
}

/** Paints a copy as a test: a board that makes a painter throw would stop the app each time it is opened. */
function canBePainted(board: Board): boolean {
  try {
    const copy = deepClone(board)
    withBoard(copy, () => {
      resolveAnchors()
      renderItemsSvg(copy.items, THEMES.dark, viewUnit())
      renderSketchSvg(copy.sk, THEMES.dark, viewUnit())
    })
    return true
  } catch {
    return false
  }
}
