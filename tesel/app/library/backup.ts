import { svg } from '../../../common/markup.ts'
import { native } from '../../../common/native.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import { isMadeFrom } from '../../model/board.ts'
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
import { boardChildFolders, findFolder, saveBoardFolders, soundFolders } from './folders.ts'
import { normalizeImportedBoard } from './import-board.ts'
import { openFromLibrary } from './library-phases.ts'
import { libraryLoaded } from './loading.ts'
import { type Comparison, compareBoards, mergeBoards, plainTitle, type Versions } from './merge-boards.ts'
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
    const backup: Partial<Record<keyof BoardBackup, unknown>> | null = JSON.parse(text)
    if (backup?.app !== 'velmar-tesel' || !Array.isArray(backup.boards)) throw new Error('No backup.')
    const folders = soundFolders(backup.folders)
    const boards = await soundBoards(backup.boards, folders)
    const keepsBoth = await askForBoth(compareBoards(ownBoards(), boards))
    if (keepsBoth === undefined) return

    const { changed, removed } = mergeBoards(ownBoards(), boards, keepsBoth)
    const isFiled = await takeFolders(folders, changed)
    const isStored = await storeBoards(changed)
    followOnStage(changed, removed)
    if (isStored) await deleteBoards(removed)
    const isKnown = await takeProfile(backup.profile)

    bumpRev()
    const outcome = changed.length ? counted(changed.length, 'pizarra') : 'nada nuevo'
    if (isStored && isFiled && isKnown) showToast(`Copia restaurada: ${outcome}`)
  } catch {
    showToast('Ese archivo no es una copia de VELMAR Tesel.')
  }
}

/** The open board is shown as it is now. What is unsaved there stays, and is saved beside. */
function followOnStage(changed: readonly Board[], removed: readonly Board[]): void {
  const open = boardContext.board!
  const isGone = removed.some(({ id }) => id === open.id)
  const next = changed.find(board => (isGone ? isMadeFrom(board, open) : board.id === open.id))
  if (next && !session.dirty) openFromLibrary(next)
  else if (next) open.folder = next.folder
}

function ownBoards(): Board[] {
  return [...session.saved.values()].filter(isOwn)
}

/** Every device has the examples. One that nobody has drawn on, or added a phase to, gives way. */
function isOwn({ example, ex }: Board): boolean {
  return !example || !!ex
}

/** Where one version was made from the other, the coach says whether both stay; nothing, if he wants no restoring. */
async function askForBoth({ oldHere, oldThere }: Comparison): Promise<boolean | undefined> {
  if (!oldHere.length && !oldThere.length) return true
  const replaced =
    oldHere.length > 0 &&
    svg`<small>La del archivo es posterior, y sustituiría a la tuya: ${namesOf(oldHere)}.</small>`
  const leftOut =
    oldThere.length > 0 &&
    svg`<small>La tuya es posterior, y la del archivo no se añadiría: ${namesOf(oldThere)}.</small>`
  const wantsBoth = await confirmBox(
    svg`Hay dos versiones de lo mismo, una hecha sobre la otra. ¿Guardas solo la última?${replaced}${leftOut}`,
    [
      { t: 'Solo lo último', v: false },
      { t: 'Las dos versiones', v: true, cls: 'primary' },
    ],
  )
  return wantsBoth ?? undefined
}

function namesOf(versions: readonly Versions[]): string {
  const names = versions.map(({ old, last }) => {
    const [before, now] = [old, last].map(({ boards }) => boards[0]!.title) as [string, string]
    return plainTitle(before) === plainTitle(now) ? `«${before}»` : `«${before}» (ahora «${now}»)`
  })
  return new Intl.ListFormat('es').format(names)
}

/** The file's boards, as far as they are sound. One whose folder is gone lies in none. */
async function soundBoards(entries: readonly unknown[], folders: readonly BoardFolder[]): Promise<Board[]> {
  const boards: Board[] = []
  for (const entry of entries) {
    const board = normalizeImportedBoard(entry)
    if (board && !folders.some(({ id }) => id === board.folder)) board.folder = null
    if (board && isOwn(board)) boards.push(board)
    await breathe()
  }
  return boards
}

/** Adds the folders, but for those that are here under that name, and files the boards in them. */
function takeFolders(folders: readonly BoardFolder[], boards: readonly Board[]): Promise<boolean> {
  const places = new Map<string, string>()
  const placeOf = (id: string | null | undefined): string | null => {
    const known = places.get(id!) ?? findFolder(id)?.id
    const folder = folders.find(folder => folder.id === id)
    if (known || !folder) return known ?? null
    places.set(folder.id, folder.id)
    const parent = placeOf(folder.parent)
    const twin = boardChildFolders(parent).find(({ name }) => name === folder.name)
    if (!twin) session.folders.push({ ...folder, ...(parent && { parent }) })
    else places.set(folder.id, twin.id)
    return places.get(folder.id)!
  }
  for (const { id } of folders) placeOf(id)
  for (const board of boards) board.folder = placeOf(board.folder)
  return saveBoardFolders()
}

/** On a device where nobody has said who they are, the file does; not when this library was last backed up. */
async function takeProfile(value: unknown): Promise<boolean> {
  const { name, club, lastBackup } = session.profile
  return !!(name || club) || changeProfile({ ...soundProfile(value), lastBackup })
}

let lastBreath = 0

/** Lets the page answer a finger now and then. */
async function breathe(): Promise<void> {
  if (performance.now() - lastBreath < 50) return
  await new Promise(resolve => setTimeout(resolve))
  lastBreath = performance.now()
}
