import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { newBlock, serializeBlock } from '../blocks/block.ts'
import { MemoryServer } from '../cloud/memory-client.ts'
import type { CloudStore } from '../cloud/store.ts'
import { loadViewerMarks, viewerMarksAreUnread } from '../lists/viewer-marks.ts'
import { reloadLists, showTree } from '../shown-tree.ts'
import { loadSessionBlocks } from './session-blocks.ts'
import {
  backfillSummaries,
  deletePlace,
  deleteSession,
  getSessionStore,
  loadSessions,
  markSession,
  patchSession,
  savePlace,
  sessionStore,
  setPlaceChangeHook,
  updateSession,
} from './session-store.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_p2'
const DAY = 86_400_000

const refused = { code: 'velmar/offline-no-data' }

let server: MemoryServer

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  server = new MemoryServer()
  showTree('')
})
afterEach(() => vi.useRealTimers())

function writeSession(tree: string, id: string, fields: object = {}, blocks = 3): void {
  server.write(`${tree}/saved/${id}`, { name: id, savedAt: 1, count: blocks, cx: 0, tmin: {}, ...fields })
  for (let i = 0; i < blocks; i++)
    server.write(`${tree}/saved/${id}/blocks/${id}b${i}`, serializeBlock(newBlock('principal', 10), i))
}

const names = () => getSessionStore().saved.map(session => session.name)

async function shown(tree: string, device = server.device()) {
  showTree(tree)
  await loadSessions(device.store, tree)
  return device
}

test('opening a session waits for a slow network, but not for ever, and never shows it incomplete', async () => {
  writeSession(ANA, 't1')
  const { store, client } = await shown(ANA)
  server.rule({ path: `${ANA}/saved/t1/blocks`, delay: 12_000 })

  const opening = loadSessionBlocks(store, ANA, 't1')
  await vi.advanceTimersByTimeAsync(12_000)
  expect(await opening).toHaveLength(3)

  writeSession(ANA, 't3')
  server.rule({ path: `${ANA}/saved/t3/blocks`, silent: true })
  const waiting = expect(loadSessionBlocks(store, ANA, 't3')).rejects.toMatchObject(refused)
  await vi.advanceTimersByTimeAsync(20_000)
  await waiting

  client.online = false
  expect(await loadSessionBlocks(store, ANA, 't1')).toHaveLength(3)
  writeSession(ANA, 't2')
  client.online = true
  await store.doc(`${ANA}/saved/t2`).get()
  client.online = false
  await expect(loadSessionBlocks(store, ANA, 't2')).rejects.toMatchObject(refused)
  await expect(deleteSession(store, ANA, 't2')).rejects.toMatchObject(refused)
})

test('a new favourite stays marked on the screen while a background change ends and the list is read again', async () => {
  writeSession(ANA, 't1')
  const { store } = await shown(ANA)
  server.rule({ only: 'read', delay: 100 })
  const marks: boolean[] = []
  const end = sessionStore.subscribe(({ saved }) => marks.push(saved[0]!.fav))
  const changes = [
    updateSession(store, ANA, 't1', session => ({ ...session, tag: 'Centros' })),
    markSession(store, ANA, 't1', { fav: true }),
    loadSessions(store, ANA),
  ]
  await vi.advanceTimersByTimeAsync(1000)
  await Promise.all(changes)
  end()
  expect([new Set(marks), getSessionStore().saved[0]]).toEqual([
    new Set([true]),
    expect.objectContaining({ fav: true, tag: 'Centros' }),
  ])
})

test('after another profile is opened, sessions of the previous one are neither shown nor changed', async () => {
  writeSession(ANA, 'ana', { fav: true })
  writeSession(LUIS, 'luis')
  server.write(`${ANA}/cal/p1`, { tid: 'ana', date: '2026-03-05', team: 'Juvenil' })
  const { store } = await shown(ANA)
  expect(names()).toEqual(['ana'])

  showTree(LUIS)
  expect(getSessionStore()).toMatchObject({ saved: [], places: [], loaded: false })
  const lift = server.rule({ path: `${LUIS}/cal`, refuse: 'internal' })
  await loadSessions(store, LUIS)
  // Luis's calendar couldn't be read: Ana's sessions must not show on it.
  expect(getSessionStore()).toMatchObject({ places: [], loaded: true })
  lift()

  await reloadLists(store)
  await loadSessions(store, ANA)
  expect(names()).toEqual(['luis'])
  await expect(patchSession(store, ANA, 'ana', { fav: false })).rejects.toMatchObject(refused)
  expect(server.read(`${ANA}/saved/ana`)).toMatchObject({ fav: true })
  expect(server.below(`${LUIS}/saved`)).not.toContain(`${LUIS}/saved/ana`)
})

