import { archiveFailure, renameArchiveTeams } from '../../club/base/season-archive.ts'
import { calendarStore, getCalendarStore, goalsOf } from '../../core/agenda/calendar-store.ts'
import { goalKey, isNoteOf, parseGoalKey } from '../../core/agenda/week-goals.ts'
import type { CloudStore, CollectionSnapshot, DocWrite } from '../../core/cloud/store.ts'
import { changeFolders, folderStore, getFolderStore } from '../../core/folders/folder-store.ts'
import type { Folder } from '../../core/folders/folder-tree.ts'
import {
  type CalendarPlace,
  getSessionStore,
  normalizePlace,
  sessionStore,
} from '../../core/sessions/session-store.ts'
import type { PlansBeforeChange } from '../../core/teams/team-folders.ts'
import { namesOf, recordTeamNames } from '../../core/teams/team-names.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { mergeLines } from '../../core/trees/list-changes.ts'
import { popUpkeepNote } from '../../shell/dialogs/toast.ts'
import { mapFolders } from './folder-paths.ts'
import { folderRenames, type TeamChange, teamRenames } from './renames.ts'

/** New names of teams by the old ones. */
type Renames = ReadonlyMap<string, string>

/** How long to wait for the server. Kept short, as other changes of the folders wait in the queue meanwhile. */
const SERVER_WAIT_MS = 10_000

/**
 * Carries new names to everything that knows a team by its name. `known` are the days and notes from before the renaming:
 * all others were written for the teams that have the names now. Returns why the season archive failed, or ''.
 */
export async function followRenames(
  store: CloudStore,
  tree: string,
  changes: readonly TeamChange[],
  known?: PlansBeforeChange,
): Promise<string> {
  const renames = teamRenames(changes)
  const renamed = changes.filter(({ was, is }) => was.n !== is.n).map(({ is }) => is)
  // A device that was offline may save its older list of teams, which undoes the renaming. The record that is written here
  // then still tells which team the days with the new name belong to.
  recordTeamNames(store, tree, renamed).catch(() => {})
  const failure = renameArchiveTeams(renames)
  showNewNames(tree, renames, known)
  // Followed collections answer from memory, which is out of date if the connection has died unnoticed.
  if (renames.size) await store.followAnew()
  await Promise.all([
    renameDaysAndNotes(store, tree, renames, known),
    renameFolders(store, tree, changes),
    archiveFailure(),
  ])
  return failure
}

async function renameFolders(store: CloudStore, tree: string, changes: readonly TeamChange[]): Promise<void> {
  if (changes.every(({ was, is }) => namesOf([was]) === namesOf([is]))) return
  // Another device may have made folders since.
  await folderStore.refresh(tree, store)
  folderStore.assertWritable(tree)
  const { fd } = getFolderStore()
  const names = new Map([...folderRenames(fd.tr, changes), ...folderRenames(fd.ex, changes)])
  if (!names.size) return
  const renamed = (folder: Folder) => ({ ...folder, ...names.get(folder.id) })
  await changeFolders(store, tree, folders => mapFolders(mapFolders(folders, 'tr', renamed), 'ex', renamed))
  popUpkeepNote('Carpetas de equipo actualizadas con los cambios de Club')
}

/** Shows days and notes under their new names, without writing anything. */
export function showNewNames(tree: string, renames: Renames, known?: PlansBeforeChange): void {
  if (!renames.size) return
  const old = knownPlaces(getSessionStore().places, known)
  const places = new Map(renamedPlaces(old, renames).map(place => [place.id, place]))
  sessionStore.show(tree, state => ({ places: state.places.map(place => places.get(place.id) ?? place) }))
  const moved = movedNotes(getCalendarStore().wk, renames, known?.notes)
  calendarStore.show(tree, ({ wk }) => {
    const notes = new Map(wk)
    for (const [key, text] of moved) {
      if (text === undefined) notes.delete(key)
      else notes.set(key, text)
    }
    return { wk: notes }
  })
}

/**
 * Writes everything in one step. A device that saw half of it would rename the rest itself, and could do so wrongly where
 * one team has taken over another's name.
 */
