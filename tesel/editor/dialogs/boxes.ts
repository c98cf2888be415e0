import type { Markup } from '../../../common/markup.ts'
import { type ConfirmButton, openModal } from './modal-store.ts'

/** The colours of folders in the order they are offered; the first is the default and never stored. */
export const boardFolderColors = [
  '#7FD19B',
  '#3FCB8E',
  '#4FC3F0',
  '#F2C230',
  '#F28A2E',
  '#FF5A4E',
  '#B07CFF',
  '#9AA5B1',
] as const

/**
 * Asks a question; answers the value of the pressed button, null or nothing when it was dismissed.
 * The text may be markup with a `small` second line; `cls` "stack" lays the buttons one under the other
 * and takes a bold element of class "tt" as a title.
 */
export function confirmBox<V>(text: Markup | string, buttons: readonly ConfirmButton<V>[], cls = '') {
  return openModal('confirm', { text, buttons, cls }) as Promise<V | null | undefined>
}

/** Asks for a line of text; null when it was dismissed, and `empty` when it was left empty. */
export function inputBox(title: string, value = '', okText = 'Guardar', empty: '' | null = null) {
  return openModal('input', { title, value, okText, empty }) as Promise<string | null | undefined>
}

export type FolderAnswer = { name: string; color: string | null } | { del: true }

/** Asks for a folder's name and colour (null: the default one), or for its deletion. */
export function folderBox(folder: { name: string; color?: string } | null) {
  return openModal('folder', { f: folder }) as Promise<FolderAnswer | null | undefined>
}
