import { native } from '../../../common/native.ts'
import { contentOf, isMadeFrom } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { saveDraft } from '../../model/draft.ts'
import { SHARE_FOOTER_TEXT } from '../../model/export-image.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board, BoardFolder, BoardProfile } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { saveFile, shareFile } from '../bridge/files.ts'
import { changeProfile } from '../profile.ts'
import { validProfile } from '../valid-profile.ts'
import { deleteBoards } from './board-commands.ts'
import { copyExercises } from './copy-board.ts'
import { counted } from './counted.ts'
import { findFolder, saveBoardFolders, validFolders } from './folders.ts'
import { normalizeImportedBoard } from './import-board.ts'
import { openFromLibrary } from './library-phases.ts'
import { libraryLoaded } from './loading.ts'
import { takeBoard } from './other-windows.ts'
import { storeBoards } from './store-boards.ts'

/** The file that backs up the library, since the boards are stored on this device only. */
interface BoardBackup {
  app: 'velmar-tesel'
  version: 2
  /** ISO 8601. */
  exported: string
  profile: BoardProfile
  folders: readonly BoardFolder[]
  boards: readonly Board[]
}

/** Writes boards to a file, with all folders and the profile. Returns whether it was saved or shared. */
export async function exportBackup(boards: readonly Board[]): Promise<boolean> {
  const { profile, folders } = session
  const exported = new Date().toISOString()
  const file = await writeBackup({ app: 'velmar-tesel', version: 2, exported, profile, folders, boards })
  const name = `velmar-tesel-copia-${exported.slice(0, 10)}.json`

  const shared = !native && (await shareFile(file, name, 'Copia de VELMAR Tesel', SHARE_FOOTER_TEXT))
  // A browser opens its share sheet only for some seconds after a press. If writing took longer, the file is downloaded.
  const status = shared && shared !== 'late' ? shared : await saveFile(file, name)
  const failure = `No se ha podido guardar la copia${native ? '' : ' en este navegador'}.`
  const message = {
    download: `Copia guardada en Descargas · ${counted(boards.length, 'pizarra')}`,
    share: 'Copia lista para guardar',
    noshare: `Copia guardada · ${counted(boards.length, 'pizarra')}`,
    fail: failure,
    late: failure,
    cancel: '',
  }[status]
  if (message) showToast(message)
  if (message === failure || status === 'cancel') return false
  profile.lastBackup = Date.now()
  await boardStore.set('profile', profile)
  return true
}

/** Writes JSON, with pauses between the boards. They are written as bytes: strings take the browser three times as long. */
async function writeBackup({ boards, ...rest }: BoardBackup): Promise<Blob> {
  const encoder = new TextEncoder()
  const parts: Uint8Array<ArrayBuffer>[] = []
  for (const board of boards) {
    parts.push(encoder.encode((parts.length ? ',' : '') + JSON.stringify(board)))
    await breathe()
  }
  const begin = JSON.stringify(rest).slice(0, -1)
  return new Blob([begin, ',"boards":[', ...parts, ']}'], { type: 'application/json' })
}

/** Brings back what a backup file holds. */
export async function restoreBackup(file: Blob): Promise<void> {
  const text = await file.text().catch(() => undefined)
  if (text === undefined) return
  await libraryLoaded()
  try {
    const backup: Partial<Record<keyof BoardBackup, unknown>> | null = JSON.parse(text)
    if (backup?.app !== 'velmar-tesel' || !Array.isArray(backup.boards)) throw new Error('No backup.')
    const boards = await validBoards(backup.boards)
    // Boards with work that the file lacks are copied before they are replaced. This is repeated until none is left, as
    // another window may save more meanwhile. If the copies can't be stored, nothing is restored.
    for (let copies = copiesOfLost(boards); copies.length; copies = copiesOfLost(boards))
      if (!(await storeBoards(copies))) return await deleteBoards(copies)

    for (const folder of validFolders(backup.folders))
      if (!findFolder(folder.id)) session.folders.push(folder)
    const [areFoldersStored, isStored] = await Promise.all([saveBoardFolders(), storeBoards(boards)])
    updateOpenBoard(boards)
    const isProfileStored = await takeProfile(backup.profile)
    bumpRev()
    if (isStored && areFoldersStored && isProfileStored)
      showToast(`Copia restaurada: ${counted(boards.length, 'pizarra')}`)
  } catch {
    showToast('Ese archivo no es una copia de VELMAR Tesel.')
  }
}

/** The file's boards, as far as they are valid. */
async function validBoards(entries: readonly unknown[]): Promise<Board[]> {
  const boards: Board[] = []
  for (const entry of entries) {
    const board = normalizeImportedBoard(entry)
    // A board that has become a phase of an exercise since the backup stays one.
    const { ex, exN } = session.saved.get(board?.id ?? '') ?? {}
    if (board) boards.push({ ...(ex && { ex, exN }), ...board })
    await breathe()
  }
  return boards
}

/** Copies of the library's boards that are about to be replaced, if neither the file nor a copy has their work. */
function copiesOfLost(boards: readonly Board[]): Board[] {
  const lost = boards.flatMap(board => {
    const own = session.saved.get(board.id)
    return !own || own.example || isMadeFrom(board, own) || hasSameContent(board, own) ? [] : own
  })
  const known = [...session.saved.values(), ...boards]
  return copyExercises(lost)
    .map(copy => ({ ...copy, title: `${copy.title} (copia)` }))
    .filter(copy => !known.some(board => hasSameContent(board, copy)))
}

function hasSameContent(board: Board, other: Board): boolean {
  return board.title === other.title && contentOf(board) === contentOf(other)
}

/** Shows the restored version of the open board, unless it has unsaved changes: these will be saved as a copy. */
function updateOpenBoard(boards: readonly Board[]): void {
  const next = boards.find(({ id }) => id === boardContext.board!.id)
  if (next && !session.dirty) openFromLibrary(next)
  else if (next) {
    takeBoard(next)
    void saveDraft()
  }
}

/**
 * If this device has no name or club yet, takes over the file's profile, but not the time of its last backup. Returns false
 * if the profile can't be stored.
 */
async function takeProfile(value: unknown): Promise<boolean> {
  const { name, club, lastBackup } = session.profile
  return !!(name || club) || changeProfile({ ...validProfile(value), lastBackup })
}

let lastBreath = 0

/** Pauses now and then, so that the page still reacts to touches. */
async function breathe(): Promise<void> {
  if (performance.now() - lastBreath < 50) return
  await new Promise(resolve => setTimeout(resolve))
  lastBreath = performance.now()
}
