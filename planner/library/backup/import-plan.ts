import { startOfText } from '../../../common/text.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { newImportId } from '../../core/base/ids.ts'
import { listOf, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { normalizeBlocks, serializeBlock } from '../../core/blocks/block.ts'
import { type LibraryExercise, normalizeExerciseSummary } from '../../core/exercises/exercise-store.ts'
import {
  type Folder,
  type FolderTree,
  folderAncestry,
  folderOfItem,
  type ListKind,
  MAX_FOLDER_LEVELS,
} from '../../core/folders/folder-tree.ts'
import { type CalendarPlace, normalizePlace, type SavedSession } from '../../core/sessions/session-store.ts'
import { normalizeSessionSummary } from '../../core/sessions/session-summary.ts'
import { addDays, isIsoDate } from '../../core/time/dates.ts'
import { teamNameKey } from '../../core/time/seasons.ts'
import { type FolderPath, pathKey } from '../filing/folder-paths.ts'
import { originOf } from '../filing/session-copies.ts'
import { FOLDER_NAME_LENGTH } from '../folders/folder-rules.ts'
import type {
  BackupEntry,
  BackupExercise,
  BackupFolder,
  BackupSession,
  PerKind,
  PlannerBackup,
} from './backup-file.ts'
import { type ImportDialogue, type OwnItem, type Settled, settler } from './import-clashes.ts'

/** What an import is going to write, decided before the first write. Nothing in the file is trusted. */
export interface ImportPlan {
  readonly newExercises: readonly PlannedExercise[]
  readonly newTrainings: readonly PlannedSession[]
  readonly folders: readonly PlannedFolder[]
  readonly message: string
}

export interface PlannedExercise {
  /** It replaces nothing. */
  readonly isNew: boolean
  readonly summary: LibraryExercise
  readonly body: StoredRecord
}

export interface PlannedSession {
  readonly isNew: boolean
  readonly summary: SavedSession
  readonly blocks: readonly { readonly id: string; readonly data: StoredRecord }[]
  readonly places: readonly CalendarPlace[]
}

export interface PlannedFolder {
  readonly w: ListKind
  readonly path: FolderPath
  readonly items: readonly string[]
  /** The profile's folders that the path may mean. */
  readonly ownFolderIds: readonly string[]
}

/** What the profile has already. */
interface Existing extends PerKind<readonly OwnItem[]> {
  readonly places: readonly CalendarPlace[]
  readonly folders: FolderTree
  /** Ids that are in use, also in the trash; `undefined` if the server couldn't be asked. */
  readonly ids: ReadonlySet<string> | undefined
  /** Whether the profile's item has the same content as the file's. */
  hasSameContent(entry: BackupEntry, own: OwnItem): Promise<boolean>
  /** Reads the items again, as another device may have changed them. */
  readItems(): Promise<PerKind<readonly OwnItem[]>>
}

export async function planBackupImport(
  backup: PlannerBackup,
  existing: Existing,
  dialogue: ImportDialogue,
): Promise<ImportPlan> {
  const makeId = idMaker(existing.ids)
  const fileFolders = (['tr', 'ex'] as const).flatMap(w => {
    const findPath = pathFinder(existing.folders, w)
    return backup.folders[w].map(folder => plannedFolder(w, folder, findPath))
  })
  const fileIds = new Set([...backup.trainings, ...backup.exercises].map(({ id }) => id))
  const origins = new Map(existing.tr.map(own => [own.id, originOf(own)]))
  /** Whether the session `tid` is a copy that was made since the backup, and may have taken over days of `id`. */
  const isCopySince = (tid: string, id: string) =>
    !fileIds.has(tid) && origins.has(tid) && origins.get(tid) === origins.get(id)
  const daysOf = (id: string) => existing.places.filter(({ tid }) => tid === id || isCopySince(tid, id))
  /** Whether the profile's item has the content, the folder and all days that the file gives it. */
  const isSame = async (kind: ListKind, entry: BackupEntry, own: OwnItem) => {
    const home = fileFolders.find(({ w, items }) => w === kind && items.includes(entry.id))
    const isFiled = !home || home.ownFolderIds.includes(folderOfItem(existing.folders, kind, own.id))
    const isPlanned = !missingPlaces({ entry, id: own.id }, daysOf(own.id)).length
    return isFiled && isPlanned && existing.hasSameContent(entry, own)
  }
  const settle = settler(dialogue, isSame, makeId)
  const wantedExercises = await settle('ex', backup.exercises, existing.ex)
  const wantedSessions = await settle('tr', backup.trainings, existing.tr)
  const isReplacing = [...wantedExercises, ...wantedSessions].some(({ act }) => act === 'replace')
  const latest = isReplacing ? await existing.readItems() : existing
  const exercises = keepChanged(wantedExercises, latest.ex)
  const sessions = keepChanged(wantedSessions, latest.tr)

  const [comingExercises, comingSessions] = [exercises.filter(isImported), sessions.filter(isImported)]
  // Links may lead to items that the profile had already; the file's folders take in imported items only.
  const links = { ex: localIds(exercises), tr: localIds(sessions) }
  const imported = { ex: localIds(comingExercises), tr: localIds(comingSessions) }
  /**
   * Whether an item keeps its place in "Mi orden": only if the profile hasn't ordered any of its own. Items of the same file
   * don't count, since an interrupted import may have left them.
   */
  const keepsPosition = ({ act }: Settled<BackupEntry>, own: readonly OwnItem[]) =>
    act === 'add' && !own.some(({ id, mo }) => mo !== undefined && !fileIds.has(id))
  const newExercises = comingExercises.map(exercise =>
    plannedExercise(exercise, keepsPosition(exercise, existing.ex)),
  )
  const newTrainings = comingSessions.map(session => ({
    ...plannedSession(session, links, makeId, keepsPosition(session, existing.tr)),
    places: missingPlaces(session, daysOf(session.id)).map(place => ({ ...place, id: makeId('p') })),
  }))
  const folders = fileFolders.map(folder => ({
    ...folder,
    items: folder.items.flatMap(id => imported[folder.w].get(id) ?? []),
  }))
  const plan = { newExercises, newTrainings, folders }
  return { ...plan, message: importMessage(plan, [...exercises, ...sessions], existing.folders) }
}

/** What came, what stayed as it was, and which teams are switched off and hide some of it. */
function importMessage(
  { newExercises, newTrainings, folders }: Omit<ImportPlan, 'message'>,
  items: readonly Settled<BackupEntry>[],
  tree: FolderTree,
): string {
  const missing = folders.filter(({ ownFolderIds }) => !ownFolderIds.length)
  const countOf = (act: string) => items.filter(item => item.act === act).length
  const extras = [
    [countOf('same'), countOf('same') === 1 ? 'ya estaba' : 'ya estaban'],
    [countOf('skip'), 'omitidos'],
    [countOf('replace'), 'reemplazados'],
    [new Set(missing.map(({ w, path }) => w + pathKey(path))).size, 'carpetas nuevas'],
  ].flatMap(([count, what]) => (count ? ` · ${count} ${what}` : []))
  const came = `Importado: ${newTrainings.length} entrenamientos y ${newExercises.length} ejercicios${extras.join('')}.`

  const changed = items.flatMap(({ act, name }) => (act === 'changed' ? name : []))
  const kept = changed.length ? ` Sin tocar, porque ha cambiado mientras tanto: ${changed.join(', ')}.` : ''

  const days = newTrainings.flatMap(({ places }) => places)
  const filled = folders.filter(({ w, items }) => w === 'tr' && items.length)
  const homes = items.flatMap(({ id }) => folderAncestry(tree, 'tr', folderOfItem(tree, 'tr', id))[0] ?? [])
  const folderNames = [...filled.map(({ path }) => path[0]!), ...homes].map(({ name }) => name)
  const unseen = [...new Set([...days.map(({ team }) => team), ...folderNames])]
    .filter(team => tree.hidden?.has(teamNameKey(team)))
    .map(team => ` «${team}» está apagado: enciéndelo en «Equipos y horarios» para ver lo importado.`)
  return came + kept + unseen.join('')
}

/** An id that is safe in a document's path. */
const SAFE_ID = /^[A-Za-z0-9][\w-]{0,79}$/

type MakeId = (kind: string, wanted?: string) => string

/**
 * An item keeps its id from the file, by which others link to it, unless that id is in use or the server can't be asked. New
 * ids are compared with each other, too: thousands are made within a few milliseconds.
 */
function idMaker(inUse: ReadonlySet<string> | undefined): MakeId {
  const made = new Set<string>()
  return (kind, wanted = '') => {
    const isFree = SAFE_ID.test(wanted) && inUse && !inUse.has(wanted)
    let id = isFree ? wanted : newImportId(kind)
    while (made.has(id)) id = newImportId(kind)
    made.add(id)
    return id
  }
}

function isImported({ act }: Settled<unknown>): boolean {
  return act === 'add' || act === 'replace'
}

/** The items' ids in this profile, by their ids in the file. */
function localIds(items: readonly Settled<BackupEntry>[]): Map<string, string> {
  return new Map(items.map(({ entry, id }) => [entry.id, id]))
}

/** An item that another device has changed since the question isn't replaced: the coach only gave up the older version. */
function keepChanged<Entry>(items: readonly Settled<Entry>[], latest: readonly OwnItem[]): Settled<Entry>[] {
  const isChanged = ({ id, savedAt }: Settled<Entry>) =>
    latest.find(item => item.id === id)?.savedAt !== savedAt
  return items.map(item => (item.act === 'replace' && isChanged(item) ? { ...item, act: 'changed' } : item))
}

/** The exercise's place in "Mi orden", `mo`, is left out unless it is to be kept. */
function plannedExercise(
  { entry, act, id, name }: Settled<BackupExercise>,
  keepsPosition: boolean,
): PlannedExercise {
  const { delAt, mo, ...summary } = normalizeExerciseSummary(entry.ex)
  const [body] = normalizeBlocks([{ id, data: entry.exb }])
  return {
    isNew: act === 'add',
    summary: { ...summary, id, name, ...(keepsPosition && { mo }) },
    body: serializeBlock({ ...body!, name }, 0),
  }
}

function plannedSession(
  { entry, act, id, name }: Settled<BackupSession>,
  links: PerKind<ReadonlyMap<string, string>>,
  makeId: MakeId,
  keepsPosition: boolean,
): Omit<PlannedSession, 'places'> {
  const { cal, tcopy, ...meta } = entry.meta
  const { delAt, mo, ...summary } = normalizeSessionSummary(meta)
  // A copy for another team stays linked to its original.
  const original = textOf(tcopy)
  const used = new Set<string>()
  const blocks = normalizeBlocks(entry.blocks).map((block, position) => {
    const blockId = SAFE_ID.test(block.id) && !used.has(block.id) ? block.id : makeId('b')
    used.add(blockId)
    // Without a link, the next save would bring back an exercise that was deleted from the library.
    const xid = block.xid && (links.ex.get(block.xid) ?? makeId('x'))
    return { id: blockId, data: serializeBlock({ ...block, xid }, position) }
  })
  return {
    isNew: act === 'add',
    summary: {
      ...summary,
      ...{ id, name, title: name, count: blocks.length, ...(keepsPosition && { mo }) },
      tcopy: (links.tr.get(original) ?? original) || undefined,
    },
    blocks,
  }
}

/** The days that a session has in the file but not in this profile. They have no ids yet. */
function missingPlaces(
  { entry, id: tid }: Pick<Settled<BackupEntry>, 'entry' | 'id'>,
  own: readonly CalendarPlace[],
): CalendarPlace[] {
  const places = ('meta' in entry ? listOf(entry.meta.cal) : [])
    .map(day => ({ ...normalizePlace('', day), tid }))
    .filter(place => isRealDay(place.date) && !own.some(other => isSameDay(place, other)))
  // A session may fill several slots of one day, but each only once.
  return places.filter(
    (place, at) => !places.slice(0, at).some(other => isSameDay(place, other) && place.sj === other.sj),
  )
}

function isSameDay(one: CalendarPlace, other: CalendarPlace): boolean {
  return one.date === other.date && one.team === other.team
}

/** Refuses dates like 30 February: the calendar never shows them, so a session could not be taken off such a day. */
function isRealDay(date: string): boolean {
  return isIsoDate(date) && addDays(date, 0) === date
}

/** A folder of the file; its `items` still have the ids of the file. */
function plannedFolder(
  w: ListKind,
  { name, path, items, ...marks }: BackupFolder,
  findPath: ReturnType<typeof pathFinder>,
): PlannedFolder {
  const steps = (path?.length ? path : [name])
    .slice(0, MAX_FOLDER_LEVELS)
    .map(name => ({ name: startOfText(name, FOLDER_NAME_LENGTH) }))
  const marked = [...steps.slice(0, -1), { ...marks, ...steps.at(-1)! }]
  return { w, path: marked, items, ownFolderIds: findPath(marked).map(({ id }) => id) }
}

/** Finds the folders that a path may mean: several can have the same path. */
export function pathFinder(tree: FolderTree, w: ListKind): (path: FolderPath) => readonly Folder[] {
  const found = groupBy(tree.fd[w], folder => pathKey(folderAncestry(tree, w, folder.id)))
  return path => {
    const named = found.get(pathKey(path)) ?? []
    const alike = named.filter(folder => folder.auto === path.at(-1)!.auto)
    return alike.length ? alike : named
  }
}
