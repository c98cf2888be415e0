import { foldText, startOfText } from '../../../common/text.ts'
import { groupBy } from '../../core/base/group-by.ts'
import { newImportId } from '../../core/base/ids.ts'
import { listOf, type StoredRecord, textOf } from '../../core/base/stored.ts'
import { numberedName } from '../../core/base/text.ts'
import { normalizeBlocks, serializeBlock } from '../../core/blocks/block.ts'
import { type BlockType, blockTypeOf } from '../../core/blocks/catalogues.ts'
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
import type { BackupExercise, BackupFolder, BackupSession, PerKind, PlannerBackup } from './backup-file.ts'

/** What an import is going to write, decided before the first write. Nothing in the file is trusted. */
export interface ImportPlan {
  readonly newExercises: readonly PlannedExercise[]
  readonly newTrainings: readonly PlannedSession[]
  readonly folders: readonly PlannedFolder[]
  readonly message: string
}

export interface PlannedExercise {
  readonly summary: LibraryExercise
  readonly body: StoredRecord
}

export interface PlannedSession {
  readonly summary: SavedSession
  readonly blocks: readonly { readonly id: string; readonly data: StoredRecord }[]
  readonly places: readonly CalendarPlace[]
  /** It takes the place of a session whose blocks have to go. */
  readonly replaces: boolean
}

export interface PlannedFolder {
  readonly w: FolderKind
  readonly path: FolderPath
  readonly items: readonly string[]
}

/** What becomes of an item of the file whose name is taken; with `all`, of every later one too. */
export interface ClashAnswer {
  readonly act: 'both' | 'replace' | 'skip'
  readonly all: boolean
}

export interface ImportDialogue {
  ask(kind: FolderKind, name: string): Promise<ClashAnswer>
  progress(text: string): void
}

/** What the profile has already. */
interface Existing extends PerKind<readonly Item[]> {
  readonly folders: FolderTree
}

interface Item {
  readonly id: string
  readonly name: string
  /** An exercise's part. */
  readonly type?: BlockType
}

export async function planBackupImport(
  backup: PlannerBackup,
  existing: Existing,
  { ask, progress }: ImportDialogue,
): Promise<ImportPlan> {
  const makeId = idMaker()
  const exercises = backup.exercises.map(entry => ({ ...wantedExercise(entry), entry }))
  const trainings = backup.trainings.map(entry => ({ ...wantedSession(entry), entry }))
  const { settle, counts } = clashSettler(existing, { tr: trainings, ex: exercises }, ask, makeId)
  /** Local ids by the file's. Blocks link a skipped exercise's namesake, but no folder takes that in. */
  const imported = { tr: new Map<string, string>(), ex: new Map<string, string>() }
  const links = new Map<string, string>()

  const newExercises: PlannedExercise[] = []
  for (const [index, wanted] of exercises.entries()) {
    const { entry } = wanted
    progress(`Ejercicios ${index + 1} de ${exercises.length}`)
    const item = await settle('ex', wanted)
    links.set(entry.id, item.id)
    if (item.act === 'skip') continue
    imported.ex.set(entry.id, item.id)
    newExercises.push(plannedExercise(entry, item))
  }

  const newTrainings: PlannedSession[] = []
  for (const [index, wanted] of trainings.entries()) {
    const { entry } = wanted
    progress(`Entrenamientos ${index + 1} de ${trainings.length}`)
    const item = await settle('tr', wanted)
    if (item.act === 'skip') continue
    imported.tr.set(entry.id, item.id)
    newTrainings.push(plannedSession(entry, item, links, makeId))
  }
  // Copies for other teams go on to know what they are copies of.
  for (const { summary } of newTrainings)
    summary.tcopy = imported.tr.get(summary.tcopy ?? '') ?? summary.tcopy

  const folders = (['tr', 'ex'] as const).flatMap(w =>
    backup.folders[w].map(folder => plannedFolder(w, folder, imported[w])),
  )
  const foldersAt = { tr: pathFinder(existing.folders, 'tr'), ex: pathFinder(existing.folders, 'ex') }
  const missing = folders.filter(({ w, path }) => !foldersAt[w](path).length)
  const extras = [
    [counts.skip, 'omitidos'],
    [counts.replace, 'reemplazados'],
    [new Set(missing.map(({ w, path }) => w + pathKey(path))).size, 'carpetas nuevas'],
  ].flatMap(([count, what]) => (count ? ` · ${count} ${what}` : []))
  const message = `Importado: ${newTrainings.length} entrenamientos y ${newExercises.length} ejercicios${extras.join('')}.`
  const teams = [
    ...newTrainings.flatMap(({ places }) => places.map(place => place.team)),
    ...folders.filter(({ w, items }) => w === 'tr' && items.length).map(({ path }) => path[0]!.name),
  ]
  const isHidden = (team: string) => existing.folders.hidden?.has(teamNameKey(team))
  const unseen = [...new Set(teams.filter(isHidden))].map(
    team => ` Lo de «${team}» no se ve hasta que enciendas ese equipo en «Equipos y horarios».`,
  )
  return { newExercises, newTrainings, folders, message: message + unseen.join('') }
}

/** Thousands of ids are made within a few milliseconds, too many to leave to chance. */
function idMaker() {
  const made = new Set<string>()
  return (kind: string) => {
    let id = newImportId(kind)
    while (made.has(id)) id = newImportId(kind)
    made.add(id)
    return id
  }
}

