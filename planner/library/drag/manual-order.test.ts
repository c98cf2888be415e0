import { expect, test } from 'vitest'
import { sortItems } from '../../core/lists/sorting.ts'
import { getSessionStore, loadSessions, setListSort } from '../../core/sessions/session-store.ts'
import { memoryLibrary, TREE } from '../filing/memory-library.ts'
import { applyManualOrder } from './manual-order.ts'

async function sortedByName() {
  const library = memoryLibrary()
  for (const name of 'ABCD') library.session(name)
  await library.enter()
  setListSort('tr', { k: 'name', d: 'asc' })
  const reorder = (order: string) => applyManualOrder(library.store, TREE, 'tr', 'tr', [...order])
  return { library, reorder }
}

const shown = () =>
  sortItems(getSessionStore().sort.tr, getSessionStore().saved)
    .map(({ id }) => id)
    .join('')

test('a new order shows at once, and items that were not listed keep their places', async () => {
  const { library, reorder } = await sortedByName()
  const writing = reorder('DAC')
  expect([shown(), getSessionStore().sort.tr.k]).toEqual(['DBAC', 'manual'])
  await writing
  expect(await library.writes()).toHaveLength(4)
  await reorder('CA')
  expect(await library.writes()).toHaveLength(6)
})

test('dragging in a list that is sorted by name leaves what was arranged by hand elsewhere', async () => {
  const { reorder } = await sortedByName()
  await reorder('DCBA')
  setListSort('tr', { k: 'name', d: 'asc' })
  await reorder('BA')
  expect(shown()).toBe('DCBA')
})

test('of two quick drops the second stands, and a deleted item is not written back', async () => {
  const { library, reorder } = await sortedByName()
  library.server.documents.delete(`${TREE}/saved/B`)
  await Promise.all([reorder('DCBA'), reorder('CDBA')])
  await library.client.uploaded()
  expect([...'CDBA'].map(id => library.read(`saved/${id}`)?.mo)).toEqual([0, 1, undefined, 3])
})

test('the order stays when the list is read again before it is written', async () => {
  const { library, reorder } = await sortedByName()
  const writing = reorder('DCBA')
  await loadSessions(library.store, TREE)
  await writing
  expect(shown()).toBe('DCBA')
})
