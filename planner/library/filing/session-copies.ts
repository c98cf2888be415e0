import { newId } from '../../core/base/ids.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { textOf } from '../../core/base/stored.ts'
import { sameName, uniqueName } from '../../core/base/text.ts'
import { type Block, serializeBlock } from '../../core/blocks/block.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore, moveItemsToFolder } from '../../core/folders/folder-store.ts'
import { type Folder, findFolder } from '../../core/folders/folder-tree.ts'
import { blocksOf, loadSessionBlocks, openSessionBlocks } from '../../core/sessions/session-blocks.ts'
import {
  type CalendarPlace,
  getSessionStore,
  placesOfSession,
  type SavedSession,
  sessionStore,
  writeSession,
} from '../../core/sessions/session-store.ts'
import type { SessionSummary } from '../../core/sessions/session-summary.ts'
import { teamOnceNamed } from '../../core/teams/team-names.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { findTeamByName } from '../../core/time/seasons.ts'
import {
  chainOfFolder,
  folderMatchesTeam,
  folderOfSession,
  hasTeamPlacement,
  sameTeamFolder,
  teamChainNames,
  teamOfSession,
} from './chains.ts'
import { ensureTeamFolders } from './ensure-folders.ts'

/** A session lies in one folder only, so each further team or mesocycle that uses it gets a copy of its own. */

/** The id of the session that a team's copy was made from; for any other session, its own. */
export function originOf({ id, tcopy }: Pick<SavedSession, 'id' | 'tcopy'>): string {
  // In old data, the team's name follows the id.
  return textOf(tcopy).split('|')[0] || id
}

export function originById(sessionId: string): string {
  const session = getSessionStore().saved.find(({ id }) => id === sessionId)
  return session ? originOf(session) : sessionId
}

/**
 * Returns the session to put on a team's day. If this one belongs to the team and has no day yet, it is moved to the day's
 * folder. Otherwise, this session or an unchanged copy is taken if that folder has it already, or else a new copy.
 */
export async function placeIntoTeamFolders(
  store: CloudStore,
  tree: string,
  sessionId: string,
  team: string,
  date: string,
): Promise<string> {
  const folderId = await ensureTeamFolders(store, tree, team, date)
  const ownTeam = teamOfSession(sessionId)
  if (!ownTeam || !sameName(ownTeam, team.trim()) || hasTeamPlacement(sessionId)) {
    const twin = await twinIn(store, tree, liveSession(tree, sessionId), folderId)
    return twin?.id ?? copySessionToFolder(store, tree, sessionId, folderId)
  }
  if (!sameTeamFolder(folderOfSession(sessionId), folderId))
    await moveItemsToFolder(store, tree, 'tr', [sessionId], folderId)
  return sessionId
}

/**
 * Files sessions in a folder. One that is on a team's day is neither moved out of that team's folder nor into another
 * team's: it is copied instead, and `cab` is the sentence that tells the coach. `fo` is the folder.
 */
export async function moveSessions(
  store: CloudStore,
  tree: string,
  sessionIds: readonly string[],
  folderId: string,
): Promise<{ fo: Folder | undefined; cab: string }> {
  const owner = chainOfFolder(folderId)?.team
  const isHeld = (id: string) =>
    placesOfSession(id).some(
      ({ team }) => team.trim() && (sameName(team, teamOfSession(id)) || !sameName(team, owner ?? team)),
    )
  const free = sessionIds.filter(id => !isHeld(id))
  const copied = sessionIds.filter(id => isHeld(id) && folderOfSession(id) !== folderId)
  if (free.length) await moveItemsToFolder(store, tree, 'tr', free, folderId)
  for (const id of copied) await copySessionToFolder(store, tree, id, folderId)
  return { fo: findFolder(getFolderStore(), 'tr', folderId), cab: copiesNote(copied.length) }
}

function copiesNote(count: number): string {
  if (count === 1) return 'Estaba en una sesión: se queda allí y se ha creado una copia.'
  return count ? `${count} estaban en sesiones: se quedan allí y se han creado copias.` : ''
}