/** The id and the name that an item of the file has here; a skipped one has those of its namesake. */
interface Settled {
  readonly act: ClashAnswer['act']
  readonly id: string
  readonly name: string
}

function wantedExercise({ id, ex }: BackupExercise): Item {
  return { id, name: textOf(ex.name).trim() || 'Ejercicio', type: blockTypeOf(ex.type) }
}

function wantedSession({ id, meta }: BackupSession): Item {
  return { id, name: textOf(meta.name).trim() || textOf(meta.title).trim() || 'Entrenamiento' }
}

/**
 * Asks about each item of the file that the profile has already. An item of the profile stands for one of the file at most:
 * of two exercises with one name, the one that was deleted here comes back unasked.
 */
function clashSettler(
  existing: Existing,
  wanted: PerKind<readonly Item[]>,
  ask: ImportDialogue['ask'],
  makeId: (kind: string) => string,
) {
  const namesOf = (kind: FolderKind) =>
    new Set([...existing[kind], ...wanted[kind]].map(({ name }) => foldText(name)))
  const taken = { tr: namesOf('tr'), ex: namesOf('ex') }
  const counterparts = new Map((['tr', 'ex'] as const).flatMap(kind => pairsOf(wanted[kind], existing[kind])))
  const counts = { replace: 0, skip: 0 }
  let answer: ClashAnswer | undefined

  async function settle(kind: FolderKind, item: Item): Promise<Settled> {
    const own = counterparts.get(item)
    if (own) {
      if (!answer?.all) answer = await ask(kind, item.name)
      const { act } = answer
      if (act !== 'both') {
        counts[act]++
        return { act, id: own, name: item.name }
      }
    }
    const name = own ? numberedName(item.name, other => taken[kind].has(foldText(other))) : item.name
    taken[kind].add(foldText(name))
    return { act: 'both', id: makeId(kind === 'ex' ? 'x' : 't'), name }
  }
  return { settle, counts }
}

/** What makes two items of one name the same one, the surest first. */
const LIKENESS: readonly ((one: Item, other: Item) => boolean)[] = [
  (one, other) => one.id === other.id,
  (one, other) => one.type === other.type,
  () => true,
]

/** Pairs the items of the file with those of their names that are here already, each with one at most. */
function pairsOf(wanted: readonly Item[], existing: readonly Item[]): [Item, string][] {
  const free = groupBy(existing, item => foldText(item.name))
  const pairs = new Map<Item, string>()
  for (const isAlike of LIKENESS)
    for (const item of wanted.filter(item => !pairs.has(item))) {
      const namesakes: Item[] = free.get(foldText(item.name)) ?? []
      const index = namesakes.findIndex(other => isAlike(item, other))
      if (index >= 0) pairs.set(item, namesakes.splice(index, 1)[0]!.id)
    }
  return [...pairs]
}

function plannedExercise({ ex, exb }: BackupExercise, { id, name }: Settled): PlannedExercise {
  const { delAt, mo, ...summary } = normalizeExerciseSummary(ex)
  const [body] = normalizeBlocks([{ id, data: exb }])
  return { summary: { ...summary, id, name }, body: serializeBlock({ ...body!, name }, 0) }
}

/** What may stand in a document's path. */
const SAFE_ID = /^[A-Za-z0-9][\w-]{0,79}$/

function plannedSession(
  entry: BackupSession,
  { act, id, name }: Settled,
  links: ReadonlyMap<string, string>,
  makeId: (kind: string) => string,
): PlannedSession {
  const { cal, tcopy, ...meta } = entry.meta
  const { delAt, mo, ...summary } = normalizeSessionSummary(meta)
  const used = new Set<string>()
  const blocks = normalizeBlocks(entry.blocks).map((block, position) => {
    const blockId = SAFE_ID.test(block.id) && !used.has(block.id) ? block.id : makeId('b')
    used.add(blockId)
    return {
      id: blockId,
      data: serializeBlock({ ...block, xid: block.xid && links.get(block.xid) }, position),
    }
  })
  const places = listOf(cal)
    .map(day => normalizePlace(makeId('p'), day))
    .filter(place => isRealDay(place.date))
    .map(place => ({ ...place, tid: id }))
  return {
    summary: { ...summary, id, name, title: name, count: blocks.length, tcopy: textOf(tcopy) || undefined },
    blocks,
    places,
    replaces: act === 'replace',
  }
}

/** The calendar has no 30 February on which a session could be seen, or taken off again. */
function isRealDay(date: string): boolean {
  return isIsoDate(date) && addDays(date, 0) === date
}

const FOLDER_NAME_LENGTH = 40

function plannedFolder(
  w: FolderKind,
  { name, path, items, ...marks }: BackupFolder,
  localIds: ReadonlyMap<string, string>,
): PlannedFolder {
  const steps = (path?.length ? path : [name])
    .slice(0, MAX_FOLDER_LEVELS)
    .map(name => ({ name: startOfText(name, FOLDER_NAME_LENGTH) }))
  return {
    w,
    path: [...steps.slice(0, -1), { ...marks, ...steps.at(-1)! }],
    items: items.flatMap(id => localIds.get(id) ?? []),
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
