import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import './safari-database.ts'

test('a transaction that the engine aborts without a word has an error', async () => {
  const database = await new Promise<IDBDatabase>(opened => {
    const request = indexedDB.open('full')
    request.onupgradeneeded = () => request.result.createObjectStore('notes')
    request.onsuccess = () => opened(request.result)
  })
  const error = await new Promise(ended => {
    const transaction = database.transaction('notes', 'readwrite')
    transaction.onabort = () => ended(transaction.error)
    // What the full device does.
    transaction.abort()
  })
  expect(error).toMatchObject({ name: 'QuotaExceededError' })
})
