import { eachOf, nextTask, taskQueue } from '../../core/base/pace.ts'
import { recordOf, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { CloudError } from '../../core/cloud/cloud-error.ts'
import type { CloudStore, CollectionSnapshot, DocSnapshot } from '../../core/cloud/store.ts'
import { exerciseStore, getExerciseStore } from '../../core/exercises/exercise-store.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import { readFolderTree } from '../../core/folders/folder-tree.ts'
import { readSessionBlocks } from '../../core/sessions/session-blocks.ts'
import {
  type CalendarPlace,
  getSessionStore,
  normalizePlace,
  sessionStore,
} from '../../core/sessions/session-store.ts'
import { reloadLists } from '../../core/shown-tree.ts'
import { teamDocPath } from '../../core/teams/team-docs.ts'
import { mergedTeams } from '../../core/teams/team-lists.ts'
import { normalizeOwnTeamList } from '../../core/teams/team-model.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { listsPath, readListsDoc } from '../../core/trees/lists-doc.ts'
import {
  type BackupEntry,
  type BackupTeam,
  backupBlob,
  exportFolders,
  folderCount,
  type PerKind,
  type PlannerBackup,
  packEntry,
} from './backup-file.ts'

/** A finished file, and how much it holds. */
export interface BackupFile {
  readonly blob: Blob
  readonly profile: string
  readonly sessions: number
  readonly exercises: number
  readonly folders: number
}

export const TOO_LARGE = 'Esta copia pesa más de 400 MB y no se puede guardar desde la app.'

/** Backs up the chosen items of the shown profile, with the exercises that their blocks link and the folders they lie in. */
export async function backUpSelection(
  store: CloudStore,
  tree: string,
  profile: string,
  chosen: PerKind<ReadonlySet<string>>,
): Promise<BackupFile> {
  // A selection made while items were still arriving would leave those out.
  assertComplete(tree)
  const library = await shownLibrary(store, tree, profile)
  const folders = getFolderStore()
  return writeBackup(library, chosen, written => {
    const isAll =
      written.tr.length === library.sessions.length && written.ex.length === library.exercises.length
    return exportFolders(folders, written, isAll)
  })
}

/** The same without folders. */
export async function backUpItems(
  store: CloudStore,
  tree: string,
  profile: string,
  chosen: PerKind<ReadonlySet<string>>,
): Promise<BackupFile> {
  return writeBackup(await shownLibrary(store, tree, profile), chosen, () => ({ tr: [], ex: [] }))
}

/** Backs up a profile before its data are deleted: from the server, as the device's copy may be old or empty. */
export async function readProfileBackup(
  store: CloudStore,
  tree: string,
  profile: string,
): Promise<BackupFile> {
  const read = (path: string) => store.doc(tree).collection(path).getToldByServer()
  const [sessions, exercises, places, lists, teams] = await Promise.all([
    read('saved'),
    read('ex'),
    read('cal'),
    store.doc(listsPath(tree)).getToldByServer(),
    store.doc(teamDocPath(tree, 'equipos')).getToldByServer(),
  ])
  const library: Library = {
    profile,
    sessions: liveItems(sessions),
    exercises: liveItems(exercises),
    places: places.docs.map(doc => normalizePlace(doc.id, doc.data())),
    lists: recordOf(lists.data()),
    teams: mergedTeams(normalizeOwnTeamList(teams.data())),
    readBlocks: id => store.doc(`${tree}/saved/${id}`).collection('blocks').getToldByServer(),
    readBody: id => store.doc(`${tree}/exb/${id}`).getToldByServer(),
  }
  const all = { tr: new Set(idsOf(library.sessions)), ex: new Set(idsOf(library.exercises)) }
  return writeBackup(library, all, written => exportFolders(readFolderTree(library.lists), written, true))
}

const READS_AT_ONCE = 4

/** The data from which a backup is written. */
interface Library {
  readonly profile: string
  /** The summaries of all items that aren't in the trash. */
  readonly sessions: readonly Item[]
  readonly exercises: readonly Item[]
  readonly places: readonly CalendarPlace[]
  readonly lists: StoredRecord
  readonly teams: readonly BackupTeam[]
  readBlocks(sessionId: string): Promise<CollectionSnapshot>
  readBody(exerciseId: string): Promise<DocSnapshot>
}

interface Item {
  readonly id: string
}

/** Fails while items are still arriving: a file without them would pass for a complete one. */
export function assertComplete(tree: string): void {
  for (const list of [sessionStore, exerciseStore]) {
    list.assertWritable(tree)
    if (list.getState().isUnread) throw new CloudError('velmar/offline-no-data')
  }
}

async function shownLibrary(store: CloudStore, tree: string, profile: string): Promise<Library> {
  await reloadLists(store)
  // After a start, the exercises are read last: they may not be there yet.
  if (!exerciseStore.getState().loaded) await exerciseStore.load(tree, store)
  assertComplete(tree)
  const { saved, places } = getSessionStore()
  return {
    profile,
    sessions: saved,
    exercises: getExerciseStore().exs,
    places,
    lists: await readListsDoc(store, tree).catch(() => ({})),
    teams: allTeams(),
    readBlocks: id => readSessionBlocks(store, tree, id),
    readBody: id => store.doc(`${tree}/exb/${id}`).get(),
  }
}

function liveItems({ docs }: CollectionSnapshot): Item[] {
  return docs.filter(doc => !recordOf(doc.data()).delAt).map(doc => ({ ...recordOf(doc.data()), id: doc.id }))
}

function idsOf(items: readonly Item[]): string[] {
  return items.map(item => item.id)
}

async function writeBackup(
  library: Library,
  chosen: PerKind<ReadonlySet<string>>,
  foldersOf: (written: PerKind<readonly string[]>) => PlannerBackup['folders'],
): Promise<BackupFile> {
  const wantedExercises = new Set(chosen.ex)
  const sessions = await packEach(library.sessions, chosen.tr, async ({ id, ...summary }) => {
    const blocks = (await library.readBlocks(id)).docs.map(doc => ({ id: doc.id, data: doc.data() }))
    for (const { data } of blocks) wantedExercises.add(textOf(recordOf(data).xid))
    const cal = library.places.filter(place => place.tid === id).map(({ id, tid, ...day }) => day)
    return { id, meta: { ...summary, cal: cal.length ? cal : undefined }, blocks }
  })
  const exercises = await packEach(library.exercises, wantedExercises, async ({ id, ...ex }) => {
    const body = await library.readBody(id)
    return body.exists ? { id, ex, exb: recordOf(body.data()) } : undefined
  })

  const { profile } = library
  const { cats = [], mats = [], subs = {}, matsF = [] } = library.lists
  const teams = library.teams.map(({ id, of, n }) => ({ id, of, n }))
  const folders = foldersOf({ tr: [...sessions.keys()], ex: [...exercises.keys()] })
  const entries = { trainings: [...sessions.values()], exercises: [...exercises.values()] }
  return {
    blob: backupBlob({ profile, ...entries, lists: { cats, mats, subs, matsF }, teams, folders }),
    profile,
    sessions: sessions.size,
    exercises: exercises.size,
    folders: folderCount(folders),
  }
}

/** The entries of the wanted items by their ids, in the items' order. */
async function packEach(
  items: readonly Item[],
  wanted: ReadonlySet<string>,
  read: (item: Item) => Promise<BackupEntry | undefined>,
): Promise<Map<string, Blob>> {
  const listed = items.filter(item => wanted.has(item.id))
  const entries = new Map(listed.map(item => [item.id, new Blob()]))
  const inTurn = taskQueue()
  await eachOf(listed, READS_AT_ONCE, async item => {
    const entry = await read(item)
    // Packing an entry of megabytes blocks the page: let it react to the user before each.
    await inTurn(nextTask)
    if (entry) entries.set(item.id, packEntry(entry))
    else entries.delete(item.id)
  })
  return entries
}
