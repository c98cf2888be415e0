import { readJsonFile } from '../../../common/json-file.ts'
import { isHexColour } from '../../../common/text.ts'
import {
  isRecord,
  listOf,
  recordOf,
  type StoredRecord,
  textOf,
  withoutEmpty,
} from '../../core/base/stored.ts'
import { numberedName, sameName } from '../../core/base/text.ts'
import {
  autoLevelOf,
  type Folder,
  type FolderTree,
  folderAncestry,
  type ListKind,
} from '../../core/folders/folder-tree.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { isoDate } from '../../core/time/dates.ts'

/** The backup file: one JSON object. Ids in it are those of the profile it came from. */
export interface PlannerBackup {
  readonly profile: string
  readonly trainings: readonly BackupSession[]
  readonly exercises: readonly BackupExercise[]
  /** The profile's own categories and materials, as they are stored. */
  readonly lists: StoredRecord
  /**
   * The teams with their ids. Days and folders know their team only by its name, which another team may have taken since.
   * Empty in files of earlier versions.
   */
  readonly teams: readonly BackupTeam[]
  readonly folders: PerKind<readonly BackupFolder[]>
}

export type BackupTeam = Pick<Team, 'id' | 'of' | 'n'>

export type PerKind<T> = Readonly<Record<ListKind, T>>

export interface BackupSession {
  readonly id: string
  /** The summary, with the session's days on the calendar as `cal`. */
  readonly meta: StoredRecord
  readonly blocks: readonly { readonly id: string; readonly data: unknown }[]
}

export interface BackupExercise {
  readonly id: string
  /** Summary and body. */
  readonly ex: StoredRecord
  readonly exb: StoredRecord
}

export type BackupEntry = BackupSession | BackupExercise

export interface BackupFolder extends Pick<Folder, 'name' | 'col' | 'auto' | 'team'> {
  /** The file's items that lie directly in it. */
  readonly items: readonly string[]
  /** Names from the top level down to its own; absent at the top level. */
  readonly path?: readonly string[]
}

const APP = 'VELMAR Norba'
const VERSION = 1

export class BackupError extends Error {
  override readonly name = 'BackupError'

  constructor(message = 'Ese archivo no es una copia de VELMAR Norba.') {
    super(message)
  }
}

/** Reads a file, leaving out entries that make no sense. Summaries and bodies are normalised when they are imported. */
export async function readBackup(file: Blob): Promise<PlannerBackup> {
  const content = recordOf(await readJsonFile(file).catch(() => undefined))
  const { app, kind = 'backup', v = VERSION, profile, trainings, exercises, ...rest } = content
  if (app !== APP || kind !== 'backup' || !Array.isArray(trainings) || !Array.isArray(exercises))
    throw new BackupError()
  if (v !== VERSION)
    throw new BackupError('Esta copia es de una versión de VELMAR Norba que esta app no entiende.')
  const { tr, ex } = recordOf(rest.folders)
  return {
    profile: textOf(profile),
    trainings: trainings.filter(isRecord).map(sessionOf),
    exercises: exercises
      .filter(isRecord)
      .flatMap(({ id, ex, exb }) => (isRecord(exb) ? [{ id: textOf(id), ex: recordOf(ex), exb }] : [])),
    lists: recordOf(rest.lists),
    teams: listOf(rest.teams).map(recordOf).map(teamOf),
    folders: { tr: foldersOf(tr), ex: foldersOf(ex) },
  }
}

function sessionOf({ id, meta, blocks }: StoredRecord): BackupSession {
  return {
    id: textOf(id),
    meta: recordOf(meta),
    blocks: listOf(blocks)
      .map(recordOf)
      .filter(block => isRecord(block.data))
      .map(block => ({ id: textOf(block.id), data: block.data })),
  }
}

function teamOf({ id, of, n }: StoredRecord): BackupTeam {
  return { id: textOf(id), n: textOf(n), ...withoutEmpty({ of: textOf(of) }) }
}

function foldersOf(stored: unknown): BackupFolder[] {
  return listOf(stored)
    .map(recordOf)
    .filter(({ name }) => textOf(name).trim())
    .map(({ name, items, path, col, auto, team }) => ({
      name: textOf(name),
      items: listOf(items).map(textOf),
      path: listOf(path)
        .map(textOf)
        .filter(name => name.trim()),
      ...marksOf({ col: isHexColour(col) ? col : '', auto: autoLevelOf(auto), team: textOf(team) }),
    }))
}

function marksOf({ col, auto, team }: Omit<Folder, 'id' | 'name'>) {
  return withoutEmpty({ col, auto, team: auto && team })
}

/** The text of an entry in the file. Each is packed as soon as it is read: a whole library may not fit in one string. */
export function packEntry(entry: BackupEntry): Blob {
  return new Blob([JSON.stringify(entry)])
}

interface PackedBackup extends Omit<PlannerBackup, 'trainings' | 'exercises'> {
  readonly trainings: readonly Blob[]
  readonly exercises: readonly Blob[]
}

/** Joins packed entries into a file with the same bytes as `JSON.stringify` of the whole backup. */
export function backupBlob(
  { profile, trainings, exercises, lists, teams, folders }: PackedBackup,
  at = Date.now(),
): Blob {
  const head = JSON.stringify({ app: APP, kind: 'backup', v: VERSION, at, profile }).slice(0, -1)
  const tail = JSON.stringify({ lists, teams, folders }).slice(1)
  const joined = (entries: readonly Blob[]) => entries.flatMap(entry => [',', entry]).slice(1)
  return new Blob(
    [head, ',"trainings":[', ...joined(trainings), '],"exercises":[', ...joined(exercises), '],', tail],
    { type: 'application/json' },
  )
}

/** The folders to write into a backup: those that hold any of the chosen items or, with `all`, the empty ones, too. */
export function exportFolders(
  tree: FolderTree,
  chosen: PerKind<readonly string[]>,
  all: boolean,
): PlannerBackup['folders'] {
  const foldersOfKind = (kind: ListKind) =>
    tree.fd[kind].flatMap(({ id, name, ...marks }): BackupFolder[] => {
      const items = chosen[kind].filter(item => tree.fm.get(`${kind}:${item}`) === id)
      if (!items.length && !all) return []
      const path = folderAncestry(tree, kind, id).map(folder => folder.name)
      return [{ name, items, ...(path.length > 1 && { path }), ...marksOf(marks) }]
    })
  return { tr: foldersOfKind('tr'), ex: foldersOfKind('ex') }
}

export function folderCount({ tr, ex }: PlannerBackup['folders']): number {
  return tr.length + ex.length
}

export function backupFileName(typed: string): string {
  const name = typed.replace(/\.json$/i, '').replace(/[\\/:*?"<>|]+/g, '_')
  return `${name.trim() || 'VELMAR_copia'}.json`
}

/** Without the extension. */
export function defaultBackupName(profileName: string, at = Date.now()): string {
  const profile = (profileName || 'perfil').replace(/[^\w\u00c0-\u00ff-]+/g, '_')
  return `VELMAR_copia_${profile}_${isoDate(new Date(at))}`
}

/** One file name for each profile. Names that would be the same are numbered. */
export function distinctBackupNames(profileNames: readonly string[], at = Date.now()): string[] {
  const names: string[] = []
  const isTaken = (name: string) => names.some(other => sameName(other, name))
  for (const profile of profileNames) names.push(numberedName(defaultBackupName(profile, at), isTaken))
  return names
}

export function itemFileName(itemName: string): string {
  return `${itemName.replace(/[/:*?"<>|]+/g, '_').trim() || 'VELMAR'}.json`
}
