import { expect, onTestFinished, test, vi } from 'vitest'
import { sortItems } from '../../core/lists/sorting.ts'
import { getSessionStore, loadSessions, setListSort } from '../../core/sessions/session-store.ts'
import { memoryLibrary, TREE } from '../filing/memory-library.ts'
import { applyManualOrder } from './manual-order.ts'

async function sortedByName() {
  const library = memoryLibrary()
  for (const name of 'ABCD') library.session(name)
  await library.enter()
  setListSort('tr', { k: 'name', d: 'asc' })
  const reorder = (order: string, dragged = '') =>
    applyManualOrder(library.store, TREE, 'tr', 'tr', [...order], [...dragged])
  return { library, reorder }
}

const shown = () =>
  sortItems(getSessionStore().sort.tr, getSessionStore().saved)
    .map(({ id }) => id)
    .join('')

test('a new order shows at once; from the second on, only the cards that move are written', async () => {
  const { library, reorder } = await sortedByName()
  const writing = reorder('DAC')
  expect([shown(), getSessionStore().sort.tr.k]).toEqual(['DABC', 'manual'])
  await writing
  expect(await library.writes()).toHaveLength(4)
  await reorder('DCA', 'C')
  expect(shown()).toBe('DCAB')
  expect((await library.writes()).slice(4)).toEqual(['write saved/C'])
})

test('while a first order is written, other devices see only the dragged card out of order', async () => {
  const { library, reorder } = await sortedByName()
  const seen = new Set<string>()
  library.server.followers.add(() => {
    const stored = library.ids('saved').map(id => ({ id, mo: library.read(`saved/${id}`)?.mo as number }))
    const order = sortItems({ k: 'manual', d: 'asc' }, stored).map(({ id }) => id)
    seen.add(order.filter(id => id !== 'D').join(''))
  })
  await reorder('ADBC', 'D')
  await library.client.uploaded()
  expect([...seen]).toEqual(['ABC'])
})

test('cards can be dropped in the same place again and again', async () => {
  const { reorder } = await sortedByName()
  vi.useFakeTimers()
  onTestFinished(async () => {
    await vi.runAllTimersAsync()
    vi.useRealTimers()
  })
  for (let i = 0; i < 40; i++) {
    void reorder('ABDC', 'D')
    expect(shown()).toBe('ABDC')
    void reorder('ABCD', 'C')
    expect(shown()).toBe('ABCD')
  }
})

test('a drag in a list sorted by name builds on the earlier manual order', async () => {
  const { reorder } = await sortedByName()
  await reorder('DCBA')
  setListSort('tr', { k: 'name', d: 'asc' })
  await reorder('BA')
  expect(shown()).toBe('DCBA')
})

test.each([
  ['only the dragged card moves', 'DAC', 'D', 'DABC'],
  ['the dragged card goes next to the one before it', 'BDC', 'D', 'ABDC'],
  ['the lower of two cards can be dragged up', 'BA', 'B', 'BACD'],
  ['the upper of two cards can be dragged down', 'BA', 'A', 'BACD'],
  ['cards dragged together stay together', 'DAC', 'AC', 'BDAC'],
  ['the other cards change their order as little as possible', 'CDA', 'C', 'CDAB'],
])('when a list shows only some cards, %s (%s)', async (_, order, dragged, all) => {
  const { reorder } = await sortedByName()
  await reorder(order, dragged)
  expect(shown()).toBe(all)
})

test('of two quick drops the second stands, and a deleted item is not written back', async () => {
  const { library, reorder } = await sortedByName()
  library.server.documents.delete(`${TREE}/saved/B`)
  await Promise.all([reorder('DCBA'), reorder('CDBA')])
  await library.client.uploaded()
  const [c, d, b, a] = [...'CDBA'].map(id => library.read(`saved/${id}`)?.mo as number)
  expect([c! < d!, b, d! < a!]).toEqual([true, undefined, true])
})

test('a new order stays when the list is read again before the order is written', async () => {
  const { library, reorder } = await sortedByName()
  const writing = reorder('DCBA')
  await loadSessions(library.store, TREE)
  expect(shown()).toBe('DCBA')
  await writing
  expect(shown()).toBe('DCBA')
})
