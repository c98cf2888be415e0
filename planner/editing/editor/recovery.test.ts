import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { clearRecoverySnapshots, readRecoverySnapshots, stateOf } from '../../core/profile/editor-handover.ts'
import { createRecovery } from './recovery.ts'

const TREE = 'data/users/u1/a_u1_plan'
const KEY = `velmar-norba-rec-tr-${TREE}/1`

test('work with more pictures than local storage has room for is kept too, until it is saved or given up', async () => {
  const { storage } = new MemoryServer().device()
  vi.stubGlobal('localStorage', storage)
  const setItem = vi.spyOn(Object.getPrototypeOf(storage), 'setItem')
  setItem.mockImplementation(function (this: Storage, key, text) {
    if (String(text).length > 1000) throw new Error('QuotaExceededError')
    this[key as string] = text
  })
  let work: { id: string; name: string; state: object } | undefined
  const recovery = createRecovery(KEY, () => work)
  const keep = (text: string, img: string) => {
    work = { id: '', name: 'Lunes', state: { text, img } }
    recovery.schedule()
    recovery.flush()
  }
  const found = () => readRecoverySnapshots('tr', TREE)[0]
  const photo = 'x'.repeat(1000)

  keep('Uno', photo)
  keep('Dos', photo)
  await vi.waitFor(() => expect(found()).toMatchObject({ id: '', name: 'Lunes' }))
  const large = found()!
  expect(await stateOf(large)).toEqual({ text: 'Dos', img: photo })

  keep('Tres', photo)
  keep('Tres', '')
  await stateOf(large)
  expect(await stateOf(found()!)).toEqual({ text: 'Tres', img: '' })

  for (const drop of [recovery.clear, () => clearRecoverySnapshots(TREE)]) {
    keep('Uno', photo)
    await vi.waitFor(() => expect(found()).toBeDefined())
    drop()
    expect(found()).toBeUndefined()
    await expect(stateOf(large)).rejects.toThrow()
  }
  setItem.mockRestore()
  vi.unstubAllGlobals()
})
