import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { lastSegment } from './encode.ts'
import { MemoryServer } from './memory-client.ts'
import { type CollectionHandle, type CollectionSnapshot, createCloudStore } from './store.ts'
import { updateDoc } from './update-doc.ts'

const TREE = 'data/users/u1/a_u1_plan'
const MINUTE = 60_000
const HOUR = 60 * MINUTE

let server: MemoryServer

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  server = new MemoryServer()
})
afterEach(() => vi.useRealTimers())

const ids = ({ docs }: CollectionSnapshot) => docs.map(doc => doc.id)

/** How long a call takes, by the test's fake clock. */
async function timed<T>(call: Promise<T>): Promise<{ result: T | string; ms: number }> {
  const start = Date.now()
  const settled = call.then(
    result => ({ result, ms: Date.now() - start }),
    error => ({ result: error.code as string, ms: Date.now() - start }),
  )
  await vi.advanceTimersByTimeAsync(MINUTE)
  return settled
}

test('a slow server is waited for 8 s, then the copy on the device answers', async () => {
  server.write(`${TREE}/opts/ui`, { n: 1 })
  const { store } = server.device()
  const known = store.doc(`${TREE}/opts/ui`)
  expect((await known.get()).data()).toEqual({ n: 1 })

  server.rule({ delay: 9000 })
  const late = await timed(known.get())
  expect(late.ms).toBe(8000)
  expect(late.result).toMatchObject({ exists: true, fromCache: true })
  expect(await timed(store.doc(`${TREE}/opts/lists`).get())).toEqual({
    ms: 8000,
    result: 'velmar/offline-no-data',
  })
})

test('while the server is silent, only the first read waits the full 8 s for it', async () => {
  const { store } = server.device()
  const [lists, ui] = [store.doc(`${TREE}/opts/lists`), store.doc(`${TREE}/opts/ui`)]
  const blocks = store.doc(`${TREE}/saved/t1`).collection('blocks')
  await Promise.all([lists.get(), ui.get(), blocks.get()])
  const speak = server.rule({ delay: 20_000 })
  const start = Date.now()
  const inTurn = lists.get().then(async () => {
    await ui.get()
    await blocks.get()
    return Date.now() - start
  })
  await vi.advanceTimersByTimeAsync(12_000)
  // 8 s for the first read, then 2 s for each of the others.
  expect(await inTurn).toBe(12_000)
  // A document that the device has no copy of waits the full 8 s, too.
  expect(await timed(store.doc(`${TREE}/opts/club`).get())).toEqual({
    ms: 8000,
    result: 'velmar/offline-no-data',
  })

  speak()
  server.rule({ delay: 5000 })
  server.write(`${TREE}/opts/ui`, { n: 2 })
  expect((await timed(ui.get())).result).toMatchObject({ fromCache: false })
})

test('if the server is silent from the start, screens show the copy at once; changes still ask the server', async () => {
  const { store } = server.device()
  const [lists, ui, places] = [
    store.doc(`${TREE}/opts/lists`),
    store.doc(`${TREE}/opts/ui`),
    store.doc(TREE).collection('cal'),
  ]
  const known = [lists, ui, places]
  await Promise.all(known.map(one => one.get()))
  const speak = server.rule({ silent: true })
  const end = vi.fn()
  void store.hearServer(lists.path, 2000).then(end)
  // The server counts as silent after 2 s. Reads that have begun before wait until then; later ones don't wait.
  for (const ms of [2000, 0]) {
    const start = Date.now()
    const shown = known.map(one => one.get().then(({ fromCache }) => [fromCache, Date.now() - start]))
    await vi.advanceTimersByTimeAsync(ms)
    expect(await Promise.all(shown)).toEqual(known.map(() => [true, ms]))
  }
  server.write(ui.path, { n: 1 })
  speak()
  await updateDoc(store, ui.path, stored => ({ ...(stored as object), m: 2 }))
  expect(server.read(ui.path)).toEqual({ n: 1, m: 2 })

  await vi.advanceTimersByTimeAsync(11_000)
  expect(end.mock.calls).toEqual([[true]])
  expect((await ui.get()).fromCache).toBe(false)
  expect(await store.hearServer(lists.path, 2000)).toBe(false)
})