/** Copies a session, but not its days. In the copy's name, the new folder's team replaces the old one. */
export async function copySessionToFolder(
  store: CloudStore,
  tree: string,
  sessionId: string,
  folderId: string,
  copyId?: string,
): Promise<string> {
  const source = liveSession(tree, sessionId)
  const name = await nameWithoutTeam(store, tree, source)
  const team = chainOfFolder(folderId)?.team
  const summary = {
    ...source,
    name: team ? `${name} - ${team}` : name,
    tcopy: team && originOf(source),
    ...{ hand: undefined, team: '', date: '', ses: '', mes: '' },
  }
  return writeSessionCopy(store, tree, sessionId, summary, folderId, copyId)
}

/** "Rondo - Juvenil (2)" gives "Rondo": the number only made the name unique. The year in "Alevín (2014)" stays. */
async function nameWithoutTeam(store: CloudStore, tree: string, session: SavedSession): Promise<string> {
  const name = session.name || 'Entrenamiento'
  const unnumbered = name.replace(/ \(\d{1,3}\)$/, '')
  const suffix = [teamOfSession(session.id), ...placesOfSession(session.id).map(({ team }) => team)]
    .filter(Boolean)
    .map(team => ` - ${team}`)
    .find(suffix => sameName(unnumbered.slice(-suffix.length), suffix))
  if (suffix) return unnumbered.slice(0, -suffix.length)
  // The suffix may be a former name of the team, from last season.
  const words = unnumbered.split(' - ')
  for (let end = 1; end < words.length; end++) {
    const team = words.slice(end).join(' - ')
    if (findTeamByName(allTeams(), team) || (await teamOnceNamed(store, tree, team)).id)
      return words.slice(0, end).join(' - ')
  }
  return name
}

/**
 * Finds the same session in a folder: itself, or else its origin or another copy, if that still has the same exercises. A
 * session with days belongs to the folder of its days, one without days to the folder it lies in.
 */
async function twinIn(
  store: CloudStore,
  tree: string,
  session: SavedSession,
  folderId: string,
): Promise<SavedSession | undefined> {
  const isThere = ({ team, date }: CalendarPlace) => {
    const { s, m } = teamChainNames(team, date)
    return folderMatchesTeam(folderId, team, s, m)
  }
  const belongsThere = ({ id }: SavedSession) => {
    const days = placesOfSession(id).filter(({ team }) => team.trim())
    return days.length ? days.every(isThere) : folderOfSession(id) === folderId
  }
  const origin = originOf(session)
  const relatives = getSessionStore().saved.filter(other => originOf(other) === origin && belongsThere(other))
  if (relatives.includes(session)) return session
  for (const relative of relatives)
    if (await haveSameExercises(store, tree, session, relative)) return relative
  return undefined
}

/** False when one of them can't be read: a needless copy does no harm. */
export async function haveSameExercises(
  store: CloudStore,
  tree: string,
  one: SavedSession,
  other: SavedSession,
): Promise<boolean> {
  if (one.count !== other.count || one.total !== other.total) return false
  const read = async ({ id }: SavedSession) => blocksOf((await openSessionBlocks(store, tree, id)).docs)
  return Promise.all([read(one), read(other)]).then(
    ([here, there]) => areSameBlocks(here, there),
    () => false,
  )
}

/** Compares exercises, but not their links to the library, nor the signature of their last review. */
export function areSameBlocks(one: readonly Block[], other: readonly Block[]): boolean {
  const [here, there] = [one, other].map(blocks =>
    blocks.map((block, at) => serializeBlock({ ...block, xid: undefined, rl: undefined }, at)),
  )
  return sameJson(here, there)
}

/** Writes a new session with another one's blocks, under the summary's name made unique. */
export async function writeSessionCopy(
  store: CloudStore,
  tree: string,
  sourceId: string,
  { mo, delAt, ...summary }: SessionSummary,
  folderId: string,
  id = newId('t'),
): Promise<string> {
  const blocks = await loadSessionBlocks(store, tree, sourceId)
  const copies = blocks.map(
    (block, at) => [`${tree}/saved/${id}/blocks/${block.id}`, serializeBlock(block, at)] as const,
  )
  if (folderId) await moveItemsToFolder(store, tree, 'tr', [id], folderId)
  const name = uniqueName(summary.name, getSessionStore().saved, id)
  const copy = { ...summary, id, name, title: name, savedAt: Date.now(), fav: false }
  await writeSession(store, tree, copy, copies)
  return id
}

function liveSession(tree: string, id: string): SavedSession {
  sessionStore.assertWritable(tree)
  const session = getSessionStore().saved.find(session => session.id === id)
  if (!session) throw new Error('el entrenamiento ya no existe')
  return session
}
