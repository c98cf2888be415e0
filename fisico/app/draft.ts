import { blank, type FigureSheet, slim } from '../engine/sheet.ts'
import { EMBED, editor } from '../engine/state.ts'
import { ownSheet } from './own-sheets.ts'

/** Whether the page opened with work of the last visit that lies in no library. */
export function isDraftUnsaved(): boolean {
  const { ex } = editor
  if (EMBED || ex.sample) return false
  const isSame = (other: FigureSheet | null) => !!other && contentOf(other) === contentOf(ex)
  return !isSame(blank(ex.vista)) && !isSame(ownSheet(ex.id))
}

function contentOf(sheet: FigureSheet): string {
  return JSON.stringify({ ...slim(sheet), id: '', sample: false })
}
