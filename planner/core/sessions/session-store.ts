import { useStore } from 'zustand'
import { readLocal, writeLocal } from '../../../common/local-storage.ts'
import { pacedWork } from '../base/pace.ts'
import { flagOf, recordOf, textOf, withoutUndefined } from '../base/stored.ts'
import type { CloudStore, DocSnapshot, DocWrite, Unread } from '../cloud/store.ts'
import { updateShown } from '../cloud/update-doc.ts'
import { type ItemLists, listItems } from '../lists/item-lists.ts'
import { itemShelf } from '../lists/item-shelf.ts'
import {
  defaultSort,
  type ListSort,
  normalizeSort,
  type SortedList,
  type SortState,
} from '../lists/sorting.ts'
import { patchUiOptions } from '../lists/ui-options.ts'
import { applyViewerMarks, viewerMarksRead } from '../lists/viewer-marks.ts'
import { formatDateDMY } from '../time/dates.ts'
import { mergeFields } from '../trees/list-changes.ts'
import { type TreeState, treeStore } from '../trees/tree-store.ts'
import { loadSessionBlocks, readSessionBlocks } from './session-blocks.ts'
import {
  countComplex,
  minutesByPart,
  normalizeSessionSummary,
  type SessionSummary,
} from './session-summary.ts'

export type SavedSession = SessionSummary & { readonly id: string }

/** A saved session on one day of the calendar. A session may be on several days. */
export interface CalendarPlace {
  readonly id: string
  /** The session. */
  readonly tid: string
  /** YYYY-MM-DD */
  readonly date: string
  /** Name of the team; empty for a session of no team. */
  readonly team: string
  readonly ses?: string
  readonly mes?: string
  /** Which slot of the team's timetable on that day it fills. */
  readonly sj?: number
  /** HH:MM */
  readonly ts?: string
  readonly te?: string
  /** Practice field. */
  readonly fc?: string
  /** Outside the timetable. */
  readonly extra?: true
}

interface SessionData {
  readonly saved: readonly SavedSession[]
  readonly trash: readonly SavedSession[]
  readonly places: readonly CalendarPlace[]
  /** There may be sessions that this device has never heard of. */
  readonly isUnread: Unread
}

/** What the screens keep; it stays when another profile's sessions are shown. */
interface SessionView {
  /** Search text. */
  readonly dq: string
  /** How the lists of sessions, exercises and favourites are sorted. */
  readonly sort: SortState
  readonly trv: 'list' | 'grid'
  readonly srtOpen: boolean
}

type SessionState = TreeState<SessionData & SessionView>

const VIEW_KEY = 'velmar-trview-v1'

const nothing: SessionData = { saved: [], trash: [], places: [], isUnread: false }

/** The saved sessions of the profile that is shown, and their places on the calendar. */
export const sessionStore = treeStore<SessionData, [CloudStore], SessionView>(nothing, readSessions, {
  dq: '',
  sort: defaultSort(),
  trv: readLocal(VIEW_KEY) === 'grid' ? 'grid' : 'list',
  srtOpen: false,
})

export const getSessionStore = sessionStore.getState
export const subscribeSessionStore = sessionStore.subscribe

/** Returns what `select` takes from the state. The component is rendered again when that changes. */
export function useSessionStore<S>(select: (state: SessionState) => S): S {
  return useStore(sessionStore, select)
}

/** Also stores on the device whether sessions are shown as a list or a grid. */
export function patchSessionStore(patch: Partial<Omit<SessionView, 'sort'>>): void {
  if (patch.trv) writeLocal(VIEW_KEY, patch.trv)
  sessionStore.setState(patch)
}

/** Sorts the lists as a profile had left them, without saving that. */
export function restoreSort(stored: unknown): void {
  sessionStore.setState({ sort: normalizeSort(stored) })
}

export function setListSort(list: SortedList, patch: Partial<Pick<ListSort, 'k' | 'd'>>): void {
  const change = (sort: SortState) => ({ ...sort, [list]: { ...sort[list], ...patch } })
  // The profile's options keep the sort order. If they haven't been read yet, the change is applied once they are.
  patchUiOptions(({ sort }) => ({ sort: change(normalizeSort(sort)) }))
  sessionStore.setState(({ sort }) => ({ sort: change(sort) }))
}

