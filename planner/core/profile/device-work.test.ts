import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { dropWork, dropWorkOf, keepWork, readWork, type WorkKey } from './device-work.ts'

const marta: WorkKey = ['a_pf_p1', 'marta', 'tr t1 b1']
const guest: WorkKey = ['a_pf_p1', 'luis', 'tr t1 b1']
const other: WorkKey = ['a_pf_p12', 'marta', 'tr t1 b1']
const keys = [marta, guest, other]
const names = async () => (await Promise.all(keys.map(readWork))).map(work => work?.name)

test('each profile has its own unsaved work, which is dropped alone or with all work on the same data', async () => {
  for (const [name, key] of keys.entries()) void keepWork(key, { name })
  expect(await names()).toEqual([0, 1, 2])
  void keepWork(marta, { name: 'newer' })
  void dropWork(guest)
  expect(await names()).toEqual(['newer', undefined, 2])
  await dropWorkOf('a_pf_p1')
  expect(await names()).toEqual([undefined, undefined, 2])
})

test('a database that fails or never answers counts as empty', async () => {
  const onDevice = async (indexedDB: unknown) => {
    vi.resetModules()
    vi.stubGlobal('indexedDB', indexedDB)
    return import('./device-work.ts')
  }
  const refusing = await onDevice(undefined)
  await refusing.keepWork(marta, {})
  expect(await refusing.readWork(marta)).toBeUndefined()
  const silent = await onDevice({ open: () => new EventTarget() })
  vi.useFakeTimers()
  const reading = silent.readWork(marta)
  await vi.advanceTimersByTimeAsync(1500)
  expect(await reading).toBeUndefined()
})
