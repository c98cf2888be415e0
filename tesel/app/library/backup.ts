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
import { deleteBoards } from './board-commands.ts'
import { counted } from './counted.ts'
import { findFolder, folderBoardCount, saveBoardFolders, soundFolders } from './folders.ts'
import { normalizeImportedBoard } from './import-board.ts'
import { openFromLibrary } from './library-phases.ts'
import { libraryLoaded } from './loading.ts'
import { type Earlier, mergeBoards } from './merge-boards.ts'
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

type ForeignBackup = Partial<Record<keyof BoardBackup, unknown>>

/** Adds what a backup file holds to the library. */
export async function restoreBackup(file: Blob): Promise<void> {
  const text = await file.text().catch(() => undefined)
  if (text === undefined) return
  await libraryLoaded()
  try {
    const backup: ForeignBackup | null = JSON.parse(text)
    if (backup?.app !== 'velmar-tesel' || !Array.isArray(backup.boards)) throw new Error('No backup.')
    const boards = await soundBoards(backup.boards)
    const { saved } = session
    const keeps = await askForEarlier(mergeBoards(saved, boards), backup)
    if (!keeps) return

    const { changed, moved, beside } = mergeBoards(saved, boards, keeps)
    // A device without boards of its own becomes like the one that the file is from.
    const isNew = [...saved.values()].every(({ example }) => example)
    const isStored = await storeBoards(changed)
    const isFiled = await addFolders(backup.folders, isNew)
    const isKnown = !isNew || (await takeProfile(backup.profile))

    followOnStage(changed, moved)
    if (isStored) await deleteBoards(moved)
    bumpRev()
    const outcome = changed.length ? counted(changed.length, 'pizarra') : 'ya estaba todo aquí'
    const older = beside.length ? ` · lo más antiguo queda en ${namesOf(beside)}` : ''
    if (isStored && isFiled && isKnown) showToast(`Copia restaurada: ${outcome}${older}`)
  } catch {
    showToast('Ese archivo no es una copia de VELMAR Tesel.')
  }
}

/** Answers which earlier versions stay beside; nothing, if the coach wants no restoring at all. */
async function askForEarlier(
  { changed, earlier }: ReturnType<typeof mergeBoards>,
  { profile, exported }: ForeignBackup,
): Promise<((earlier: Earlier) => boolean) | undefined> {
  // Whoever carries his own boards knows which he has drawn on. Another name is another drill.
  const { name } = soundProfile(profile)
  const isColleague = !name || name !== session.profile.name
  const isReplaced = ({ isOwn, title, newTitle }: Earlier) => isOwn && (isColleague || title !== newTitle)
  const replacesOwn = earlier.some(isReplaced)
  // Two devices are always behind each other: older versions are wanted from an old file, or one with nothing else.
  const from = changed.length ? Date.parse(String(exported)) : 0
  const isAsked = (one: Earlier) => (replacesOwn ? isReplaced(one) : !one.isOwn && one.since > from)
  const asked = earlier.filter(isAsked)
  if (!asked.length) return () => false

  const [what, question] = replacesOwn
    ? ['cambios', '¿Guardar también lo de aquí, tal como está?']
    : ['una versión más antigua', '¿Añadir también lo antiguo?']
  const wantsBoth = await confirmBox(
    svg`La copia trae ${what} de ${namesOf(asked)}.<small>${question}</small>`,
    [
      { t: 'Solo lo nuevo', v: false },
      { t: 'Las dos versiones', v: true, cls: 'primary' },
    ],
  )
  return typeof wantsBoth === 'boolean' ? earlier => wantsBoth && isAsked(earlier) : undefined
}

/** The stage has a copy of its own. What is unsaved there stays, and is saved beside. */
function followOnStage(changed: readonly Board[], moved: readonly Board[]): void {
  const open = boardContext.board!
  const isMoved = moved.some(({ id }) => id === open.id)
  const shown = changed.find(({ id, updated }) => (isMoved ? updated === open.updated : id === open.id))
  if (shown && !session.dirty) openFromLibrary(shown)
  else if (shown) Object.assign(open, { id: shown.id, ex: shown.ex, exN: shown.exN })
}

function namesOf(boards: readonly { title: string; newTitle?: string }[]): string {
  const names = boards.map(({ title, newTitle = title }) =>
    newTitle === title ? `«${title}»` : `«${title}» (ahora «${newTitle}»)`,
  )
  const several = [...new Set(names)]
  const others = several.splice(3).length
  return new Intl.ListFormat('es').format(others ? [...several, `${others} más`] : several)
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

/** Folders that the library has stay as they are; an empty one may have been deleted here. */
function addFolders(list: unknown, withEmpty: boolean): Promise<boolean> {
  const here = session.folders
  session.folders = [...here, ...soundFolders(list).filter(({ id }) => !findFolder(id))]
  const isFilled = (folder: BoardFolder) => here.includes(folder) || folderBoardCount(folder.id) > 0
  if (!withEmpty) session.folders = session.folders.filter(isFilled)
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
