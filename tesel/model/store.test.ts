import 'fake-indexeddb/auto'
import { forceCloseDatabase, IDBObjectStore } from 'fake-indexeddb'
import { afterEach, expect, test, vi } from 'vitest'
import { createIndexedStore, createMemoryStore } from './store.ts'
import { board } from './test-items.ts'

let databases = 0
async function openStore() {
  const store = createIndexedStore(`test-${++databases}`)
  await store.open()
  return store
}

afterEach(() => vi.restoreAllMocks())

test('keeps boards and values across page loads', async () => {
  const store = await openStore()
  expect([await store.all(), await store.get('folders'), store.readFailed]).toEqual([[], undefined, false])
  expect(await store.put(board('a'))).toBe(true)
  await store.put(board('b'))
  await store.del('a')
  await store.set('folders', [{ id: 'f' }])

  const reloaded = createIndexedStore(`test-${databases}`)
  await reloaded.open()
  expect(await reloaded.all()).toEqual([board('b')])
  expect(await reloaded.get('folders')).toEqual([{ id: 'f' }])
})

test('stores a board as it was at the call, even if it changes before it is written', async () => {
  for (const store of [await openStore(), createMemoryStore()]) {
    const changing = board('a', { title: 'antes' })
    const writing = store.put(changing)
    changing.title = 'después'
    await writing
    expect((await store.all())[0]!.title).toBe('antes')
  }
})

test('other windows are told what was stored or deleted', async () => {
  const store = await openStore()
  const heard = vi.fn()
  createIndexedStore(`test-${databases}`).follow(heard)
  await store.put(board('a'))
  await store.set('folders', [])
  await store.del('a')
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(3))
  expect(heard.mock.calls.flat()).toEqual([
    { board: board('a') },
    { key: 'folders', value: [] },
    { gone: 'a' },
  ])
})

test('an unreadable board does not hide the others, but sets `readFailed`', async () => {
  const store = await openStore()
  for (const id of ['a', 'b', 'c']) await store.put(board(id))
  const fail = () => {
    throw new DOMException('damaged', 'DataError')
  }
  vi.spyOn(IDBObjectStore.prototype, 'getAll').mockImplementation(fail)
  expect(await store.all()).toHaveLength(3)
  expect(store.readFailed).toBe(false)

  const get = IDBObjectStore.prototype.get
  vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementation(function (this: IDBObjectStore, key) {
    return key === 'b' ? fail() : get.call(this, key)
  })
  expect((await store.all()).map(({ id }) => id)).toEqual(['a', 'c'])
  expect(store.readFailed).toBe(true)
})

test('writing on a full device returns false instead of throwing', async () => {
  const store = await openStore()
  vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  expect(await store.put(board('a'))).toBe(false)
  await store.set('folders', [])
})

test('without a database, boards and values are kept as long as the page is open', async () => {
  function refuse(): never {
    throw new DOMException('private', 'SecurityError')
  }
  vi.spyOn(indexedDB, 'open').mockImplementation(refuse)
  vi.spyOn(globalThis, 'BroadcastChannel').mockImplementation(refuse)
  const store = await openStore()
  expect(await store.put(board('a'))).toBe(false)
  await store.set('draft', { dirty: true })
  expect(await store.all()).toEqual([board('a')])
  expect(await store.get('draft')).toEqual({ dirty: true })
})

test('connects again when the browser closes the database', async () => {
  const open = vi.spyOn(indexedDB, 'open')
  const store = await openStore()
  await store.put(board('a'))
  forceCloseDatabase(open.mock.results[0]!.value.result)
  expect(await store.put(board('b'))).toBe(true)
  expect(await store.all()).toHaveLength(2)
})

test('in the planner’s frame no draft is kept', async () => {
  const store = createMemoryStore()
  expect(await store.put(board('a'))).toBe(true)
  await store.set('draft', { dirty: true })
  await store.set('profile', { name: 'Marta' })
  expect([await store.get('draft'), await store.get('profile')]).toEqual([undefined, { name: 'Marta' }])
})
