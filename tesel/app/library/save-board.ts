import { svg } from '../../../common/markup.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { contentOf, markVersion } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { saveDraft } from '../../model/draft.ts'
import { renderBoardImage } from '../../model/export-image.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { duplicateOf, savedSince } from './copy-board.ts'
import { libraryLoaded } from './loading.ts'
import { storeBoards } from './store-boards.ts'

/** Paints the picture for a board's card in the library. If that fails, returns the board's old picture, if it has one. */
export async function thumbOf(board: Board): Promise<string | undefined> {
  try {
    const canvas = await renderBoardImage(board, { bg: 'dark', clean: true, width: 420 }, session.profile)
    return canvas.toDataURL('image/jpeg', 0.78)
  } catch {
    return board.thumb
  }
}

/** Boards of the library as the coach has drawn them: the open one with its unsaved changes. */
export async function withUnsavedChanges(boards: readonly Board[]): Promise<readonly Board[]> {
  const open = boardContext.board
  if (!open || !session.dirty || !boards.some(({ id }) => id === open.id)) return boards
  const drawn = { ...open, example: false, thumb: await thumbOf(open) }
  return boards.map(board => (board.id === open.id ? drawn : board))
}

/**
 * What the open board contained when its unsaved changes went into a backup file. If exactly this is saved later, the
 * board keeps the version that it has in the file.
 */
let contentInBackup = ''

/** The whole library for a backup file, with the unsaved changes of the open board, also if that was never saved. */
export async function drawnLibrary(): Promise<readonly Board[]> {
  const boards = new Map(session.saved)
  const open = boardContext.board!
  if (session.dirty) {
    boards.set(open.id, open)
    markVersion(open)
    contentInBackup = contentOf(open)
  }
  return withUnsavedChanges([...boards.values()])
}

export const NO_TITLE = 'Pizarra sin título'

/** Stores the open board in the library, or a copy of it if another window has changed the stored board since. */
export async function saveBoard(showsMessage: boolean): Promise<boolean> {
  await libraryLoaded()
  const { board } = boardContext
  if (!board) return false
  const isCopy = !!(await savedSince(board))
  if (isCopy) becomeCopy(board)
  const last = session.saved.get(board.id)
  const content = contentOf(board)
  if (content !== contentInBackup && (!last || content !== contentOf(last))) markVersion(board)
  contentInBackup = ''
  board.thumb = await thumbOf(board)
  if (board.folder === undefined) board.folder = last?.folder ?? null
  board.example = false
  const saved = JSON.stringify(board)
  const record: Board = deepClone(board)
  delete record.example
  // Only in the stored record: the coach may have emptied the field to type another title.
  if (!record.title.trim()) record.title = NO_TITLE

  if (!(await storeBoards([record]))) {
    bumpRev()
    return false
  }
  if (boardContext.board === board) {
    // The coach may have gone on drawing while the device was writing.
    if (JSON.stringify(board) === saved) session.dirty = false
    session.popCk = false
    void saveDraft()
    void boardStore.set('lastId', board.id)
  }
  bumpRev()
  if (isCopy) showToast(`Guardada como «${board.title}»: la otra se cambió mientras tanto`)
  else if (showsMessage) showToast('Guardada en Mis pizarras')
  return true
}

/** Turns the open board itself into the copy, so that the coach goes on working in it. */
function becomeCopy(board: Board): void {
  const { id, title, created } = duplicateOf(board)
  Object.assign(board, { id, title, created })
  delete board.versions
  delete board.ex
  delete board.exN
}

/** The coach's "Guardar": the first time a board is saved, it can become a template instead. */
export async function saveCommand(showsMessages = true): Promise<boolean> {
  await libraryLoaded()
  const { board } = boardContext
  if (!board) return false
  if (!session.saved.has(board.id) && !board.tpl) {
    const kind = await askKind()
    if (!kind || boardContext.board !== board) return false
    if (kind === 'tpl') {
      Object.assign(board, { tpl: true, folder: null })
      const stored = await saveBoard(false)
      if (stored) showToast('Guardada como plantilla: la tienes en Mis pizarras › Plantillas')
      return stored
    }
  }
  const stored = await saveBoard(showsMessages && !board.tpl)
  if (stored && showsMessages && board.tpl) showToast('Plantilla guardada')
  return stored
}

/** Asks what to do with unsaved changes before another board is opened. Returns whether it may be opened. */
export async function confirmUnsaved(): Promise<boolean> {
  if (!session.dirty) return true
  const answer = await confirmBox('La pizarra actual tiene cambios sin guardar.', [
    { t: 'Cancelar', v: null, cls: 'ghost' },
    { t: 'Descartar', v: 'discard', cls: 'danger' },
    { t: 'Guardar', v: 'save', cls: 'primary' },
  ])
  return answer === 'save' ? saveCommand(false) : answer === 'discard'
}

function askKind() {
  return confirmBox(
    svg`¿Cómo quieres guardarla?<small>Una plantilla sirve de punto de partida: al usarla se crea una pizarra nueva igual y la plantilla no cambia.</small>`,
    [
      { t: 'Cancelar', v: null, cls: 'ghost' },
      { t: 'Como plantilla', v: 'tpl' },
      { t: 'Como pizarra', v: 'board', cls: 'primary' },
    ],
  )
}
