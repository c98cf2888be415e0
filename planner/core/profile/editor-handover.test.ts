import 'fake-indexeddb/auto'
import { expect, test } from 'vitest'
import { dropWork, keepWork } from './device-work.ts'
import { dropUnsavedWorkIn, newWorkKey, unsavedWorkIn } from './editor-handover.ts'

const TREE = 'data/users/u1/a_u1_plan'

test('unsaved work is listed for whoever did it: sessions before exercises, and the newest first', async () => {
  const keys = [newWorkKey('tr', TREE), newWorkKey('tr', TREE), newWorkKey('ex', TREE)]
  for (const [at, key] of keys.entries()) void keepWork(key, { id: '', name: `${at}`, state: {}, at })
  void keepWork(newWorkKey('tr', `${TREE}2`), { id: 't1', name: 'other', state: {}, at: 8 })
  void keepWork(newWorkKey('tr', TREE), { id: 't1', name: 'hers', state: {}, at: 9, by: 'marta' })

  const names = async (tree = TREE) => (await unsavedWorkIn(tree)).map(({ name }) => name)
  expect(await names()).toEqual(['1', '0', '2'])
  expect(await unsavedWorkIn(TREE, 'marta')).toMatchObject([{ name: 'hers' }])
  void dropWork(keys[1]!)
  expect(await names()).toEqual(['0', '2'])
  await dropUnsavedWorkIn(TREE)
  expect([await names(), await names(`${TREE}2`)]).toEqual([[], ['other']])
})