test('offline, a device answers at once with documents that it has read before, and fails for others', async () => {
  server.write(`${TREE}/saved/t1`, { name: 'Uno' })
  const { store, client } = server.device()
  await store.doc(`${TREE}/saved/t1`).get()
  await store.doc(`${TREE}/opts/ui`).get()
  client.online = false

  expect((await timed(store.doc(`${TREE}/saved/t1`).get())).ms).toBe(0)
  // This document is known to be missing: that is an answer, not a failure.
  expect((await store.doc(`${TREE}/opts/ui`).get()).exists).toBe(false)
  await expect(store.doc(`${TREE}/opts/lists`).get()).rejects.toMatchObject({
    code: 'velmar/offline-no-data',
    message: 'Conéctate a Internet la primera vez para descargar tus datos en este aparato.',
  })
  expect(await store.doc(TREE).collection('saved').get()).toMatchObject({ size: 1, fromCache: true })
  expect(await store.doc(TREE).collection('cal').get()).toMatchObject({ size: 0, fromCache: true })
  await expect(store.doc(TREE).collection('cal').getToldByServer()).rejects.toMatchObject({
    code: 'velmar/offline-no-data',
  })
})

test('what the server refuses is a failure, not a reason to show the copy', async () => {
  server.write(`${TREE}/opts/ui`, { n: 1 })
  const { store } = server.device()
  await store.doc(`${TREE}/opts/ui`).get()
  server.rule({ path: TREE, refuse: 'permission-denied' })
  await expect(store.doc(`${TREE}/opts/ui`).get()).rejects.toMatchObject({ code: 'permission-denied' })
})

test('writes are queued at once, uploaded in order, and a refused one is reported', async () => {
  const onWriteError = vi.fn()
  const { store, client } = server.device({ onWriteError })
  client.online = false
  const doc = store.doc(`${TREE}/opts/ui`)
  await doc.set({ n: 1, p: [[1]] })
  await doc.set({ n: 2 })
  expect((await doc.get()).data()).toEqual({ n: 2 })
  expect((await timed(store.pendingWrites())).result).toBe(true)
  expect((await timed(store.flush(6000))).result).toBe('velmar/pending')

  client.online = true
  await store.flush()
  expect(server.read(`${TREE}/opts/ui`)).toEqual({ n: 2 })
  expect(await store.pendingWrites()).toBe(false)

  server.rule({ only: 'write', refuse: 'permission-denied' })
  await store.deleteDocs([`${TREE}/opts/ui`])
  await store.flush()
  expect(onWriteError).toHaveBeenCalledWith(
    expect.objectContaining({ code: 'permission-denied' }),
    `${TREE}/opts/ui`,
  )
  await expect(doc.set({ t: 'x'.repeat(900_000) })).rejects.toMatchObject({ code: 'velmar/doc-too-large' })
})

test.each([
  ['resource-exhausted', 1],
  ['unavailable', 0],
])('a write that waits for a minute is reported only if the server takes none: %s', async (code, reports) => {
  const onWriteError = vi.fn()
  const { store, client } = server.device({ onWriteError })
  client.online = false
  vi.spyOn(client, 'tryWriting').mockRejectedValue({ code })
  await store.doc(`${TREE}/opts/ui`).set({ n: 1 })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onWriteError).toHaveBeenCalledTimes(reports)
  // The next page reports it, too.
  createCloudStore(client, { onWriteError, storage: null })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(onWriteError).toHaveBeenCalledTimes(2 * reports)
})

test('a write counts as saved once the device has queued it; a full device refuses it', async () => {
  const { store, client } = server.device()
  client.online = false
  client.queueMs = 2000
  const { set } = store.doc(`${TREE}/saved/t1`)
  expect((await timed(Promise.all([set({ n: 1 }), store.deleteDocs([`${TREE}/saved/t2`])]))).ms).toBe(4000)
  const saving = set({ n: 2 })
  expect(store.isSaving()).toBe(true)
  await timed(saving)
  expect(store.isSaving()).toBe(false)

  client.isFull = true
  expect(await timed(set({ n: 3 }))).toEqual({ ms: 2000, result: 'velmar/device-full' })
  expect(await timed(store.deleteDocs([`${TREE}/saved/t1`]))).toMatchObject({ result: 'velmar/device-full' })
  client.online = true
  client.isFull = false
  await timed(store.flush())
  expect(server.read(`${TREE}/saved/t1`)).toEqual({ n: 2 })
})

