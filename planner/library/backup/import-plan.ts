import { foldText, startOfText } from '../../../common/text.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { newImportId } from '../../core/base/ids.ts'
import { listOf, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { numberedName, sameName } from '../../core/base/text.ts'
import { normalizeBlocks, serializeBlock } from '../../core/blocks/block.ts'
import { type LibraryExercise, normalizeExerciseSummary } from '../../core/exercises/exercise-store.ts'
import {
  type Folder,
  type FolderKind,
  type FolderTree,
  folderAncestry,
  MAX_FOLDER_LEVELS,
} from '../../core/folders/folder-tree.ts'
import { type CalendarPlace, normalizePlace, type SavedSession } from '../../core/sessions/session-store.ts'
import { normalizeSessionSummary } from '../../core/sessions/session-summary.ts'
import { addDays, isIsoDate } from '../../core/time/dates.ts'
import { teamNameKey } from '../../core/time/seasons.ts'
import { type FolderPath, pathKey } from '../filing/folder-paths.ts'
import type {
  BackupEntry,
  BackupExercise,
  BackupFolder,
  BackupSession,
  PerKind,
  PlannerBackup,
} from './backup-file.ts'

/** What an import is going to write, decided before the first write. Nothing in the file is trusted. */
export interface ImportPlan {
  readonly newExercises: readonly PlannedExercise[]
  readonly newTrainings: readonly PlannedSession[]
  readonly folders: readonly PlannedFolder[]
  readonly message: string
}

export interface PlannedExercise {
  /** It replaces nothing that is here, nor in the trash. */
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
  readonly w: FolderKind
  readonly path: FolderPath
  readonly items: readonly string[]
}

/** What becomes of an item that is another one in the file than here; with `all`, of every later one too. */
export interface ClashAnswer {
  readonly act: 'both' | 'replace' | 'skip'
  readonly all: boolean
}

export interface Clash {
  readonly kind: FolderKind
  /** The profile's own. */
  readonly own: { readonly id: string; readonly name: string }
  /** How many more of its kind may have to be asked about. */
  readonly others: number
}

export interface ImportDialogue {
  ask(clash: Clash): Promise<ClashAnswer>
  progress(text: string): void
}

/** What the profile has already. */
interface Existing extends PerKind<readonly Item[]> {
  readonly trash: PerKind<readonly Item[]>
  readonly places: readonly CalendarPlace[]
  readonly folders: FolderTree
  /** Ids that are in use, those of the trash too; absent when the server hasn't said. */
  readonly ids: ReadonlySet<string> | undefined
  /** Whether that item of the profile says what the one of the file says. */
  isSame(entry: BackupEntry, id: string): Promise<boolean>
  /** The items as they are by now. */
  readItems(): Promise<PerKind<readonly Item[]>>
}

interface Item {
  readonly id: string
  readonly name: string
  readonly savedAt: number
}

interface WantedItem<Entry> extends Item {
  readonly entry: Entry
}

/** What an item of the file becomes here. */
interface Settled<Entry> {
  readonly entry: Entry
  readonly act: ClashAnswer['act'] | 'same' | 'changed'
  readonly isNew: boolean
  readonly id: string
  readonly name: string
  /** It is here already, or in the trash, in some version. */
  readonly isKnown: boolean
}

export async function planBackupImport(
  backup: PlannerBackup,
  existing: Existing,
  dialogue: ImportDialogue,
): Promise<ImportPlan> {
  const makeId = idMaker(existing.ids)
  const settle = settler(existing, dialogue, makeId)
  const wantedExercises = await settle('ex', backup.exercises.map(wantedExercise))
  const wantedSessions = await settle('tr', backup.trainings.map(wantedSession))
  const isReplacing = [...wantedExercises, ...wantedSessions].some(({ act }) => act === 'replace')
  const byNow = isReplacing ? await existing.readItems() : existing
  const exercises = keepChanged(wantedExercises, existing.ex, byNow.ex)
  const sessions = keepChanged(wantedSessions, existing.tr, byNow.tr)

  const [comingExercises, comingSessions] = [exercises.filter(comes), sessions.filter(comes)]
  const imported = { ex: localIds(comingExercises), tr: localIds(comingSessions) }
  // Blocks link an exercise that was here already, too, but no folder takes that in.
  const links = localIds(exercises)
  const newExercises = comingExercises.map(plannedExercise)
  const newTrainings = comingSessions.map(session => ({
    ...plannedSession(session, imported.tr, links, makeId),
    places: missingPlaces(session, existing.places).map(place => ({ ...place, id: makeId('p') })),
  }))

  const folders = (['tr', 'ex'] as const).flatMap(w =>
    backup.folders[w].map(folder => plannedFolder(w, folder, imported[w])),
  )
  const plan = { newExercises, newTrainings, folders }
  return { ...plan, message: importMessage(plan, [...exercises, ...sessions], existing.folders) }
}

/** What came, what stayed as it was, and what isn't seen yet. */
function importMessage(
  { newExercises, newTrainings, folders }: Omit<ImportPlan, 'message'>,
  items: readonly Settled<BackupEntry>[],
  here: FolderTree,
): string {
  const foldersAt = { tr: pathFinder(here, 'tr'), ex: pathFinder(here, 'ex') }
  const missing = folders.filter(({ w, path }) => !foldersAt[w](path).length)
  const places = newTrainings.flatMap(session => session.places)
  const countOf = (act: string) => items.filter(item => item.act === act).length
  const extras = [
    [places.length, `${places.length === 1 ? 'día' : 'días'} en el calendario`],
    [countOf('same'), 'ya estaban'],
    [countOf('skip'), 'omitidos'],
    [countOf('replace'), 'reemplazados'],
    [new Set(missing.map(({ w, path }) => w + pathKey(path))).size, 'carpetas nuevas'],
  ].flatMap(([count, what]) => (count ? ` · ${count} ${what}` : []))
  const came = `Importado: ${newTrainings.length} entrenamientos y ${newExercises.length} ejercicios${extras.join('')}.`

  const changed = items.flatMap(({ act, name }) => (act === 'changed' ? name : []))
  const kept = changed.length
    ? ` Ha cambiado mientras tanto y se queda como está: ${changed.join(', ')}.`
    : ''

  const filled = folders.filter(({ w, items }) => w === 'tr' && items.length)
  const teams = new Set([...places.map(({ team }) => team), ...filled.map(({ path }) => path[0]!.name)])
  const unseen = [...teams]
    .filter(team => here.hidden?.has(teamNameKey(team)))
    .map(team => ` Lo de «${team}» no se ve hasta que enciendas ese equipo en «Equipos y horarios».`)
  return came + kept + unseen.join('')
}

/** What may stand in a document's path. */
const SAFE_ID = /^[A-Za-z0-9][\w-]{0,79}$/

type MakeId = (kind: string, wanted?: string) => string

/**
 * An item keeps the id that it has in the file, by which the next import knows it, unless that may be in use. Thousands of
 * new ones are made within a few milliseconds, too many to leave to chance.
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

function comes({ act }: Settled<unknown>): boolean {
  return act === 'both' || act === 'replace'
}

/** By those of the file. */
function localIds(items: readonly Settled<BackupEntry>[]): Map<string, string> {
  return new Map(items.map(({ entry, id }) => [entry.id, id]))
}

function wantedExercise(entry: BackupExercise) {
  const { name, savedAt } = normalizeExerciseSummary(entry.ex)
  return { id: entry.id, name: name.trim() || 'Ejercicio', savedAt, entry }
}

function wantedSession(entry: BackupSession) {
  const { name, title, savedAt } = normalizeSessionSummary(entry.meta)
  return { id: entry.id, name: name.trim() || title.trim() || 'Entrenamiento', savedAt, entry }
}

/**
 * What is here as it is in the file stays, on the days that it has by now. What has the same id but was changed is asked
 * about. Anything else comes, under a name that is free: two things with one name are still two. It leaves the trash for that,
 * so that the next import knows it.
 */
function settler(existing: Existing, { ask, progress }: ImportDialogue, makeId: MakeId) {
  let answer: ClashAnswer | undefined

  return async <Entry extends BackupEntry>(kind: FolderKind, items: readonly WantedItem<Entry>[]) => {
    const here = existing[kind]
    const named = groupBy(here, nameWithoutNumber)
    const taken = new Set([...here, ...items].map(({ name }) => foldText(name)))
    const fileIds = new Set(items.map(({ id }) => id))
    // Whoever was asked about an exercise has given up no session yet.
    if (answer?.act === 'replace') answer = undefined

    const ownOf = (item: Item) => here.find(({ id }) => id === item.id)
    const isUntouched = (item: Item) => item.savedAt > 0 && ownOf(item)?.savedAt === item.savedAt

    async function settle(item: WantedItem<Entry>, at: number): Promise<Settled<Entry>> {
      const { entry } = item
      const own = ownOf(item)
      const known = { entry, isNew: false, isKnown: true }
      const namesakes: readonly Item[] = named.get(nameWithoutNumber(item)) ?? []
      // An import may have given it another id. A copy for another day is another one.
      const hasItsDays = ({ id }: Item) =>
        !('meta' in entry) || !missingPlaces({ entry, id, isKnown: true }, existing.places).length
      const strangers = namesakes.filter(other => !fileIds.has(other.id) && hasItsDays(other))
      for (const other of own ? [own, ...strangers] : strangers) {
        if ((other === own && isUntouched(item)) || (await existing.isSame(entry, other.id)))
          return { ...known, act: 'same', id: other.id, name: other.name }
      }

      if (own && !answer?.all) {
        const others = items.slice(at + 1).filter(item => ownOf(item) && !isUntouched(item)).length
        answer = await ask({ kind, own, others })
      }
      const act = own && answer ? answer.act : 'both'
      if (own && act === 'skip') return { ...known, act, id: own.id, name: own.name }
      const trashed = existing.trash[kind].find(({ id }) => id === item.id)
      const isRestored = trashed && (await existing.isSame(entry, trashed.id))
      const replaced = act === 'replace' ? own : isRestored ? trashed : undefined
      const isTaken = namesakes.some(other => other !== replaced && sameName(other.name, item.name))
      const name = isTaken ? numberedName(item.name, name => taken.has(foldText(name))) : item.name
      taken.add(foldText(name))
      const id = replaced?.id ?? makeId(kind === 'ex' ? 'x' : 't', item.id)
      return { entry, act, isNew: !replaced, id, name, isKnown: !!(own ?? trashed) }
    }

    const settled: Settled<Entry>[] = []
    for (const [at, item] of items.entries()) {
      progress(`${kind === 'ex' ? 'Ejercicios' : 'Entrenamientos'} ${at + 1} de ${items.length}`)
      settled.push(await settle(item, at))
    }
    return settled
  }
}

/** What another device has changed while a question stood open isn't what the coach gave up. */
function keepChanged<Entry>(
  items: readonly Settled<Entry>[],
  seen: readonly Item[],
  byNow: readonly Item[],
): Settled<Entry>[] {
  const isChanged = (id: string) => {
    const [before, now] = [seen, byNow].map(list => list.find(item => item.id === id)?.savedAt)
    return before !== now
  }
  return items.map(item =>
    item.act === 'replace' && isChanged(item.id) ? { ...item, act: 'changed' } : item,
  )
}

function nameWithoutNumber({ name }: Item): string {
  return foldText(name.replace(/\s*\(\d+\)\s*$/, ''))
}

function plannedExercise({ entry, isNew, id, name }: Settled<BackupExercise>): PlannedExercise {
  const { delAt, mo, ...summary } = normalizeExerciseSummary(entry.ex)
  const [body] = normalizeBlocks([{ id, data: entry.exb }])
  return { isNew, summary: { ...summary, id, name }, body: serializeBlock({ ...body!, name }, 0) }
}

function plannedSession(
  { entry, isNew, id, name }: Settled<BackupSession>,
  imported: ReadonlyMap<string, string>,
  links: ReadonlyMap<string, string>,
  makeId: MakeId,
): Omit<PlannedSession, 'places'> {
  const { cal, tcopy, ...meta } = entry.meta
  const { delAt, mo, ...summary } = normalizeSessionSummary(meta)
  // Copies for other teams go on to know what they are copies of.
  const original = textOf(tcopy)
  const used = new Set<string>()
  const blocks = normalizeBlocks(entry.blocks).map((block, position) => {
    const blockId = SAFE_ID.test(block.id) && !used.has(block.id) ? block.id : makeId('b')
    used.add(blockId)
    return {
      id: blockId,
      data: serializeBlock({ ...block, xid: block.xid && links.get(block.xid) }, position),
    }
  })
  return {
    isNew,
    summary: {
      ...summary,
      ...{ id, name, title: name, count: blocks.length },
      tcopy: (imported.get(original) ?? original) || undefined,
    },
    blocks,
  }
}

/** The days that the session has in the file, without ids. One that is known comes back only on days that are free. */
function missingPlaces(
  { entry, id, isKnown }: Pick<Settled<BackupSession>, 'entry' | 'id' | 'isKnown'>,
  existing: readonly CalendarPlace[],
): CalendarPlace[] {
  const isPlanned = (place: CalendarPlace) =>
    existing.some(other => isSameDay(place, other) && (isKnown || other.tid === id))
  const places = listOf(entry.meta.cal)
    .map(day => ({ ...normalizePlace('', day), tid: id }))
    .filter(place => isRealDay(place.date) && !isPlanned(place))
  // It may fill several slots of one day.
  return places.filter(
    (place, at) => !places.slice(0, at).some(other => isSameDay(place, other) && place.sj === other.sj),
  )
}

function isSameDay(one: CalendarPlace, other: CalendarPlace): boolean {
  return one.date === other.date && one.team === other.team
}

/** The calendar has no 30 February on which a session could be seen, or taken off again. */
function isRealDay(date: string): boolean {
  return isIsoDate(date) && addDays(date, 0) === date
}

const FOLDER_NAME_LENGTH = 40

function plannedFolder(
  w: FolderKind,
  { name, path, items, ...marks }: BackupFolder,
  imported: ReadonlyMap<string, string>,
): PlannedFolder {
  const steps = (path?.length ? path : [name])
    .slice(0, MAX_FOLDER_LEVELS)
    .map(name => ({ name: startOfText(name, FOLDER_NAME_LENGTH) }))
  return {
    w,
    path: [...steps.slice(0, -1), { ...marks, ...steps.at(-1)! }],
    items: items.flatMap(id => imported.get(id) ?? []),
  }
}

/** Finds the folders that a path may mean, of which several can lie side by side. */
export function pathFinder(tree: FolderTree, w: FolderKind): (path: FolderPath) => readonly Folder[] {
  const found = groupBy(tree.fd[w], folder => pathKey(folderAncestry(tree, w, folder.id)))
  return path => {
    const named = found.get(pathKey(path)) ?? []
    const alike = named.filter(folder => folder.auto === path.at(-1)!.auto)
    return alike.length ? alike : named
  }
}