test('on a slow connection a new device shows the sessions together with their days', async () => {
  writeSession(ANA, 't1')
  server.write(`${ANA}/cal/p1`, { tid: 't1', date: '2026-03-10' })
  server.rule({ delay: 1500 })
  server.rule({ path: `${ANA}/cal`, delay: 500 })
  const device = server.device()
  void device.store.hearServer(`${ANA}/opts/ui`, 1000)
  const reading = shown(ANA, device)
  await vi.advanceTimersByTimeAsync(2000)
  await reading
  expect(getSessionStore()).toMatchObject({ saved: [{ id: 't1' }], places: [{ id: 'p1' }] })
})

test('the sessions on the calendar stay on the screen when they cannot be read again', async () => {
  server.write(`${ANA}/cal/p1`, { tid: 't1', date: '2026-03-05', team: '' })
  const { store } = await shown(ANA)
  server.rule({ path: `${ANA}/cal`, refuse: 'internal' })
  await loadSessions(store, ANA)
  expect(getSessionStore().places).toHaveLength(1)
})

test('the trash keeps sessions for 30 days; then they are deleted with their exercises', async () => {
  const age = (milliseconds: number) => ({ delAt: Date.now() - milliseconds })
  writeSession(ANA, 'live', { savedAt: 5 })
  writeSession(ANA, 'newer', { savedAt: 9 })
  writeSession(ANA, 'kept', age(30 * DAY))
  writeSession(ANA, 'old', age(30 * DAY + 1))
  writeSession(ANA, 'stuck', age(31 * DAY))
  server.rule({ path: `${ANA}/saved/stuck/blocks`, refuse: 'internal' })
  const { store } = await shown(ANA)
  expect(names()).toEqual(['newer', 'live'])
  expect(getSessionStore().trash.map(({ id }) => id)).toEqual(['kept'])
  await vi.advanceTimersByTimeAsync(100)
  await store.flush()
  expect(server.below(`${ANA}/saved`).filter(path => path.includes('old'))).toEqual([])
  expect(server.below(`${ANA}/saved`).filter(path => path.includes('stuck'))).toHaveLength(4)
})

test('offline, nothing is purged: another device may have added exercises', async () => {
  writeSession(ANA, 'old', { delAt: 1 })
  const { client, store } = server.device()
  await store.doc(ANA).collection('saved').get()
  await loadSessionBlocks(store, ANA, 'old')
  client.online = false
  showTree(ANA)
  await loadSessions(store, ANA)
  await vi.advanceTimersByTimeAsync(100)
  client.online = true
  await store.flush()
  expect(server.below(`${ANA}/saved`)).toHaveLength(4)
})

test('a slow read does not undo what was changed or put in the trash meanwhile', async () => {
  writeSession(ANA, 't1')
  writeSession(ANA, 't2', { savedAt: 2 })
  const { store } = await shown(ANA)
  server.rule({ path: `${ANA}/cal`, delay: 3000 })
  const loading = loadSessions(store, ANA)
  await vi.advanceTimersByTimeAsync(1000)
  await patchSession(store, ANA, 't1', { tag: 'rondo' })
  await patchSession(store, ANA, 't2', { delAt: Date.now() })
  await patchSession(store, ANA, 't2', { tag: 'only live ones can be changed' })
  await vi.advanceTimersByTimeAsync(2000)
  await loading
  expect(getSessionStore().saved).toMatchObject([{ id: 't1', tag: 'rondo' }])
  expect(getSessionStore().trash).toMatchObject([{ id: 't2', tag: '' }])
  expect(server.read(`${ANA}/saved/t1`)).toMatchObject({ name: 't1', tag: 'rondo' })
})

test('a change keeps what another device has changed in the session, and brings no deleted session back', async () => {
  for (const id of ['renamed', 'trashed', 'deleted']) writeSession(ANA, id)
  const { store } = await shown(ANA)
  writeSession(ANA, 'renamed', { name: 'Blocajes', total: 90 })
  writeSession(ANA, 'trashed', { delAt: Date.now() })
  server.documents.delete(`${ANA}/saved/deleted`)

  server.rule({ path: `${ANA}/saved`, delay: 100 })
  const changes = ['renamed', 'trashed', 'deleted'].map(id => patchSession(store, ANA, id, { fav: true }))
  const second = patchSession(store, ANA, 'renamed', { tag: 'rondo' })
  expect(getSessionStore().saved).toHaveLength(3)
  await vi.advanceTimersByTimeAsync(150)
  // The answer of the first change doesn't undo the second on the screen.
  expect(getSessionStore().saved).toMatchObject([{ id: 'renamed', tag: 'rondo' }])
  await vi.advanceTimersByTimeAsync(1000)
  await Promise.all([...changes, second])
  const changed = { name: 'Blocajes', total: 90, fav: true, tag: 'rondo' }
  expect(getSessionStore()).toMatchObject({ saved: [changed], trash: [{ id: 'trashed', fav: true }] })
  expect(server.read(`${ANA}/saved/renamed`)).toMatchObject(changed)
  expect(server.read(`${ANA}/saved/trashed`)).toMatchObject({ delAt: Date.now() - 1150 })
  expect(server.read(`${ANA}/saved/deleted`)).toBeUndefined()
})

