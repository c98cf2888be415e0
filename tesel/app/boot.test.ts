import 'fake-indexeddb/auto'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { readDraft } from '../model/draft.ts'
import { session } from '../model/session.ts'
import { boardStore } from '../model/store.ts'
import { board } from '../model/test-items.ts'
import type { Board } from '../model/types.ts'
import { bootOnce, loadLibrary } from './boot.ts'

// Drawing on the stage needs a real page. These tests only check which boards are read, converted, stored and opened.
const opened = vi.hoisted(() => [] as string[])
vi.mock('../editor/commands/open-board.ts', () => ({
  openBoard({ id }: Board) {
    if (id === 'broken') throw new Error('It cannot be painted.')
    opened.push(id)
  },
}))

// Has a colour of the app's first version.
const token = { id: 't', t: 'tok', kind: 'gk', x: 0, y: 5, rot: 0, color: '#4696FF' }
const stored = async (id: string) => (await boardStore.all()).find(board => board.id === id)!

async function setMarks(value: boolean) {
  for (const mark of ['seeded', 'mig-verde', 'thumb-v2', 'carpetas-ini']) await boardStore.set(mark, value)
}

beforeEach(async () => {
  await boardStore.open()
  for (const { id } of await boardStore.all()) await boardStore.del(id)
  for (const key of ['draft', 'profile', 'folders']) await boardStore.set(key, null)
  await setMarks(false)
})
afterEach(() => vi.restoreAllMocks())

test('a new device gets the sample boards in their folder; deleted samples don’t come back', async () => {
  await loadLibrary()
  expect(session.folders).toMatchObject([{ id: 'ejemplos', name: 'Ejemplos' }])
  const ids = ['ej-blocaje', 'ej-bote', 'ej-centro']
  expect((await boardStore.all()).map(({ id, folder }) => [id, folder])).toEqual(
    ids.map(id => [id, 'ejemplos']),
  )

  for (const id of ids) await boardStore.del(id)
  await loadLibrary()
  expect([session.saved.size, await boardStore.all()]).toEqual([0, []])
})

test('old boards are converted once, and one that can’t be converted doesn’t stop the others', async () => {
  const thumb = 'data:image/jpeg;base64,x'
  await boardStore.put(board('old', { view: 'completo', items: [token], thumb }))
  await boardStore.put(board('ej-mine', { folder: 'f' }))
  await boardStore.put(board('bad', { view: 'completo', items: [{ id: 'c', t: 'cone' }] }))
  await boardStore.set('folders', [{ id: 'f', name: 'F', created: 1 }])
  await boardStore.set('draft', { board: board('draft', { items: [token], thumb }), dirty: true })

  await loadLibrary()
  const { board: open, dirty } = (await readDraft())!
  expect([open.id, dirty, open.thumb, open.items]).toMatchObject([
    'draft',
    true,
    undefined,
    [{ color: '#F2C230' }],
  ])
  expect(await stored('old')).toMatchObject({ view: 'tres', items: [{ color: '#F2C230' }] })
  expect(await stored('old')).not.toHaveProperty('thumb')
  expect(session.folders.map(({ id }) => id)).toEqual(['ejemplos', 'f'])
  expect([(await stored('ej-mine')).folder, session.saved.size]).toEqual(['f', 3])

  await boardStore.put(board('later', { items: [token], thumb }))
  const put = vi.spyOn(boardStore, 'put')
  const getAll = vi.spyOn(boardStore, 'all')
  await loadLibrary()
  expect(session.saved.get('later')).toMatchObject({ items: [{ color: '#4696FF' }], thumb })
  expect([put.mock.calls.length, getAll.mock.calls.length]).toEqual([0, 1])
})

test('a draft that can’t be shown, and invalid folders, don’t keep the app from starting', async () => {
  await setMarks(true)
  await boardStore.put(board('b'))
  await boardStore.set('draft', { board: board('broken'), dirty: true })
  await boardStore.set('folders', [null, { id: 'f' }, { name: 'F' }])
  vi.stubGlobal('navigator', {})
  await bootOnce()
  expect(opened).toEqual(['b'])
  expect(session.folders).toMatchObject([{ id: 'f', name: 'Carpeta' }])
})

test('a library that can’t be read is not taken for an empty one', async () => {
  vi.spyOn(boardStore, 'readFailed', 'get').mockReturnValue(true)
  vi.spyOn(boardStore, 'all').mockResolvedValue([])
  const set = vi.spyOn(boardStore, 'set')
  await loadLibrary()
  expect(session.saved.size).toBe(0)
  expect(set).not.toHaveBeenCalled()
})
