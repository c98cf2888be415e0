import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'

const page = new EventTarget()
vi.stubGlobal('navigator', { vendor: 'Apple Computer, Inc.' })
vi.stubGlobal('addEventListener', page.addEventListener.bind(page))
await import('./safari-database.ts')

function open(name: string): Promise<IDBDatabase> {
  return new Promise(opened => {
    const request = indexedDB.open(name)
    request.onupgradeneeded = () => request.result.createObjectStore('notes')
    request.onsuccess = () => opened(request.result)
  })
}

function ended(transaction: IDBTransaction): Promise<string> {
  return new Promise(resolve => {
    for (const end of ['complete', 'abort']) transaction.addEventListener(end, () => resolve(end))
  })
}

test('a transaction that the engine aborts without a reason gets an error', async () => {
  const transaction = (await open('full')).transaction('notes', 'readwrite')
  const end = ended(transaction)
  // Safari aborts like this when the device is full.
  transaction.abort()
  expect(await end).toBe('abort')
  expect(transaction.error).toMatchObject({ name: 'QuotaExceededError' })
})

test('a page kept in memory locks no database once the user has left it, and its last write is stored', async () => {
  const database = await open('left')
  const start = () => database.transaction('notes', 'readwrite')
  const finish = (transaction: IDBTransaction) => {
    transaction.objectStore('notes').put('typed', 1)
    transaction.commit()
    return ended(transaction)
  }
  const before = [finish(start()), ended(start())]
  page.dispatchEvent(Object.assign(new Event('pagehide'), { persisted: true }))
  const after = [finish(start()), ended(start())]
  expect(await Promise.all([...before, ...after])).toEqual(['complete', 'abort', 'complete', 'abort'])

  page.dispatchEvent(new Event('pageshow'))
  expect(await ended(start())).toBe('complete')
})
