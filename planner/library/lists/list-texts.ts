import type { Unread } from '../../core/cloud/store.ts'
import type { ListKind } from '../../core/folders/folder-tree.ts'
import { viewerMarksAreUnread } from '../../core/lists/viewer-marks.ts'
import { unreadText } from '../../shell/display/unread.ts'
import type { Findable, ListScope } from './list-scope.ts'

export const LIST_TEXTS = {
  tr: {
    create: '+ Nuevo Entrenamiento',
    loadFailure: 'No se pudieron cargar los entrenamientos.',
    emptyFolder:
      'Esta carpeta está vacía. Mantén pulsado un entrenamiento y arrástralo aquí, o elige la carpeta en sus ajustes.',
    noMatch: 'Ningún entrenamiento coincide con la búsqueda.',
    noFavourites:
      'Aún no tienes entrenamientos favoritos. Toca el corazón de un entrenamiento para añadirlo aquí.',
    allFiled: 'Todos tus entrenamientos están dentro de carpetas.',
    none: 'Aún no tienes entrenamientos. Pulsa "Nuevo Entrenamiento" para crear el primero.',
    noneForGuests: 'Aún no hay entrenamientos.',
    allFiledForGuests: 'Todos los entrenamientos están dentro de carpetas.',
  },
  ex: {
    create: '+ Nuevo Ejercicio',
    loadFailure: 'No se pudieron cargar los ejercicios.',
    emptyFolder:
      'Esta carpeta está vacía. Mantén pulsado un ejercicio y arrástralo aquí, o elige la carpeta en sus ajustes.',
    noMatch: 'Ningún ejercicio coincide con la búsqueda.',
    noFavourites: 'Aún no tienes ejercicios favoritos. Toca el corazón de un ejercicio para añadirlo aquí.',
    allFiled: 'Todos tus ejercicios están dentro de carpetas.',
    none: 'Aún no tienes ejercicios. Pulsa "Nuevo Ejercicio" para crear el primero.',
    noneForGuests: 'Aún no hay ejercicios.',
    allFiledForGuests: 'Todos los ejercicios están dentro de carpetas.',
  },
} as const

interface Reader {
  /** There may be items that this device has never heard of. */
  readonly isUnread?: Unread
  /** The user is a guest, who can't add any. */
  readonly isGuest?: boolean
}

/** Says why the list is empty, or still incomplete. `all` are the items of every folder. */
export function emptyText(
  kind: ListKind,
  { favOnly, folderId, words }: ListScope,
  all: readonly Findable[],
  { isUnread = false, isGuest }: Reader = {},
): string {
  const texts = LIST_TEXTS[kind]
  if (isUnread || (favOnly && viewerMarksAreUnread())) return unreadText(isUnread)
  if (folderId && !words.length) return isGuest ? 'Esta carpeta está vacía.' : texts.emptyFolder
  if (words.length)
    return favOnly && all.some(item => item.fav) ? 'Ningún favorito coincide con la búsqueda.' : texts.noMatch
  if (favOnly) return texts.noFavourites
  if (all.length && all.every(item => item.isHidden))
    return 'Todos los entrenamientos son de equipos apagados en Configuración → Club → Organización.'
  if (isGuest) return all.length ? texts.allFiledForGuests : texts.noneForGuests
  return all.length ? texts.allFiled : texts.none
}
