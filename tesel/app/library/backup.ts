import { svg } from '../../../common/markup.ts'
import { native } from '../../../common/native.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { migrateBoardView } from '../../model/board.ts'
import { boardContext } from '../../model/context.ts'
import { SHARE_FOOTER_TEXT } from '../../model/export-image.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board, BoardFolder, BoardProfile } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { saveFile, shareFile } from '../bridge/files.ts'
import { changeProfile } from '../profile.ts'
import { soundProfile } from '../sound-profile.ts'
import { counted } from './counted.ts'
import { findFolder, saveBoardFolders, soundFolders } from './folders.ts'
import { normalizeImportedBoard } from './import-board.ts'
import { openFromLibrary } from './library-phases.ts'
import { libraryLoaded } from './loading.ts'
import { mergeBoards } from './merge-boards.ts'
import { confirmUnsaved } from './save-board.ts'
import { storeBoards } from './store-boards.ts'

/** The library as one file, since it lives on this device only. */
interface BoardBackup {
  app: 'velmar-tesel'
  version: 2
  /** ISO 8601. */
  exported: string
  profile: BoardProfile
  folders: readonly BoardFolder[]
  boards: readonly Board[]
}

/** Writes the whole library, or some of its boards, to a file. Answers whether it was saved or shared. */
export async function exportBackup(ids?: ReadonlySet<string>): Promise<boolean> {
  await libraryLoaded()
  const { profile, folders, saved } = session
  const boards = [...saved.values()].filter(({ id }) => !ids || ids.has(id))
  const exported = new Date().toISOString()
  const file = await writeBackup({ app: 'velmar-tesel', version: 2, exported, profile, folders, boards })
  const name = `velmar-tesel-copia-${exported.slice(0, 10)}.json`

  const shared = !native && (await shareFile(file, name, 'Copia de VELMAR Tesel', SHARE_FOOTER_TEXT))
  // Writing a large library can take longer than a browser keeps its share sheet ready.
  const status = shared && shared !== 'late' ? shared : await saveFile(file, name)
  const message = {
    download: `Copia guardada en Descargas · ${counted(boards.length, 'pizarra')}`,
    share: 'Copia lista para guardar',
    noshare: `Copia guardada · ${counted(boards.length, 'pizarra')}`,
    fail: `No se ha podido guardar la copia${native ? '' : ' en este navegador'}.`,
    cancel: '',
  }[status]
  if (message) showToast(message)
  if (status === 'fail' || status === 'cancel') return false
  profile.lastBackup = Date.now()
  await boardStore.set('profile', profile)
  return true
}

/** One JSON text, written board by board; as bytes, which take the browser a third of the time of letters. */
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

/** Adds what a backup file holds to the library. */
export async function restoreBackup(file: Blob): Promise<void> {
  const text = await file.text().catch(() => undefined)
  if (text === undefined) return
  await libraryLoaded()
  try {
    const backup = parseBackup(text)
    const boards = await soundBoards(backup.boards)
    const isOpen = ({ id }: Board) => id === boardContext.board?.id
    const changesOpen = mergeBoards(session.saved, boards).merged.some(isOpen)
    if (changesOpen && !(await confirmUnsaved())) return

    const filed = await addFolders(backup.folders)
    const { merged, beside, outdated } = mergeBoards(session.saved, boards)
    // Between two devices there is always something outdated. Where a file holds nothing else, it is there for that.
    const isBehind = outdated.length > 0 && !merged.length
    if (isBehind && (await askForOutdated(outdated))) merged.push(...outdated)
    const isStored = await storeBoards(merged)
    const stored = [filed, isStored, await takeProfile(backup.profile)]

    // The stage has a copy of its own: its next save would bring the old board back.
    if (changesOpen) openFromLibrary(session.saved.get(boardContext.board!.id)!)
    bumpRev()
    if (stored.every(Boolean)) showToast(`Copia restaurada: ${outcome(merged, beside)}`)
  } catch {
    showToast('Ese archivo no es una copia de VELMAR Tesel.')
  }
}

function askForOutdated([first, ...others]: readonly Board[]) {
  const [what, question] = others.length
    ? [`versiones anteriores de ${others.length + 1} pizarras`, '¿Añadirlas al lado, como «(copia)»?']
    : ['una versión anterior', `¿Añadirla al lado, como «${first!.title}»?`]
  return confirmBox(svg`Esta copia no trae nada nuevo, solo ${what}.<small>${question}</small>`, [
    { t: 'No', v: false, cls: 'ghost' },
    { t: 'Añadir', v: true, cls: 'primary' },
  ])
}

function outcome(merged: readonly Board[], [first, ...others]: readonly Board[]): string {
  const boards = merged.length ? counted(merged.length, 'pizarra') : 'ya estaba todo aquí'
  if (!first) return boards
  return others.length
    ? `${boards} · ${others.length + 1} tenían dos versiones: las más antiguas quedan al lado`
    : `${boards} · una tenía dos versiones: la más antigua queda como «${first.title}»`
}

/** The boards as this version has them, to be compared with its own. */
async function soundBoards(entries: readonly unknown[]): Promise<Board[]> {
  const boards: Board[] = []
  for (const entry of entries) {
    const board = normalizeImportedBoard(entry)
    if (board && migrateBoardView(board)) delete board.thumb
    if (board) boards.push(board)
    await breathe()
  }
  return boards
}

type ForeignBackup = Partial<Record<keyof BoardBackup, unknown>> & { boards: readonly unknown[] }

function parseBackup(text: string): ForeignBackup {
  const backup = JSON.parse(text) as ForeignBackup | null
  if (backup?.app !== 'velmar-tesel' || !Array.isArray(backup.boards)) throw new Error('No backup.')
  return backup
}

/** Folders that the library has stay as they are. */
async function addFolders(list: unknown): Promise<boolean> {
  for (const folder of soundFolders(list)) if (!findFolder(folder.id)) session.folders.push(folder)
  return saveBoardFolders()
}

/** On a device where nobody has said who they are, the file does. */
async function takeProfile(value: unknown): Promise<boolean> {
  const { name, club } = session.profile
  return !!(name || club) || changeProfile(soundProfile(value))
}

let lastBreath = 0

/** Lets the page answer a finger now and then. */
async function breathe(): Promise<void> {
  if (performance.now() - lastBreath < 50) return
  await new Promise(resolve => setTimeout(resolve))
  lastBreath = performance.now()
}