test('documents written together are one commit; if that is too heavy, one commit each, and deletions last', async () => {
  const { store, client } = server.device()
  const commit = vi.spyOn(client, 'commit')
  const t = 'x'.repeat(890_000)
  const documents = [...'abcdefghij'].map(id => [`${TREE}/blocks/${id}`, { t }] as const)
  const write = () => store.writeDocs([[`${TREE}/blocks/old`], ...documents])
  await write()
  // Deleted documents count towards the weight of a commit, too.
  await store.doc(`${TREE}/blocks/old`).set({ t })
  await write()
  // The last letters of the paths in each commit; the "d" before "abc" and at the end is that of `old`.
  const ids = commit.mock.calls.map(([writes]) => writes.map(([path]) => path.at(-1)).join(''))
  expect(ids).toEqual(['dabcdefghij', 'd', ...'abcdefghij', 'd'])
  // If one document is too large, none is written.
  const tooLarge = [`${TREE}/a/c`, { t: 'x'.repeat(900_000) }] as const
  await expect(store.writeDocs([[`${TREE}/a/b`, {}], tooLarge])).rejects.toThrow()
  await store.flush()
  expect(server.read(`${TREE}/a/b`)).toBeUndefined()
})

test('what would be lost with the page counts as unsaved: a queue in memory, a change that is still reading', async () => {
  const { store, client } = server.device()
  client.isPersistent = false
  client.online = false
  await store.doc(`${TREE}/opts/ui`).set({ n: 1 })
  await vi.advanceTimersByTimeAsync(0)
  expect(store.isSaving()).toBe(true)
  client.online = true
  await store.flush()
  expect(store.isSaving()).toBe(false)

  client.isPersistent = true
  server.rule({ only: 'read', silent: true })
  const change = updateDoc(store, `${TREE}/opts/ui`, () => ({ n: 2 }))
  expect(store.isSaving()).toBe(true)
  expect((await timed(store.flush(6000))).result).toBe('velmar/pending')
  await change
  await store.flush()
  expect(server.read(`${TREE}/opts/ui`)).toEqual({ n: 2 })
})

test('the late answer for a collection is passed on, and reported if it differs from the copy', async () => {
  const onChanged = vi.fn()
  const { store } = server.device({ onChanged })
  for (const id of ['t1', 't2']) server.write(`${TREE}/saved/${id}`, {})
  const saved = store.doc(TREE).collection('saved')
  const lift = server.rule({ delay: 20_000 })

  const reading = saved.get()
  await vi.advanceTimersByTimeAsync(8000)
  const first = await reading
  expect(first).toMatchObject({ size: 0, fromCache: true, isUnread: true })
  await vi.advanceTimersByTimeAsync(12_000)
  expect(await first.late).toMatchObject({ size: 2, fromCache: false })
  expect(onChanged.mock.calls).toEqual([[`${TREE}/saved`]])

  // Now the device has both documents, and reads them without the server.
  lift()
  server.log.length = 0
  expect((await saved.get()).size).toBe(2)
  expect(server.log).toEqual([])
})

test('after 8 s the copy is shown; a document that the device lacks is waited for while data are arriving', async () => {
  const { store, client } = server.device()
  const body = store.doc(`${TREE}/exb/x1`)
  const blocks = store.doc(`${TREE}/saved/t1`).collection('blocks')
  const library = store.doc(TREE).collection('ex')
  for (const path of [body.path, `${blocks.path}/b1`, `${library.path}/x1`, `${TREE}/opts/ui`])
    server.write(path, { n: 1 })
  await store.doc(`${TREE}/opts/ui`).get()
  server.rule({ delay: 50_000 })
  client.isHearing = true
  const whole = blocks.get().then(({ late }) => late)
  const asked = [
    store.doc(`${TREE}/opts/ui`).get(),
    library.get(),
    body.get(),
    whole,
    blocks.getToldByServer(),
  ]
  const times = asked.map(answer => timed<unknown>(answer).then(({ ms }) => ms))
  expect(await Promise.all(times)).toEqual([8000, 8000, 50_000, 50_000, 50_000])
})

test('a list that was never read is "arriving" while data come in; the screens are told when that changes', async () => {
  const onChanged = vi.fn()
  const { store, client } = server.device({ onChanged })
  const library = store.doc(TREE).collection('ex')
  server.rule({ silent: true })
  client.isHearing = true
  const first = library.get()
  await vi.advanceTimersByTimeAsync(8000)
  expect(await first).toMatchObject({ size: 0, isUnread: 'arriving' })
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(onChanged).not.toHaveBeenCalled()
  client.isHearing = false
  await vi.advanceTimersByTimeAsync(1000)
  expect(onChanged.mock.calls).toEqual([[library.path]])
  for (let times = 0; times < 3; times++)
    expect((await timed(library.get())).result).toMatchObject({ isUnread: true })
  expect(onChanged).toHaveBeenCalledTimes(1)
  client.isHearing = true
  await vi.advanceTimersByTimeAsync(1000)
  expect(onChanged).toHaveBeenCalledTimes(2)
  expect((await timed(library.get())).result).toMatchObject({ isUnread: 'arriving' })
})

