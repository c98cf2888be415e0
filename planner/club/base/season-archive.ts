import { sameJson } from '../../core/base/same-json.ts'
import { listOf, numberOf, recordOf, textOf } from '../../core/base/stored.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { readToShow } from '../../core/cloud/update-doc.ts'
import { normalizeTeamSeason } from '../../core/teams/team-model.ts'
import { allTeams, visibleTeams } from '../../core/teams/team-store.ts'
import {
  type ArchivedSeason,
  findTeamByName,
  type Season,
  seasonPart,
  teamNameKey,
} from '../../core/time/seasons.ts'
import { KnownTrees } from '../../core/trees/known-trees.ts'
import { treeStore } from '../../core/trees/tree-store.ts'
import { clubOutput } from './club-output.ts'
import { type Outcome, queueDocument } from './queue-document.ts'

/**
 * The past seasons of a profile's teams, in the document "opts/temporadas". Teams are known only by their names:
 * compare them by `teamNameKey`, as capitals and outer blanks may differ from the team's present name.
 */
export interface SeasonArchive {
  /** The season archived last comes first. */
  readonly eq: ReadonlyMap<string, readonly ArchivedSeason[]>
  /** For each team, the last season for which the coach has answered whether to start the next one. */
  readonly av: ReadonlyMap<string, string>
}

const MAX_SEASONS = 15

const emptyArchive: SeasonArchive = { eq: new Map(), av: new Map() }

export const seasonArchive = treeStore<SeasonArchive, [CloudStore]>(emptyArchive, async (tree, store) =>
  normalizeSeasonArchive((await readToShow(store, pathOf(tree))).data()),
)

const knownArchives = new KnownTrees<SeasonArchive>(seasonArchive)

let cloud: CloudStore | undefined
/** The outcome of the last change: an empty text once the device has stored it, or why it could not. */
let saving: Outcome = ''

/**
 * Shows the archive of the profile that owns `tree` (empty: no profile) as it was last read, and reads it again. If that
 * fails, the archive stays as shown.
 */
export async function loadSeasonArchive(store: CloudStore | undefined, tree: string): Promise<void> {
  cloud = store
  knownArchives.open(tree)
  if (store) await seasonArchive.reload(store).catch(() => {})
}

export function forgetSeasonArchive(account: string): void {
  knownArchives.forget(account)
}

export function resetSeasonArchive(): void {
  knownArchives.reset()
}

export function normalizeSeasonArchive(document: unknown): SeasonArchive {
  const stored = recordOf(document)
  const eq = Object.entries(recordOf(stored.eq)).map(([team, list]) => [team, seasonsOf(list)] as const)
  const av = Object.entries(recordOf(stored.av)).map(([team, label]) => [team, textOf(label)] as const)
  return {
    eq: new Map(eq.filter(([, seasons]) => seasons.length)),
    av: new Map(av.filter(([, label]) => label)),
  }
}

function seasonsOf(list: unknown): ArchivedSeason[] {
  const seasons = listOf(list).map(raw => ({
    ...normalizeTeamSeason(raw),
    cerrada: numberOf(recordOf(raw).cerrada),
  }))
  return withoutRepeats(seasons).slice(0, MAX_SEASONS)
}

function withoutRepeats(seasons: readonly ArchivedSeason[]): ArchivedSeason[] {
  return seasons.filter(({ t }, i) => seasons.findIndex(season => season.t === t) === i)
}

/** The past seasons of a team, without archived copies of its current season. */
export function archivedSeasonsOf(teamName: string): readonly ArchivedSeason[] {
  const current = findTeamByName(visibleTeams(), teamName)
  return (entryOf(seasonArchive.getState().eq, teamName)?.[1] ?? []).filter(
    season => !current || !(hasSameDates(season, current) || isEarlierCopy(season, current)),
  )
}

function hasSameDates(season: Season, current: Season): boolean {
  return season.t === current.t && season.ta === current.ta && season.tb === current.tb
}

/**
 * Whether an archived season is only an earlier copy of the current one, left by a page that ended after archiving it but
 * before storing the next season. Both then share a mesocycle, of which not only the id must agree: in old data, ids are
 * mere positions. If the copy has no mesocycles, the current season has the same first day and all of the copy's slots.
 */
function isEarlierCopy(season: Season, current: Season): boolean {
  if (season.t !== current.t) return false
  if (season.ms.length)
    return season.ms.some(({ id, n, a }) => current.ms.some(is => is.id === id && is.n === n && is.a === a))
  return season.ta === current.ta && season.s.every(slot => current.s.some(other => sameJson(slot, other)))
}

export function archivedSeasonCount(teamName: string): number {
  return archivedSeasonsOf(teamName).length
}

/** Names with archived seasons that no team bears any more, not even one that is switched off. */
export function orphanArchiveTeams(): string[] {
  return [...seasonArchive.getState().eq.keys()].filter(name => !findTeamByName(allTeams(), name))
}

/** Whether not to ask about the end of that season: the user was asked already, or the archive isn't read yet. */
export function seasonEndHandled(teamName: string, label: string): boolean {
  const { loaded, av } = seasonArchive.getState()
  return !loaded || entryOf(av, teamName)?.[1] === label
}

// The functions that change the archive return an empty text, or the sentence that says why nothing was changed.

