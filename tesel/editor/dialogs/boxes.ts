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
 * Asks a question. Returns the value of the pressed button; null or undefined if the question was dismissed. The text may be
 * markup, with a second line in a `small` element. With "stack" as `cls`, the buttons lie one below the other, and the text
 * may begin with a title: a `b` element of class "tt".
 */
export function confirmBox<V>(text: Markup | string, buttons: readonly ConfirmButton<V>[], cls = '') {
  return openModal('confirm', { text, buttons, cls }) as Promise<V | null | undefined>
}

/** Asks for a line of text. Returns `empty` if the field was left empty; null or undefined if the question was dismissed. */
export function inputBox(title: string, value = '', okText = 'Guardar', empty: '' | null = null) {
  return openModal('input', { title, value, okText, empty }) as Promise<string | null | undefined>
}

export type FolderAnswer = { name: string; color: string | null } | { del: true }

/** Asks for a folder's name and colour, or whether to delete it. `folder` is null for a new one, `color` for the default. */
export function folderBox(folder: { name: string; color?: string } | null) {
  return openModal('folder', { f: folder }) as Promise<FolderAnswer | null | undefined>
}
