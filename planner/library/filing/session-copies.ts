import { newId } from '../../core/base/ids.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { textOf } from '../../core/base/stored.ts'
import { sameName, uniqueName } from '../../core/base/text.ts'
import { serializeBlock } from '../../core/blocks/block.ts'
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
import {
  folderMatchesTeam,
  folderOfSession,
  hasTeamPlacement,
  sameTeamFolder,
  teamChainNames,
  teamOfFolder,
  teamOfSession,
} from './chains.ts'
import { ensureTeamFolders } from './ensure-folders.ts'

/** A session lies in one folder only, so each further team or mesocycle that uses it gets a copy of its own. */

/** The session that a team's copy was made from; empty for any other. */
function copyOrigin({ tcopy }: Pick<SessionSummary, 'tcopy'>): string {
  return textOf(tcopy).split('|')[0]!
}

export function originOf(session: SavedSession): string {
  return copyOrigin(session) || session.id
}

export function originById(sessionId: string): string {
  const session = getSessionStore().saved.find(({ id }) => id === sessionId)
  return session ? originOf(session) : sessionId
}

/** The session to put on a team's day: this one, filed by the date, if it is the team's and still free; else a copy. */
export async function placeIntoTeamFolders(
  store: CloudStore,
  tree: string,
  sessionId: string,
  team: string,
  date: string,
): Promise<string> {
  const folderId = await ensureTeamFolders(store, tree, team, date)
  const ownTeam = teamOfSession(sessionId)
  if (!ownTeam || !sameName(ownTeam, team.trim()) || hasTeamPlacement(sessionId))
    return teamCopyOfSession(store, tree, sessionId, team, folderId)
  if (!sameTeamFolder(folderOfSession(sessionId), folderId))
    await moveItemsToFolder(store, tree, 'tr', [sessionId], folderId)
  return sessionId
}

/** Files sessions in a folder; those on a team's day stay where they are and are copied, which `cab` tells. */
export async function moveSessions(
  store: CloudStore,
  tree: string,
  sessionIds: readonly string[],
  folderId: string,
): Promise<{ fo: Folder | undefined; cab: string }> {
  const free = sessionIds.filter(id => !hasTeamPlacement(id))
  const copied = sessionIds.filter(id => hasTeamPlacement(id) && folderOfSession(id) !== folderId)
  if (free.length) await moveItemsToFolder(store, tree, 'tr', free, folderId)
  for (const id of copied) await copySessionToFolder(store, tree, id, folderId)
  return { fo: findFolder(getFolderStore(), 'tr', folderId), cab: copiesNote(copied.length) }
}

function copiesNote(count: number): string {
  if (count === 1) return 'Estaba en una sesión: se queda allí y se ha creado una copia.'
  return count ? `${count} estaban en sesiones: se quedan allí y se han creado copias.` : ''
}

/** A copy without days, named after the team of its new folder in place of the old one. */
export async function copySessionToFolder(
  store: CloudStore,
  tree: string,
  sessionId: string,
  folderId: string,
  copyId?: string,
): Promise<string> {
  const source = liveSession(tree, sessionId)
  const oldTeams = [teamOfSession(sessionId), ...placesOfSession(sessionId).map(place => place.team)]
  const name = withoutTeam(source.name || 'Entrenamiento', oldTeams)
  const team = teamOfFolder(folderId)?.team
  const summary = {
    ...source,
    name: team ? `${name} - ${team}` : name,
    tcopy: team && originOf(source),
    ...{ hand: undefined, team: '', date: '', ses: '', mes: '' },
  }
  return writeSessionCopy(store, tree, sessionId, summary, folderId, copyId)
}

/** "Rondo - Juvenil (2)" is "Rondo", too: names that are taken get a number. */
function withoutTeam(name: string, teams: readonly string[]): string {
  const unnumbered = name.replace(/ \(\d+\)$/, '')
  const suffix = teams
    .filter(Boolean)
    .map(team => ` - ${team}`)
    .find(suffix => sameName(unnumbered.slice(-suffix.length), suffix))
  return suffix ? unnumbered.slice(0, -suffix.length) : name
}

