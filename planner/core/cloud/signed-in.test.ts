import { beforeEach, expect, test, vi } from 'vitest'
import type { MemoryClient } from './memory-client.ts'
import { closeCloud, cloudStore, onCloudEvent, openCloud, readServerDoc } from './signed-in.ts'

const opened = vi.hoisted(() => [] as MemoryClient[])

vi.mock('./firestore-client.ts', async () => {
  const { MemoryServer } = await import('./memory-client.ts')
  const server = new MemoryServer()
  return {
    openDatabase() {
      opened.push(server.device().client)
      return opened.at(-1)
    },
  }
})

const DOC = 'data/users/u1/a_u1_meta'

beforeEach(async () => {
  await closeCloud()
  opened.length = 0
  vi.stubGlobal('window', new EventTarget())
})

test('the store works while somebody is signed in', async () => {
  const closed = 'La nube no está abierta (no hay sesión)'
  expect(() => cloudStore.doc(DOC)).toThrow(closed)
  expect([cloudStore.persistent(), await cloudStore.pendingWrites()]).toEqual([false, false])
  await cloudStore.flush(1)
  await openCloud()
  await openCloud()
  expect(opened).toHaveLength(1)
  await cloudStore.doc(DOC).set({ onboarded: true })
  expect((await cloudStore.doc(DOC).get()).data()).toEqual({ onboarded: true })
  await closeCloud()
  expect(() => cloudStore.doc(DOC)).toThrow(closed)
})

test('a document counts as missing only if the server itself says so', async () => {
  expect(await readServerDoc(DOC)).toBeUndefined()
  await openCloud()
  await cloudStore.doc(DOC).set({ t: 1 })
  expect(await readServerDoc(DOC)).toEqual({ exists: true, data: { t: 1 } })
  expect(await readServerDoc(`${DOC}2`)).toEqual({ exists: false })
  opened[0]!.online = false
  expect(await readServerDoc(`${DOC}2`)).toBeUndefined()
})

test('`closeCloud(true)` forgets, for every account, how far its collections were read', async () => {
  vi.stubGlobal('localStorage', {
    'velmar-sync-data/users/u1/a/saved': '1',
    'velmar-sync-b': '2',
    other: '3',
  })
  Object.defineProperty(localStorage, 'removeItem', {
    value: (key: string) => delete (localStorage as unknown as Record<string, string>)[key],
  })
  await closeCloud()
  expect(Object.keys(localStorage)).toHaveLength(3)
  await closeCloud(true)
  expect(Object.keys(localStorage)).toEqual(['other'])
  vi.unstubAllGlobals()
})

test('a refused write is reported to the page, and once in the console', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const heard = vi.fn()
  const stop = onCloudEvent('velmar-cloud-error', heard)
  await openCloud()
  const refusal = Object.assign(new Error('no'), { code: 'permission-denied' })
  opened[0]!.commit = async () => ({ uploaded: Promise.reject(refusal) })
  await cloudStore.doc(DOC).set({})
  await vi.waitFor(() => expect(heard).toHaveBeenCalledWith({ path: DOC, code: 'permission-denied' }))
  expect(warn.mock.calls).toEqual([['[nube] No se pudo subir un cambio', DOC, refusal]])
  stop()
  warn.mockRestore()
})