test('a place is stored without undefined fields and listed last; the undo history is told before each change', async () => {
  const { store } = await shown(ANA)
  const seen: string[] = []
  setPlaceChangeHook(id => seen.push(`${id} of ${getSessionStore().places.length}`))
  const place = { id: 'p1', tid: 't1', date: '2026-03-05', team: '', ts: undefined }
  await savePlace(store, ANA, place)
  await savePlace(store, ANA, { ...place, id: 'p2' })
  await savePlace(store, ANA, { ...place, date: '2026-03-06' })
  expect(getSessionStore().places.map(({ id, date }) => [id, date])).toEqual([
    ['p2', '2026-03-05'],
    ['p1', '2026-03-06'],
  ])
  await store.flush()
  expect(server.read(`${ANA}/cal/p1`)).toEqual({ tid: 't1', date: '2026-03-06', team: '' })
  await deletePlace(store, ANA, 'p2')
  expect(seen).toEqual(['p1 of 0', 'p2 of 1', 'p1 of 2', 'p2 of 2'])
  setPlaceChangeHook(() => {})
})

test('saving a place keeps the day to which another device has moved it, and brings no deleted place back', async () => {
  for (const id of ['moved', 'cleared']) server.write(`${ANA}/cal/${id}`, { tid: 't1', date: '2026-03-05' })
  const { store } = await shown(ANA)
  server.write(`${ANA}/cal/moved`, { tid: 't1', date: '2026-03-07' })
  server.documents.delete(`${ANA}/cal/cleared`)
  for (const place of getSessionStore().places) await savePlace(store, ANA, { ...place, ts: '18:00' })
  await store.flush()
  expect(server.read(`${ANA}/cal/moved`)).toEqual({ tid: 't1', date: '2026-03-07', team: '', ts: '18:00' })
  expect(server.read(`${ANA}/cal/cleared`)).toBeUndefined()
  expect(getSessionStore().places).toMatchObject([{ id: 'moved', date: '2026-03-07', ts: '18:00' }])
})

test("a guest sets marks of his own; the owner's stay as she left them", async () => {
  writeSession(ANA, 't1', { fav: true, ccol: '#C62828' })
  server.write(`${LUIS}/opts/gprefs`, { tag: { trt1: 'Centros' } })
  const lift = server.rule({ path: `${LUIS}/opts/gprefs`, delay: 100 })
  const { store } = server.device()
  void loadViewerMarks(store, LUIS, true)
  showTree(ANA)
  void loadSessions(store, ANA)
  await vi.advanceTimersByTimeAsync(200)
  lift()
  expect(getSessionStore().saved[0]).toMatchObject({ fav: false, tag: 'Centros', ccol: '' })
  await markSession(store, ANA, 't1', { ccol: '#1565C0' })
  expect(getSessionStore().saved[0]).toMatchObject({ fav: false, ccol: '#1565C0' })
  await loadSessions(store, ANA)
  expect(getSessionStore().saved[0]).toMatchObject({ fav: false, ccol: '#1565C0' })

  // The owner opens the same data. Until the lists have been read again, her changes are refused.
  await loadViewerMarks(store, '', false)
  showTree(ANA)
  await expect(patchSession(store, ANA, 't1', { tag: 'x' })).rejects.toMatchObject(refused)
  await loadSessions(store, ANA)
  await markSession(store, ANA, 't1', { tag: 'x' })
  await store.flush()
  expect(server.read(`${ANA}/saved/t1`)).toMatchObject({ fav: true, ccol: '#C62828', tag: 'x' })
  expect(server.read(`${LUIS}/opts/gprefs`)).toEqual({
    fav: {},
    tag: { trt1: 'Centros' },
    col: { trt1: '#1565C0' },
  })
})

test('marks that a guest sets while the list is being read are still there when the new list is shown', async () => {
  for (const id of ['renamed', 'deleted']) writeSession(ANA, id)
  const { store } = server.device({ incrementalCollections: [] })
  await loadViewerMarks(store, LUIS, true)
  showTree(ANA)
  await loadSessions(store, ANA)
  server.rule({ path: `${ANA}/saved`, delay: 100 })
  const loading = loadSessions(store, ANA)
  for (const id of ['renamed', 'deleted']) await markSession(store, ANA, id, { fav: true })
  writeSession(ANA, 'renamed', { name: 'Blocajes' })
  server.documents.delete(`${ANA}/saved/deleted`)
  await vi.advanceTimersByTimeAsync(200)
  await loading
  expect(getSessionStore().saved).toMatchObject([{ name: 'Blocajes', fav: true }])
  await loadViewerMarks(store, '', false)
})