/** Reads the shown profile's sessions and places; nothing happens when `tree` is no longer the one shown. */
export function loadSessions(store: CloudStore, tree: string): Promise<void> {
  return sessionStore.load(tree, store)
}

async function readSessions(tree: string, store: CloudStore): Promise<Partial<SessionData>> {
  const data = store.doc(tree)
  const [sessions, firstPlaces] = await Promise.all([
    data.collection('saved').get(),
    data
      .collection('cal')
      .get()
      .catch(() => undefined),
    viewerMarksRead(),
  ])
  // Sessions that came from the server wait for their days, if the device has none to show in the meantime.
  const late = sessions.fromCache || firstPlaces?.size ? undefined : firstPlaces?.late
  const places = (await late?.catch(() => firstPlaces)) ?? firstPlaces
  const { live, trash, expired } = listItems(sessions.docs.map(sessionOf))
  void shelf.purge(store, tree, expired, async id => {
    // The server must name all exercises to delete: another device may have added some.
    const { docs } = await data.collection('saved').doc(id).collection('blocks').getToldByServer()
    await deleteDocs(store, tree, id, docs)
  })
  return {
    saved: live,
    trash,
    isUnread: sessions.isUnread ?? false,
    ...(places && { places: places.docs.map(doc => normalizePlace(doc.id, doc.data())) }),
  }
}

/** Deletes a session with all its exercises; fails while the device doesn't know them all. */
export async function deleteSession(store: CloudStore, tree: string, id: string): Promise<void> {
  const { docs } = await readSessionBlocks(store, tree, id)
  await deleteDocs(store, tree, id, docs)
}

async function deleteDocs(store: CloudStore, tree: string, id: string, blocks: readonly DocSnapshot[]) {
  const path = `${tree}/saved/${id}`
  await store.deleteDocs([...blocks.map(block => `${path}/blocks/${block.id}`), path])
  shelf.remove(tree, id)
}

const shelf = itemShelf<SavedSession>({
  kind: 'tr',
  collection: 'saved',
  itemOf: summaryOf,
  lists: () => listsOf(getSessionStore()),
  show(tree, change, written) {
    const changed = (state: SessionData) => {
      const { live, trash } = change(listsOf(state))
      return { saved: live, trash }
    }
    sessionStore.show(tree, changed, written)
  },
  assertWritable: sessionStore.assertWritable,
})

function listsOf({ saved, trash }: SessionData): ItemLists<SavedSession> {
  return { live: saved, trash }
}

/** Change and mark single sessions; see `itemShelf`. */
export const writeSession = shelf.write
export const replaceSession = shelf.replace
export const patchSession = shelf.patch
export const updateSession = shelf.update
export const markSession = shelf.mark

/**
 * Writes a session, its exercises, its new days and `others` in one step: whenever the page ends, either the old session is
 * stored or the new one. An exercise that is `undefined` in `blocks` is deleted.
 */
export async function writeWholeSession(
  store: CloudStore,
  tree: string,
  session: SavedSession,
  blocks: ReadonlyMap<string, object | undefined>,
  days: readonly CalendarPlace[],
  others: readonly DocWrite[] = [],
): Promise<void> {
  for (const { id } of days) beforePlaceChange(id)
  const parts: DocWrite[] = [
    ...others,
    ...[...blocks].map(([id, block]) => [`${tree}/saved/${session.id}/blocks/${id}`, block] as const),
    ...days.map(day => [placePath(tree, day.id), placeDocument(day)] as const),
  ]
  await shelf.write(store, tree, session, parts)
  for (const day of days) showPlace(tree, day.id, day)
}

const completeSummaries = pacedWork<SavedSession>(250)

/** Computes what summaries of earlier versions lack, one session after the other. */
export function backfillSummaries(store: CloudStore, tree: string): Promise<void> {
  const { saved } = getSessionStore()
  return completeSummaries(
    saved.filter(session => session.cx === undefined || !session.tmin),
    () => getSessionStore().tree === tree,
    async ({ id }) => {
      const blocks = await loadSessionBlocks(store, tree, id)
      await shelf.complete(store, tree, id, {
        tmin: minutesByPart(blocks),
        cx: countComplex(blocks),
      })
    },
  )
}

export function placesOfSession(sessionId: string): CalendarPlace[] {
  return getSessionStore().places.filter(place => place.tid === sessionId)
}