/** Puts the team's current season, as it was last saved, into the archive. */
export function archiveSeason(teamName: string): string {
  const team = findTeamByName(visibleTeams(), teamName)
  if (!team) return 'No se encuentra el equipo.'
  const season = { ...normalizeTeamSeason(team), cerrada: Date.now() }
  const shown = entryOf(seasonArchive.getState().eq, teamName)?.[1] ?? []
  const copy = shown.find(other => isEarlierCopy(other, season))
  return change(({ eq, av }) => {
    const [name, seasons] = entryOf(eq, teamName) ?? [team.n, []]
    const same = seasons.find(({ t }) => t === season.t)
    // Keeps a season that another device has archived meanwhile: it may be newer than the team on this device.
    if (same && same.cerrada !== copy?.cerrada)
      return hasSameDates(same, season) ? '' : `Este equipo ya tiene archivada una temporada «${season.t}».`
    if (same && sameJson(seasonPart(same), seasonPart(season))) return ''
    const others = seasons.filter(other => other !== same)
    if (others.length >= MAX_SEASONS)
      return `Un equipo puede tener hasta ${MAX_SEASONS} temporadas anteriores.`
    return { eq: new Map(eq).set(name, [season, ...others]), av }
  })
}

export function deleteArchivedSeason(teamName: string, label: string): string {
  return change(({ eq, av }) => {
    const [name, seasons] = entryOf(eq, teamName) ?? []
    if (!name || !seasons) return ''
    const others = seasons.filter(season => season.t !== label)
    return { eq: others.length ? new Map(eq).set(name, others) : without(eq, name), av }
  })
}

/**
 * Moves the archived seasons of renamed teams to the new names, and joins them with those already archived there. All
 * teams are renamed in one step, as two of them may have exchanged their names.
 */
export function renameArchiveTeams(renames: ReadonlyMap<string, string>): string {
  const changed = [...renames].filter(([from, to]) => teamNameKey(from) !== teamNameKey(to))
  if (!changed.length) return ''
  const names = new Map(changed.map(([from, to]) => [teamNameKey(from), to]))
  return change(({ eq, av }) =>
    [...eq.keys(), ...av.keys()].some(name => names.has(teamNameKey(name)))
      ? {
          eq: renamed(eq, names, (seasons, others = []) =>
            withoutRepeats([...seasons, ...others]).slice(0, MAX_SEASONS),
          ),
          av: renamed(av, names, label => label),
        }
      : '',
  )
}

function renamed<T>(
  entries: ReadonlyMap<string, T>,
  names: ReadonlyMap<string, string>,
  join: (moved: T, there?: T) => T,
): Map<string, T> {
  const next = new Map([...entries].filter(([name]) => !names.has(teamNameKey(name))))
  for (const [from, moved] of entries) {
    const to = names.get(teamNameKey(from))
    if (to === undefined) continue
    const [name, there] = entryOf(next, to) ?? [to]
    next.set(name, join(moved, there))
  }
  return next
}

export function removeArchiveTeam(teamName: string): string {
  return change(({ eq, av }) =>
    entryOf(eq, teamName) || entryOf(av, teamName)
      ? { eq: without(eq, teamName), av: without(av, teamName) }
      : '',
  )
}

export function markSeasonEndHandled(teamName: string, label: string): string {
  return change(({ eq, av }) => ({
    eq,
    av: new Map(av).set(entryOf(av, teamName)?.[0] ?? teamName, label),
  }))
}

/** Writes the archive that `next` returns. If `next` returns a text, writes nothing and returns that text. */
function change(next: (archive: SeasonArchive) => SeasonArchive | string): string {
  const { tree, loaded, eq, av } = seasonArchive.getState()
  if (!loaded || !cloud) {
    if (cloud) seasonArchive.reload(cloud).catch(() => {})
    return OFFLINE_NO_DATA_MSG
  }
  const archive = next({ eq, av })
  if (typeof archive === 'string') return archive
  const outcome = queueDocument(
    cloud,
    pathOf(tree),
    documentOf(archive),
    'No se pudo guardar el archivo de temporadas.',
    stored => {
      const latest = next(normalizeSeasonArchive(stored))
      return typeof latest === 'string' ? undefined : documentOf(latest)
    },
  )
  if (typeof outcome === 'string') return outcome
  seasonArchive.show(tree, archive)
  saving = outcome
  outcome.then(failure => failure && clubOutput.warn(failure))
  return ''
}

/** Waits until the device has stored the last change. Returns an empty text, or why it could not. */
export async function archiveFailure(): Promise<string> {
  return saving
}

/** Shows the message `done` once the device has stored the last change. If it can't, `change` reports that. */
export async function tellOnceArchived(done: string): Promise<void> {
  if (!(await saving)) clubOutput.toast(done)
}

function documentOf({ eq, av }: SeasonArchive): object {
  return { v: 1, t: Date.now(), eq: Object.fromEntries(eq), av: Object.fromEntries(av) }
}

function pathOf(tree: string): string {
  return `${tree}/opts/temporadas`
}

/** The team's entry, even if capitals or outer blanks of the name differ. */
function entryOf<T>(entries: ReadonlyMap<string, T>, teamName: string): [string, T] | undefined {
  return [...entries].find(([name]) => teamNameKey(name) === teamNameKey(teamName))
}

function without<T>(entries: ReadonlyMap<string, T>, teamName: string): Map<string, T> {
  return new Map([...entries].filter(([name]) => teamNameKey(name) !== teamNameKey(teamName)))
}
