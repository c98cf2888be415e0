import { counted } from '../../core/base/text.ts'
import { itemNouns } from '../../core/folders/folder-store.ts'
import type { Folder, ListKind } from '../../core/folders/folder-tree.ts'
import { DAYS_IN_TRASH } from '../../core/lists/trash.ts'
import type { FolderMove } from './folder-rules.ts'

export const LIST_NAMES: Readonly<Record<ListKind, string>> = { tr: 'Entrenamientos', ex: 'Ejercicios' }

export function topLevelLabel(kind: ListKind): string {
  return `${LIST_NAMES[kind]} (arriba del todo)`
}

/** "1 ejercicio", "3 entrenamientos" */
export function countedItems(kind: ListKind, count: number): string {
  return counted(count, ...itemNouns(kind))
}

export function folderMoveMessage({ moved, repetidas }: FolderMove, destination: Folder | undefined): string {
  if (!moved && !repetidas) return 'No se ha movido nada.'
  const where = destination ? `a «${destination.name}»` : 'arriba del todo'
  const stayed = repetidas === 1 ? 'Una no se ha movido' : `${repetidas} no se han movido`
  return sentences(
    moved > 0 && `${counted(moved, 'carpeta movida', 'carpetas movidas')} ${where}.`,
    repetidas > 0 && `${stayed}: allí ya hay una carpeta con ese nombre.`,
  )
}

/** `copies` is a sentence about sessions that were copied instead of moved. */
export function itemMoveMessage(count: number, destination: Folder | undefined, copies = ''): string {
  const where = destination ? `a «${destination.name}»` : 'fuera de la carpeta'
  return sentences(`${counted(count, 'movido', 'movidos')} ${where}.`, copies)
}

/** For a folder that is to be deleted: what it holds, and what becomes of that with either choice. */
export function contentsTexts(
  kind: ListKind,
  items: number,
  folders: number,
  days: number,
  isSubfolder: boolean,
): string[] {
  const below = folders ? ` y ${counted(folders, 'subcarpeta', 'subcarpetas')}` : ''
  const them = items === 1 && !folders ? 'él' : 'ellos'
  const goes = isSubfolder ? 'sube a la carpeta de arriba' : 'vuelve a la lista general'
  const lost = days ? ` y se quitan de ${counted(days, 'día', 'días')} del calendario` : ''
  return [
    `Dentro hay ${countedItems(kind, items)}${below}. ¿Qué quieres hacer con ${them}? Si eliminas solo la carpeta, lo de dentro ${goes}.`,
    `Si eliminas también el contenido, los ${itemNouns(kind)[1]} van a la papelera ${DAYS_IN_TRASH} días${lost}.`,
  ]
}

/** `places` is the number of calendar days from which the items are removed, too. */
export function trashWarning(places: number): string {
  return sentences(
    `Irán a la papelera durante ${DAYS_IN_TRASH} días y podrás recuperarlos desde ahí.`,
    places === 1 && 'Están en 1 sesión del calendario y se quitarán de ella.',
    places > 1 && `Están en ${places} sesiones del calendario y se quitarán de ellas.`,
  )
}

function sentences(...parts: (string | false)[]): string {
  return parts.filter(Boolean).join(' ')
}