/** "Juvenil, 10/03/2026, 17/03/2026": what tells a session from its copies. */
export function daysText(sessionId: string): string {
  const days = placesOfSession(sessionId).toSorted((a, b) => a.date.localeCompare(b.date))
  const words = new Set(days.flatMap(({ team, date }) => [team, formatDateDMY(date)]))
  return [...words].filter(Boolean).join(', ')
}

let beforePlaceChange: (placeId: string) => void = () => {}

/** The calendar's undo history looks at each place before it changes. */
export function setPlaceChangeHook(hook: (placeId: string) => void): void {
  beforePlaceChange = hook
}

/**
 * Writes a new place, or the changes to one that is shown. What another device has changed in it stays. If another device
 * has deleted the place, it disappears here, too. `old`, the place that it replaces, is deleted in the same step: if the
 * page ended in between, their day would be left with both or none.
 */
export async function savePlace(
  store: CloudStore,
  tree: string,
  place: CalendarPlace,
  { old, isAsked }: { old?: string; isAsked?: boolean } = {},
): Promise<void> {
  beforePlaceChange(place.id)
  if (old) beforePlaceChange(old)
  const parts: DocWrite[] = old ? [[placePath(tree, old)]] : []
  const { id } = place
  const seen = shownPlace(id)
  // Normalised, as it will be when it is read again: the calendar's undo history compares places.
  const made = normalizePlace(id, place)
  if (!seen)
    await showWhileSaving(
      tree,
      id,
      made,
      store.writeDocs([...parts, [placePath(tree, id), placeDocument(made)]]),
    )
  else
    await updateShown(
      store,
      placePath(tree, id),
      {
        seen: placeDocument(seen),
        made: placeDocument(made),
        show: (document, written) => showPlace(tree, id, document && { ...document, id }, written),
        isAsked,
        parts,
      },
      stored =>
        stored === undefined ? undefined : placeDocument(mergeFields(normalizePlace(id, stored), seen, made)),
    )
  if (old && shownPlace(id)) showPlace(tree, old, undefined)
}

export async function deletePlace(store: CloudStore, tree: string, placeId: string): Promise<void> {
  beforePlaceChange(placeId)
  await showWhileSaving(tree, placeId, undefined, store.doc(placePath(tree, placeId)).delete())
}

const placePath = (tree: string, id: string) => `${tree}/cal/${id}`

/** Returns `id` if its place is still on that day. */
export function placeStillOn(date: string, id: string | undefined): string | undefined {
  return getSessionStore().places.find(place => place.id === id && place.date === date)?.id
}

const shownPlace = (id: string) => getSessionStore().places.find(place => place.id === id)

function showPlace(
  tree: string,
  id: string,
  place: CalendarPlace | undefined,
  written?: Promise<unknown>,
): void {
  const withPlace = ({ places }: SessionData) => ({
    places: [...places.filter(other => other.id !== id), ...(place ? [place] : [])],
  })
  sessionStore.show(tree, withPlace, written)
}

/** Shows a place before it is saved, as the next change builds on it. If it can't be saved, the old one returns. */
async function showWhileSaving(
  tree: string,
  id: string,
  place: CalendarPlace | undefined,
  saving: Promise<void>,
): Promise<void> {
  const before = shownPlace(id)
  showPlace(tree, id, place)
  await saving.catch(error => {
    showPlace(tree, id, before)
    throw error
  })
}

function placeDocument({ id, ...document }: CalendarPlace): Omit<CalendarPlace, 'id'> {
  return document
}

function sessionOf(doc: DocSnapshot): SavedSession {
  return applyViewerMarks('tr', summaryOf(doc.id, doc.data()))
}

function summaryOf(id: string, stored: unknown): SavedSession {
  return { ...normalizeSessionSummary(stored), id }
}

export function normalizePlace(id: string, stored: unknown): CalendarPlace {
  const { tid, date, team, ses, mes, sj, ts, te, fc, extra } = recordOf(stored)
  return withoutUndefined<CalendarPlace>({
    id,
    tid: textOf(tid),
    date: textOf(date),
    team: textOf(team).trim(),
    ses: textOf(ses) || undefined,
    mes: textOf(mes) || undefined,
    sj: typeof sj === 'number' ? sj : undefined,
    ts: textOf(ts) || undefined,
    te: textOf(te) || undefined,
    fc: textOf(fc) || undefined,
    extra: flagOf(extra),
  })
}
