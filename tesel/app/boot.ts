import { askForLastingStorage } from '../../common/lasting-storage.ts'
import { openBoard } from '../editor/commands/open-board.ts'
import { migrateBoardView, newBoard } from '../model/board.ts'
import { type BoardDraft, markDirty, readDraft, saveDraft } from '../model/draft.ts'
import { session } from '../model/session.ts'
import { boardStore } from '../model/store.ts'
import type { Board } from '../model/types.ts'
import { duplicateOf, savedSince } from './library/copy-board.ts'
import { examplesFolderId, saveBoardFolders, validFolders } from './library/folders.ts'
import { trackLoading } from './library/loading.ts'
import { sampleBoards } from './library/samples.ts'
import { validProfile } from './valid-profile.ts'

let booting: Promise<void> | undefined

/** Opens the first board; further calls do nothing more. The library may load for longer: see `libraryLoaded`. */
export function bootOnce(): Promise<void> {
  booting ??= boot()
  return booting
}

/** Each stands for a change to the stored boards that is made only once on a device. Afterwards, this mark is stored. */
const MARKS = ['seeded', 'mig-verde', 'thumb-v2', 'carpetas-ini']

/** Inside the planner there is nothing to load: the planner sends the board. */
async function boot(): Promise<void> {
  if (session.embed) return openBoard(newBoard())
  await boardStore.open()
  askForLastingStorage(true)
  Object.assign(session.profile, validProfile(await boardStore.get('profile')))

  // Hundreds of boards take long to read: the draft opens before them, unless a change of `MARKS` is still due.
  const marks = await Promise.all(MARKS.map(mark => boardStore.get(mark)))
  const draft = marks.every(Boolean) && (await readDraftToOpen())
  const loading = trackLoading(loadLibrary())
  if (draft && openAsLeft(draft)) return
  await loading
  const first = session.saved.get('ej-blocaje') ?? [...session.saved.values()][0]
  // The draft is read after the library, as `loadLibrary` may have converted it.
  const others = [await readDraftToOpen(), first && { board: first, dirty: false }]
  if (!others.some(other => other && openAsLeft(other))) openBoard(newBoard())
}

/**
 * Returns the draft, unless another window has saved the same board since. Then it returns what that window has saved or, if
 * the draft has unsaved changes, a copy of the draft under a new id.
 */
async function readDraftToOpen(): Promise<BoardDraft | undefined> {
  const draft = await readDraft()
  const saved = draft && (await savedSince(draft.board))
  if (!saved) return draft
  return draft.dirty ? { board: duplicateOf(draft.board), dirty: true } : { board: saved, dirty: false }
}

/** Opens a board as it was left. Returns false if that fails: an error here would stop the app at every start. */
function openAsLeft({ board, dirty }: BoardDraft): boolean {
  try {
    openBoard(board)
  } catch {
    return false
  }
  if (dirty) {
    // `openBoard` has marked the board and its draft as saved, which they are not.
    markDirty()
    void saveDraft()
  }
  return true
}

/** Reads the boards and folders on this device, and converts those of earlier versions. */
export async function loadLibrary(): Promise<void> {
  const boards = await readBoards()
  const changed = new Set<Board>()
  const done = [
    await once('mig-verde', () => recolour(boards, changed)),
    await once('thumb-v2', () => {
      for (const board of boards) if (board.thumb) changed.add(dropThumb(board))
    }),
  ]
  for (const board of boards) if (migrateSafely(board)) changed.add(dropThumb(board))

  session.folders = validFolders(await boardStore.get('folders'))
  // Folders that could not be read may be there all the same, and must not be written over.
  if (!boardStore.readFailed) done.push(await once('carpetas-ini', () => fileExamples(boards, changed)))

  for (const board of changed) await boardStore.put(board)
  for (const mark of done) if (mark && !boardStore.readFailed) void boardStore.set(mark, true)
  session.saved = new Map(boards.map(board => [board.id, board]))
}

/** The stored boards; on a new device the samples, which don't come back once they are deleted. */
async function readBoards(): Promise<Board[]> {
  const boards = await boardStore.all()
  if (boards.length || boardStore.readFailed || (await boardStore.get('seeded'))) return boards
  const samples = sampleBoards()
  for (const board of samples) await boardStore.put(board)
  void boardStore.set('seeded', true)
  return samples
}

/** Makes a change unless its mark is stored. Returns the mark, to be stored once the changed boards are. */
async function once(mark: string, change: () => void | Promise<void>): Promise<string | undefined> {
  if (await boardStore.get(mark)) return
  await change()
  return mark
}

/** Colours of the first version, and what took their place. */
const LEGACY_COLOR_MAP: ReadonlyMap<string, string> = new Map([
  ['#2577D9', '#FFFFFF'],
  ['#4696FF', '#F2C230'],
  ['#10284A', '#1E2A22'],
])

async function recolour(boards: readonly Board[], changed: Set<Board>): Promise<void> {
  for (const board of boards) if (recolourItems(board)) changed.add(dropThumb(board))
  const draft = await readDraft()
  if (!draft || !recolourItems(draft.board)) return
  dropThumb(draft.board)
  await boardStore.set('draft', draft)
}

function recolourItems({ items }: Board): boolean {
  let changed = false
  for (const item of items) {
    const color = 'color' in item && LEGACY_COLOR_MAP.get(item.color)
    if (!color) continue
    item.color = color
    changed = true
  }
  return changed
}

/** One board that can't be brought up to date must not keep the others from opening: it stays as it is. */
function migrateSafely(board: Board): boolean {
  try {
    return migrateBoardView(board)
  } catch {
    return false
  }
}

/** The examples get a folder of their own, before all others. */
async function fileExamples(boards: readonly Board[], changed: Set<Board>): Promise<void> {
  if (!session.folders.some(({ id }) => id === examplesFolderId))
    session.folders.unshift({ id: examplesFolderId, name: 'Ejemplos', created: Date.now() })
  for (const board of boards) {
    if (board.folder || !(board.example || board.id.startsWith('ej-'))) continue
    board.folder = examplesFolderId
    changed.add(board)
  }
  await saveBoardFolders()
}

/** Deletes the thumbnail of a board that looks different now; a new one is painted after the start. */
function dropThumb(board: Board): Board {
  delete board.thumb
  return board
}