async function renameDaysAndNotes(
  store: CloudStore,
  tree: string,
  renames: Renames,
  known?: PlansBeforeChange,
): Promise<void> {
  const asked = ['cal', 'wk'].map(name => readToRename(store, tree, name, renames))
  const [days, notes] = await Promise.all(asked)
  if (!days || !notes) return
  const places = days.docs.map(doc => normalizePlace(doc.id, doc.data()))
  const moved = movedNotes(goalsOf(notes), renames, known?.notes)
  const writes: DocWrite[] = [
    ...renamedPlaces(knownPlaces(places, known), renames).map(
      ({ id, ...document }) => [`${tree}/cal/${id}`, document] as const,
    ),
    ...[...moved].map(([key, goal]) => [`${tree}/wk/${key}`, goal === undefined ? goal : { goal }] as const),
  ]
  if (writes.length) await store.writeDocs(writes)
  await showAsStored(store, tree, places)
}

/** Shows the days as they are stored, also those that other devices have planned since. Reads their sessions first. */
async function showAsStored(
  store: CloudStore,
  tree: string,
  places: readonly CalendarPlace[],
): Promise<void> {
  const { saved, trash } = getSessionStore()
  const listedIds = new Set([...saved, ...trash].map(session => session.id))
  const others = new Set(places.map(place => place.tid).filter(id => id && !listedIds.has(id)))
  await Promise.allSettled([...others].map(id => store.doc(`${tree}/saved/${id}`).get()))
  await sessionStore.refresh(tree, store)
}

/**
 * The collection as the server has it: writing from the device's copy would undo other devices' changes. Without an answer,
 * the old names stay until a later start. But if another team has taken an old name, the days would count as that team's:
 * then the device's copy is used.
 */
async function readToRename(
  store: CloudStore,
  tree: string,
  name: string,
  renames: Renames,
): Promise<CollectionSnapshot | undefined> {
  if (!renames.size) return undefined
  const collection = store.doc(tree).collection(name)
  const isTaken = allTeams().some(({ n }) => renames.has(n))
  return collection.getToldByServer(SERVER_WAIT_MS).catch(() => (isTaken ? collection.get() : undefined))
}

const knownPlaces = (places: readonly CalendarPlace[], known?: PlansBeforeChange) =>
  places.filter(({ id }) => !known || known.days.has(id))

function renamedPlaces(places: readonly CalendarPlace[], renames: Renames): CalendarPlace[] {
  return places.flatMap(place => {
    const team = renames.get(place.team)
    return team ? { ...place, team } : []
  })
}

function renamedKey(key: string, renames: Renames): string {
  const note = parseGoalKey(key)
  const to = [...renames].find(([from]) => isNoteOf(key, from))?.[1]
  return note && to ? goalKey(note.kind + to, note.date) : key
}

/**
 * The new texts of the notes that change, by their keys; `undefined` where no note is left. `known` are the notes from
 * before the renaming. Lines written since then stay under the old name: they are for the team that has it now.
 */
function movedNotes(
  notes: ReadonlyMap<string, string>,
  renames: Renames,
  known?: ReadonlyMap<string, string>,
): Map<string, string | undefined> {
  const moved = new Map<string, string | undefined>()
  const add = (key: string, existing: string, text: string) =>
    // The key may have a note already, written by another device: both texts stay.
    moved.set(key, mergeLines(existing, '', text) || undefined)
  for (const [key, text] of notes) {
    const to = renamedKey(key, renames)
    if (to === key) continue
    // Splits the note: `stays` are the lines written since. An empty last argument removes the lines of the second one.
    const stays = known ? mergeLines(text, linesOfDay(known, key), '') : ''
    add(key, moved.get(key) ?? '', stays)
    // What the new key has already is kept, unless that note moves on itself, as when teams swap their names.
    const existing = moved.get(to) ?? (renamedKey(to, renames) === to ? notes.get(to) : '') ?? ''
    add(to, existing, mergeLines(text, stays, ''))
  }
  return moved
}

/** The lines of all teams' notes on a note's day, since `notes` may already have that note under its team's new name. */
function linesOfDay(notes: ReadonlyMap<string, string>, key: string): string {
  const { kind, date } = parseGoalKey(key)!
  const isOfDay = (other: string) => parseGoalKey(other)?.kind === kind && parseGoalKey(other)?.date === date
  return [...notes].flatMap(([other, text]) => (isOfDay(other) ? text : [])).join('\n')
}