/** Two devices of one account. The first read all of `saved` two minutes ago. */
async function twoDevices() {
  for (const id of ['t1', 't2', 't3']) server.write(`${TREE}/saved/${id}`, { name: id })
  const onChanged = vi.fn()
  const phone = server.device({ onChanged })
  const saved = phone.store.doc(TREE).collection('saved')
  await saved.get()
  const tablet = server.device().store.doc(TREE).collection('saved')
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  server.log.length = 0
  return { phone, saved, tablet, onChanged }
}

const kinds = () =>
  server.log.filter(entry => !['write', 'delete'].includes(entry.kind)).map(({ kind }) => kind)

/** Reads the collection, and lets the check for changes in the background end. */
async function readAndCheck(saved: CollectionHandle) {
  const answer = await saved.get()
  await vi.advanceTimersByTimeAsync(0)
  return answer
}

test('a large collection is read in full once a day, and checked for changes every two minutes', async () => {
  const { saved, phone, onChanged } = await twoDevices()
  expect((await readAndCheck(saved)).size).toBe(3)
  expect(kinds()).toEqual(['query', 'count'])
  await vi.advanceTimersByTimeAsync(2 * MINUTE - 1)
  await readAndCheck(saved)
  expect(kinds()).toEqual(['query', 'count'])
  await vi.advanceTimersByTimeAsync(1)
  await readAndCheck(saved)
  expect(kinds()).toEqual(['query', 'count', 'query', 'count'])
  expect(onChanged).not.toHaveBeenCalled()

  const key = `velmar-sync-${TREE}/saved`
  const firstRead = Number(phone.storage.getItem(key))
  server.log.length = 0
  vi.setSystemTime(firstRead + 24 * HOUR + 1)
  await readAndCheck(saved)
  expect(kinds()).toEqual(['collection'])
  expect(phone.storage.getItem(key)).toBe(String(firstRead + 24 * HOUR + 1))

  // The device's clock was ahead, and is set right: the last full read then lies in the future.
  server.log.length = 0
  vi.setSystemTime(firstRead)
  await readAndCheck(saved)
  expect(kinds()).toEqual(['collection'])
})

test('changes and deletions by another device are found in the background, and announced', async () => {
  const { saved, tablet, onChanged } = await twoDevices()
  await tablet.doc('t2').set({ name: 'Nuevo' })
  await vi.advanceTimersByTimeAsync(1)
  expect((await readAndCheck(saved)).docs[1]!.data()).toEqual({ name: 't2' })
  expect(onChanged).toHaveBeenCalledTimes(1)
  expect((await saved.get()).docs[1]!.data()).toEqual({ name: 'Nuevo' })
  expect(kinds()).not.toContain('collection')

  await tablet.doc('t3').delete()
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  await readAndCheck(saved)
  expect(onChanged).toHaveBeenCalledTimes(2)
  expect(ids(await saved.get())).toEqual(['t1', 't2'])
})

test('the deletion of the newest document by another device is announced', async () => {
  const { saved, tablet, onChanged } = await twoDevices()
  await tablet.doc('t3').delete()
  await vi.advanceTimersByTimeAsync(1)
  await readAndCheck(saved)
  expect(onChanged).toHaveBeenCalledOnce()
  expect(ids(await saved.get())).toEqual(['t1', 't2'])
})

test('two devices that write their own documents, online and offline, end with the same list', async () => {
  for (let seed = 1; seed <= 200; seed++) {
    const random = randomNumbers(seed)
    const oneOf = <T>(choices: readonly T[]) => choices[Math.floor(random() * choices.length)]!
    server = new MemoryServer()
    const devices = ['a', 'b'].map(name => listingDevice(name))
    for (let step = 0; step < 40; step++) {
      const device = oneOf(devices)
      const doc = device.saved.doc(device.name + oneOf([1, 2, 3]))
      const actions = [
        () => doc.set({ step }),
        () => doc.set({ step }),
        () => doc.delete(),
        device.list,
        () => {
          device.client.online = !device.client.online
        },
      ]
      await oneOf(actions)()
      await vi.advanceTimersByTimeAsync(oneOf([1, 1000, 3 * MINUTE]))
    }
    for (const { client } of devices) client.online = true
    await vi.advanceTimersByTimeAsync(3 * MINUTE)
    const stored = server
      .below(TREE)
      .sort()
      .map(path => [lastSegment(path), server.read(path)])
    for (const device of devices) {
      await device.list()
      await vi.advanceTimersByTimeAsync(1)
      expect(device.shown, `seed ${seed}`).toEqual(stored)
    }
  }
}, 60_000)

