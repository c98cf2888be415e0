import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { lastingClient } from './lasting-client.ts'
import { MemoryClient, MemoryServer } from './memory-client.ts'
import { createCloudStore } from './store.ts'
import { updateDoc } from './update-doc.ts'

const FOLDERS = 'data/users/u1/plan/opts/lists'

let server: MemoryServer
beforeEach(() => {
  vi.useFakeTimers()
  server = new MemoryServer()
})
afterEach(() => void vi.useRealTimers())

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

/** A device's store, and what its page does when the database's client has ended. */
function device(open: () => MemoryClient, isPersistent: boolean) {
  const persistent = () => isPersistent
  const { client, hearEnd } = lastingClient(open, persistent, () => void store.followAnew())
  const news: string[] = []
  const store = createCloudStore(Object.assign(new MemoryClient(server), client, { persistent }), {
    storage: null,
    onChanged: path => news.push(path),
  })
  return { client, store, hearEnd, news }
}

test('after an end, a change on a slow line keeps what another device has changed meanwhile', async () => {
  server.write(FOLDERS, { folders: ['Lunes'] })
  const storage = new MemoryClient(server)
  const { store, hearEnd } = device(() => storage, true)
  store.follow([FOLDERS])
  await pass(10_000)
  const mend = server.rule({ delay: 4000 })
  hearEnd()
  server.write(FOLDERS, { folders: ['Lunes', 'Martes'] })
  const changed = updateDoc(store, FOLDERS, before => ({
    folders: [...(before as { folders: string[] }).folders, 'Miércoles'],
  }))
  await pass(10_000)
  await changed
  mend()
  await pass(10_000)
  expect(server.read(FOLDERS)).toEqual({ folders: ['Lunes', 'Martes', 'Miércoles'] })
})

test('after two ends, a page hears of what the copy has learnt from another tab meanwhile', async () => {
  server.write(FOLDERS, { n: 1 })
  const storage = new MemoryClient(server)
  const { store, hearEnd, news } = device(() => storage, true)
  store.follow([FOLDERS])
  for (let i = 0; i < 2; i++) {
    await pass(1000)
    hearEnd()
  }
  server.write(FOLDERS, { n: 2 })
  await storage.server.doc(FOLDERS)
  news.length = 0
  await pass(10_000)
  expect(news).toEqual([FOLDERS])
})

test('on a device without storage, the next client uploads what the last one had only in memory', async () => {
  const { store, hearEnd } = device(() => new MemoryClient(server), false)
  const answer = server.rule({ only: 'write', silent: true })
  for (const n of [1, 2]) await store.doc(FOLDERS).set({ n })
  hearEnd()
  await pass(1000)
  hearEnd()
  expect(store.isSaving()).toBe(true)
  answer()
  await pass(1000)
  expect([server.read(FOLDERS), store.isSaving()]).toEqual([{ n: 2 }, false])
})

test('a sign-out just after two ends learns at once that nothing waits, and leaves no client open', async () => {
  const open = vi.fn(() => new MemoryClient(server))
  const { client, store, hearEnd } = device(open, true)
  store.follow([FOLDERS])
  hearEnd()
  await pass(1000)
  hearEnd()
  const isWaiting = store.pendingWrites()
  await pass(400)
  expect(await isWaiting).toBe(false)
  hearEnd()
  const opened = open.mock.calls.length
  await client.close()
  void store.doc(FOLDERS).get()
  await pass(30_000)
  expect(open).toHaveBeenCalledTimes(opened)
})