async function enterAsGuest(store: CloudStore): Promise<void> {
  showTree('')
  void loadViewerMarks(store, LUIS, true)
  showTree(ANA)
  await loadSessions(store, ANA)
}

test.each([
  ['the lists are read again', reloadLists],
  ['the guest enters again', enterAsGuest],
])("a guest's mark stays on the screen when %s before it is saved", async (_, readAgain) => {
  writeSession(ANA, 't1')
  const { store, client } = server.device()
  await enterAsGuest(store)
  server.rule({ path: LUIS, delay: 100 })
  client.queueMs = 1000
  const marking = markSession(store, ANA, 't1', { fav: true })
  const reading = readAgain(store)
  await vi.advanceTimersByTimeAsync(500)
  // The lists don't wait for the mark: on a silent connection it takes many seconds.
  await reading
  expect(getSessionStore().saved).toMatchObject([{ fav: true }])
  await vi.advanceTimersByTimeAsync(1000)
  await marking
  expect(getSessionStore().saved).toMatchObject([{ fav: true }])
  await loadViewerMarks(store, '', false)
})

test('when a guest sets two marks in quick succession and neither can be saved, both disappear', async () => {
  writeSession(ANA, 't1')
  const { store, client } = server.device()
  await loadViewerMarks(store, LUIS, true)
  showTree(ANA)
  await loadSessions(store, ANA)
  const before = getSessionStore().saved
  client.isFull = true
  const marking = [{ fav: true }, { tag: 'x' }].map(marks => markSession(store, ANA, 't1', marks))
  expect(getSessionStore().saved).toMatchObject([{ fav: true, tag: 'x' }])
  await Promise.allSettled(marking)
  expect(getSessionStore().saved).toEqual(before)
  await loadSessions(store, ANA)
  expect(getSessionStore().saved).toEqual(before)
  await loadViewerMarks(store, '', false)
})

test("a guest's marks that could not be read are not replaced by the next one", async () => {
  server.write(`${LUIS}/opts/gprefs`, { fav: { trt1: true }, tag: { ext9: 'x' }, col: {} })
  const { store } = server.device()
  const lift = server.rule({ path: LUIS, refuse: 'unavailable' })
  await expect(loadViewerMarks(store, LUIS, true)).rejects.toMatchObject(refused)
  await expect(markSession(store, ANA, 't2', { fav: true })).rejects.toMatchObject(refused)
  expect(viewerMarksAreUnread()).toBe(true)
  lift()
  await markSession(store, ANA, 't2', { fav: true })
  expect(viewerMarksAreUnread()).toBe(false)
  await store.flush()
  expect(server.read(`${LUIS}/opts/gprefs`)).toEqual({
    fav: { trt1: true, trt2: true },
    tag: { ext9: 'x' },
    col: {},
  })
  await loadViewerMarks(store, '', false)
})

test('old summaries are completed one after the other, once each, and only for the profile shown', async () => {
  const incomplete = { cx: undefined, tmin: undefined }
  for (const id of ['t1', 't2', 't3']) writeSession(ANA, id, { cx: undefined, tmin: undefined })
  writeSession(ANA, 'done', { cx: 0, tmin: { principal: 99 } })
  const { store } = await shown(ANA)
  const both = [backfillSummaries(store, ANA), backfillSummaries(store, ANA)]
  await vi.advanceTimersByTimeAsync(300)
  showTree(LUIS)
  await vi.advanceTimersByTimeAsync(1000)
  await Promise.all(both)
  const complete = { cx: 0, tmin: { calentamiento: 0, principal: 30, calma: 0 } }
  expect(server.read(`${ANA}/saved/t1`)).toMatchObject(complete)
  expect(server.read(`${ANA}/saved/t2`)).toMatchObject(complete)
  expect(server.read(`${ANA}/saved/t3`)).toMatchObject(incomplete)
  expect(server.read(`${ANA}/saved/done`)).toMatchObject({ tmin: { principal: 99 } })
  expect(server.log.filter(({ kind }) => kind === 'write')).toHaveLength(2)
})

test('a session that is deleted while its summary is completed stays deleted', async () => {
  writeSession(ANA, 't1', { tmin: undefined })
  const { store } = await shown(ANA)
  server.rule({ path: `${ANA}/saved/t1`, only: 'write', delay: 100 })
  const completing = backfillSummaries(store, ANA)
  await vi.advanceTimersByTimeAsync(50)
  server.documents.delete(`${ANA}/saved/t1`)
  await vi.advanceTimersByTimeAsync(1000)
  await completing
  expect(server.read(`${ANA}/saved/t1`)).toBeUndefined()
})