/** Shows the list as the planner does: when asked to, and when the store announces a change. */
function listingDevice(name: string) {
  const { client, store } = server.device({ onChanged: () => void device.list() })
  const device = {
    name,
    client,
    saved: store.doc(TREE).collection('saved'),
    shown: [] as unknown[],
    async list() {
      device.shown = (await device.saved.get()).docs.map(doc => [doc.id, doc.data()])
    },
  }
  return device
}

test('a check for changes that failed is repeated at the next read', async () => {
  const { saved } = await twoDevices()
  const lift = server.rule({ refuse: 'unavailable' })
  await readAndCheck(saved)
  lift()
  server.log.length = 0
  await readAndCheck(saved)
  expect(kinds()).toEqual(['query', 'count'])
})

test('writes on their way are no reason to read everything again', async () => {
  const { saved } = await twoDevices()
  server.rule({ only: 'write', delay: 500 })
  saved.doc('t4').set({})
  const reading = saved.get()
  await vi.advanceTimersByTimeAsync(100)
  saved.doc('t5').set({})
  await vi.advanceTimersByTimeAsync(5000)
  expect((await reading).size).toBe(4)
  expect(kinds()).not.toContain('collection')
})

test('a device that lost its copy reads everything, however recent the last full read', async () => {
  const { saved, phone } = await twoDevices()
  await phone.client.clear()
  server.rule({ only: 'write', silent: true })
  saved.doc('t4').set({})
  expect(ids(await saved.get())).toEqual(['t1', 't2', 't3', 't4'])
})

test('without a lasting copy, large collections are followed as a whole, and no read is noted for later', async () => {
  const onChanged = vi.fn()
  const { store, client, storage } = server.device({ onChanged })
  client.isPersistent = false
  const saved = store.doc(TREE).collection('saved')
  for (const id of ['t1', 't2']) server.write(`${saved.path}/${id}`, {})
  await vi.advanceTimersByTimeAsync(HOUR)
  await saved.get()
  server.documents.delete(`${saved.path}/t1`)
  await vi.advanceTimersByTimeAsync(1)
  expect(ids(await saved.getFromCache())).toEqual(['t2'])
  store.follow([saved.path])
  await vi.advanceTimersByTimeAsync(1)
  server.documents.delete(`${saved.path}/t2`)
  await vi.advanceTimersByTimeAsync(1)
  expect([onChanged.mock.calls, storage.length]).toEqual([[[saved.path]], 0])
})

test('collections are emptied whole: what only the server knows, what the device has read, what it just wrote', async () => {
  const [one, two] = [`${TREE}/saved/t1/blocks`, `${TREE}/saved/t2/blocks`]
  for (const path of [`${one}/a`, `${two}/a`, `${two}/b`]) server.write(path, { pic: 'x' })
  const { store } = server.device()
  await store.doc(`${two}/a`).get()
  await store.doc(`${one}/new`).set({})
  await store.emptyCollections([one, two])
  await store.flush()
  expect(server.below(TREE)).toEqual([])
  for (const path of [`${one}/new`, `${two}/a`])
    expect((await store.doc(path).getFromCache()).exists).toBe(false)
})

test("if the server is unavailable, the device's copy answers; offline the server is not even asked", async () => {
  server.write(`${TREE}/opts/ui`, { n: 1 })
  let isOnline = true
  const doc = server.device({ isOnline: () => isOnline }).store.doc(`${TREE}/opts/ui`)
  await doc.get()
  const lift = server.rule({ refuse: 'unavailable' })
  expect(await doc.get()).toMatchObject({ exists: true, fromCache: true })

  lift()
  isOnline = false
  const refused = [doc.getToldByServer(), doc.transact(() => ({})), doc.collection('blocks').idsFromServer()]
  for (const call of refused) await expect(call).rejects.toMatchObject({ code: 'velmar/offline-no-data' })
  expect(await doc.get()).toMatchObject({ fromCache: true })
})

test('a transaction that was given up does not write over a later one', async () => {
  const doc = server.device().store.doc(`${TREE}/opts/ui`)
  const lift = server.rule({ only: 'write', delay: 20_000 })
  const first = doc.transact(() => ({ n: 1 })).catch(error => error.code)
  await vi.advanceTimersByTimeAsync(8000)
  expect(await first).toBe('velmar/offline-no-data')
  lift()
  await doc.transact(() => ({ n: 2 }))
  await vi.advanceTimersByTimeAsync(MINUTE)
  expect(server.read(doc.path)).toEqual({ n: 2 })
})