/** The same session as it lies in that folder; a copy is made when there is none. */
export async function teamCopyOfSession(
  store: CloudStore,
  tree: string,
  sessionId: string,
  team: string,
  folderId: string,
): Promise<string> {
  const existing = await twinIn(store, tree, liveSession(tree, sessionId), folderId)
  return existing?.id ?? writeTeamCopy(store, tree, sessionId, team, folderId)
}

export async function writeTeamCopy(
  store: CloudStore,
  tree: string,
  sessionId: string,
  team: string,
  folderId: string,
): Promise<string> {
  const session = liveSession(tree, sessionId)
  const name = withoutTeam(session.name || 'Entrenamiento', [teamOfSession(sessionId)])
  const summary = { ...session, name: `${name} - ${team}`, tcopy: originOf(session) }
  return writeSessionCopy(store, tree, sessionId, summary, folderId)
}

/**
 * The session that lies in the folder for this one: itself, its origin or another copy of that. One that was adapted since
 * is another session, and one with days that belong elsewhere would take this one's along.
 */
async function twinIn(
  store: CloudStore,
  tree: string,
  session: SavedSession,
  folderId: string,
): Promise<SavedSession | undefined> {
  const origin = originOf(session)
  const belongsHere = ({ team, date }: CalendarPlace) => {
    const { s, m } = teamChainNames(team, date)
    return !team.trim() || folderMatchesTeam(folderId, team, s, m)
  }
  const isRelative = (other: SavedSession) =>
    originOf(other) === origin &&
    folderOfSession(other.id) === folderId &&
    placesOfSession(other.id).every(belongsHere)
  const likeliest = [session.id, origin]
  const relatives = getSessionStore()
    .saved.filter(isRelative)
    .sort((one, other) => likeliest.indexOf(other.id) - likeliest.indexOf(one.id))
  for (const relative of relatives)
    if (relative.id === session.id || (await haveSameExercises(store, tree, session, relative)))
      return relative
  return undefined
}

/** Not as far as anybody can tell when one can't be read: a copy too many is no loss. */
export async function haveSameExercises(
  store: CloudStore,
  tree: string,
  one: SavedSession,
  other: SavedSession,
): Promise<boolean> {
  if (one.count !== other.count || one.total !== other.total) return false
  const read = async ({ id }: SavedSession) =>
    blocksOf((await openSessionBlocks(store, tree, id)).docs).map((block, at) =>
      serializeBlock({ ...block, xid: undefined }, at),
    )
  return Promise.all([one, other].map(read)).then(
    ([here, there]) => sameJson(here, there),
    () => false,
  )
}

/**
 * Writes a new session with another one's blocks, under the summary's name made unique. The summary comes last: a copy
 * that fails half way is no session.
 */
export async function writeSessionCopy(
  store: CloudStore,
  tree: string,
  sourceId: string,
  { mo, delAt, ...summary }: SessionSummary,
  folderId: string,
  id = newId('t'),
): Promise<string> {
  const blocks = await loadSessionBlocks(store, tree, sourceId)
  const copies = store.doc(`${tree}/saved/${id}`).collection('blocks')
  await Promise.all(
    blocks.map((block, position) => copies.doc(block.id).set(serializeBlock(block, position))),
  )
  if (folderId) await moveItemsToFolder(store, tree, 'tr', [id], folderId)
  const name = uniqueName(summary.name, getSessionStore().saved, id)
  await writeSession(store, tree, { ...summary, id, name, title: name, savedAt: Date.now(), fav: false })
  return id
}

function liveSession(tree: string, id: string): SavedSession {
  sessionStore.assertWritable(tree)
  const session = getSessionStore().saved.find(session => session.id === id)
  if (!session) throw new Error('el entrenamiento ya no existe')
  return session
}
