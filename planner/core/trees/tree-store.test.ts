import { expect, test } from 'vitest'
import { treeStore } from './tree-store.ts'

/** A store whose reads wait until the test answers them. */
function storeWithSlowCloud() {
  const reads: { tree: string; answer(list: string[]): void; fail(): void }[] = []
  const store = treeStore({ list: [] as string[] }, tree => {
    return new Promise((resolve, reject) => {
      reads.push({ tree, answer: list => resolve({ list }), fail: () => reject(new Error('no answer')) })
    })
  })
  return { store, reads }
}

const refused = expect.objectContaining({ code: 'velmar/offline-no-data' })

test('opening another tree empties the store at once; opening the same one again changes nothing', async () => {
  const { store, reads } = storeWithSlowCloud()
  store.open('ana')
  const loading = store.reload()
  reads[0]!.answer(['lunes'])
  await loading
  store.open('ana')
  expect(store.getState()).toEqual({ tree: 'ana', loaded: true, list: ['lunes'] })
  store.open('luis')
  expect(store.getState()).toEqual({ tree: 'luis', loaded: false, list: [] })
})

test('a late answer for a tree no longer shown is dropped', async () => {
  const { store, reads } = storeWithSlowCloud()
  store.open('ana')
  const first = store.reload()
  store.open('luis')
  const second = store.reload()
  reads[1]!.answer(['de Luis'])
  await second
  reads[0]!.answer(['de Ana'])
  await first
  expect(store.getState()).toMatchObject({ tree: 'luis', list: ['de Luis'] })

  store.open('ana')
  expect(store.getState().list).toEqual([])
})

test('callers share a running read; the next call after it reads again', async () => {
  const { store, reads } = storeWithSlowCloud()
  store.open('ana')
  const both = Promise.all([store.reload(), store.reload()])
  expect(reads).toHaveLength(1)
  reads[0]!.answer([])
  await both
  store.reload()
  expect(reads).toHaveLength(2)
})

test('writing is refused until a read has succeeded, and for any tree but the open one', async () => {
  const { store, reads } = storeWithSlowCloud()
  store.open('ana')
  const failing = store.reload()
  reads[0]!.fail()
  await expect(failing).rejects.toThrow('no answer')
  expect(() => store.assertWritable('ana')).toThrow(refused)

  const loading = store.reload()
  reads[1]!.answer([])
  await loading
  expect(() => store.assertWritable('luis')).toThrow(refused)
  store.assertWritable('ana')
})

test('a change that is shown during a read stays when the answer lacks it', async () => {
  const { store, reads } = storeWithSlowCloud()
  store.open('ana')
  const first = store.reload()
  reads[0]!.answer(['a'])
  await first
  const late = store.reload()
  store.show('ana', { list: ['a', 'b'] })
  reads[1]!.answer(['a'])
  await late
  expect(store.getState().list).toEqual(['a', 'b'])
})

test('a change shows at once and stays after a running read; one for another tree is ignored', async () => {
  const { store, reads } = storeWithSlowCloud()
  store.open('ana')
  const loading = store.reload()
  store.show('luis', { list: ['de Luis'] })
  store.show('ana', ({ list }) => ({ list: [...list, 'b'] }))
  expect(store.getState()).toMatchObject({ list: ['b'], loaded: false })
  reads[0]!.answer(['a'])
  await loading
  expect(store.getState()).toMatchObject({ list: ['a', 'b'], loaded: true })
})

test('the search stays when another tree opens, and what is known of that tree shows at once', async () => {
  const store = treeStore({ list: [] as string[] }, async () => ({}), { search: '' })
  store.open('ana')
  store.setState({ search: 'centros' })
  store.open('luis', { list: ['de Luis'] })
  expect(store.getState()).toEqual({ tree: 'luis', loaded: true, list: ['de Luis'], search: 'centros' })
})
