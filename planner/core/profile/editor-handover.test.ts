import 'fake-indexeddb/auto'
import { afterEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import {
  clearRecoverySnapshots,
  copySnapshots,
  dropRecoverySnapshot,
  newRecoveryKey,
  readRecoverySnapshots,
  restoreSnapshots,
  saveRecoverySnapshot,
  stillUnsaved,
  type RecoverySnapshot as Work,
} from './editor-handover.ts'

const TREE = 'data/users/u1/a_u1_plan'
/** Where earlier versions kept the one snapshot of a profile's sessions. */
const FIRST = `velmar-norba-rec-tr-${TREE}`

afterEach(() => vi.unstubAllGlobals())

test('each piece of unsaved work has its own place; what cannot be gone on with is removed', () => {
  const local = new MemoryServer().device().storage
  vi.stubGlobal('localStorage', local)
  const work = (key: string, at: number) => ({ key, id: '', name: `${at}`, state: { title: '' }, at })
  const works = [work(newRecoveryKey('tr', TREE), 7), work(newRecoveryKey('tr', TREE), 6), work(FIRST, 5)]
  for (const one of works) saveRecoverySnapshot(one)
  saveRecoverySnapshot(work(newRecoveryKey('tr', `${TREE}2`), 8))
  for (const [i, broken] of ['{', '{"id":"t1"}'].entries()) local.setItem(`${FIRST}/${i}`, broken)

  expect(readRecoverySnapshots('tr', TREE)).toEqual(works)
  expect(readRecoverySnapshots('ex', TREE)).toEqual([])
  expect(local.length).toBe(4)
  clearRecoverySnapshots(TREE)
  expect(local.length).toBe(1)
})

test('what was saved since is not offered again where local storage has lost its last seconds', async () => {
  vi.stubGlobal('localStorage', new MemoryServer().device().storage)
  const work = (key: string, at: number) => ({ key, id: 't1', name: '', state: {}, at })
  const [saved, other] = [work('saved', Date.now()), work('other', Date.now())]
  dropRecoverySnapshot('saved')
  dropRecoverySnapshot('before')
  const later = work('before', Date.now() + 300)
  await vi.waitFor(async () => expect(await stillUnsaved([saved, other, later])).toEqual([other, later]))
})

test('what local storage has lost with a killed browser is put back, unless it was saved since', async () => {
  const work = (key: string, at: number) => ({ key, id: '', name: `${at}`, state: {}, at })
  const keys = ['lost', 'newer', 'saved'].map(name => `${FIRST}/${name}`)
  const [lost, newer, saved] = keys.map(key => work(key, Date.now())) as [Work, Work, Work]
  const fill = (...works: Work[]) => {
    vi.stubGlobal('localStorage', new MemoryServer().device().storage)
    for (const one of works) saveRecoverySnapshot(one)
  }
  fill(lost, newer, saved)
  copySnapshots()
  dropRecoverySnapshot(saved.key)
  const daysLater = vi.spyOn(Date, 'now').mockReturnValue(saved.at + 3 * 86_400_000)
  dropRecoverySnapshot('other work')
  daysLater.mockRestore()
  const later = work(newer.key, newer.at + 1)
  fill(later)
  await vi.waitFor(async () => {
    await restoreSnapshots()
    expect(await stillUnsaved(readRecoverySnapshots('tr', TREE))).toEqual([later, lost])
  })
  clearRecoverySnapshots(TREE)
  fill()
  await restoreSnapshots()
  expect(readRecoverySnapshots('tr', TREE)).toEqual([])
})

test.each([
  ['the device is full', 'poco', 1],
  ['it is too large for any device, which is known without its text', 'x'.repeat(6_000_000), 0],
])('no older snapshot stays behind when %s', (_, img, tries) => {
  const setItem = vi.fn(() => {
    throw new Error('QuotaExceededError')
  })
  const removeItem = vi.fn()
  vi.stubGlobal('localStorage', { setItem, removeItem })
  saveRecoverySnapshot({ key: 'k', id: '', name: '', state: { blocks: [{ img }] }, at: 5 })
  expect(setItem).toHaveBeenCalledTimes(tries)
  expect(removeItem).toHaveBeenCalledWith('k')
})
