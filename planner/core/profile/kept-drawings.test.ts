import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { type DrawingKey, dropDrawing, dropDrawingsOf, keepDrawing, readDrawing } from './kept-drawings.ts'

const marta: DrawingKey = ['a_pf_p1', 'marta', 'tr t1 b1']
const guest: DrawingKey = ['a_pf_p1', 'luis', 'tr t1 b1']
const other: DrawingKey = ['a_pf_p12', 'marta', 'tr t1 b1']
const keys = [marta, guest, other]
const names = async () => (await Promise.all(keys.map(readDrawing))).map(drawing => drawing?.name)

test('each profile has its own drawing of an exercise, until it is dropped or the data are deleted', async () => {
  for (const [name, key] of keys.entries()) void keepDrawing(key, { name })
  expect(await names()).toEqual([0, 1, 2])
  void keepDrawing(marta, { name: 'newer' })
  void dropDrawing(guest)
  expect(await names()).toEqual(['newer', undefined, 2])
  await dropDrawingsOf('a_pf_p1')
  expect(await names()).toEqual([undefined, undefined, 2])
})

test('a device that refuses or never answers has no drawings', async () => {
  vi.stubGlobal('indexedDB', undefined)
  await keepDrawing(marta, {})
  expect(await readDrawing(marta)).toBeUndefined()
  vi.useFakeTimers()
  vi.stubGlobal('indexedDB', { open: () => new EventTarget() })
  const reading = readDrawing(marta)
  await vi.advanceTimersByTimeAsync(1500)
  expect(await reading).toBeUndefined()
})
