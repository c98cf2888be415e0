import { expect, test, vi } from 'vitest'
import { MemoryServer } from './memory-client.ts'
import { updateDoc, updateShown } from './update-doc.ts'

const PATH = 'data/users/u1/a_u1_plan/opts/lists'

test('a page that is hidden while the network is slow still writes its change', async () => {
  vi.useFakeTimers()
  const page = Object.assign(new EventTarget(), { hidden: false })
  vi.stubGlobal('document', page)
  const server = new MemoryServer()
  server.write(PATH, { cats: ['Propia'] })
  const { store } = server.device()
  await store.doc(PATH).get()

  server.rule({ only: 'read', delay: 5000 })
  const change = updateDoc(store, PATH, stored => ({ ...(stored as object), fmap: { 'tr:t1': 'f1' } }))
  await vi.advanceTimersByTimeAsync(1000)
  expect(server.read(PATH)).toEqual({ cats: ['Propia'] })
  page.hidden = true
  page.dispatchEvent(new Event('visibilitychange'))
  await vi.advanceTimersByTimeAsync(500)
  await change
  expect(server.read(PATH)).toEqual({ cats: ['Propia'], fmap: { 'tr:t1': 'f1' } })
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

test.each([
  ['a followed document waits 2.5 s', [PATH], 10_000, {}, 2500],
  ['a followed document waits 2.5 s, also with `isVital`', [PATH], 10_000, { isVital: true }, 2500],
  ['a newly followed document waits 8 s', [PATH], 0, {}, 8000],
  ['any other document waits 8 s', [], 10_000, {}, 8000],
  ['any other document waits 8 s, also with `isVital`', [], 10_000, { isVital: true }, 8000],
])('while the server doesn’t answer, a change to %s', async (_, followed, since, how, wait) => {
  vi.useFakeTimers()
  const server = new MemoryServer()
  server.write(PATH, { n: 1 })
  const { store } = server.device()
  await store.doc(PATH).get()
  server.rule({ silent: true })
  store.follow(followed)
  await vi.advanceTimersByTimeAsync(since)
  let written: object | undefined
  updateDoc(store, PATH, stored => ({ ...(stored as object), m: 1 }), how).then(document => {
    written = document
  })
  await vi.advanceTimersByTimeAsync(wait - 1)
  expect(written).toBeUndefined()
  await vi.advanceTimersByTimeAsync(1)
  expect(written).toEqual({ n: 1, m: 1 })
  vi.useRealTimers()
})

test.each([
  ['both', 2, { n: 1 }],
  ['the first', 1, { n: 1, b: 1 }],
])('with %s of two quick changes refused, the screen shows what was written', async (_, refusals, left) => {
  const server = new MemoryServer()
  server.write(PATH, { n: 1 })
  const { store } = server.device()
  let shown: object = { n: 1 }
  const show = (document?: object) => {
    shown = document!
  }
  const change = (fields: object) =>
    updateShown(store, PATH, { seen: shown, made: { ...shown, ...fields }, show }, stored => {
      if (refusals-- > 0) throw new Error('refused')
      return { ...(stored as object), ...fields }
    })
  const changes = [change({ a: 1 }), change({ b: 1 })]
  expect(shown).toEqual({ n: 1, a: 1, b: 1 })
  await Promise.allSettled(changes)
  expect(shown).toEqual(left)
})

test('when a change is refused, the screen shows what was written in the background meanwhile', async () => {
  const server = new MemoryServer()
  server.write(PATH, { n: 1 })
  const { store } = server.device()
  const show = vi.fn()
  const behind = updateDoc(store, PATH, stored => ({ ...(stored as object), b: 1 }))
  const refused = updateShown(store, PATH, { seen: { n: 1 }, made: { n: 2 }, show }, () => {
    throw new Error('refused')
  })
  await Promise.allSettled([behind, refused])
  expect(show.mock.calls.map(([document]) => document)).toEqual([{ n: 2 }, { n: 1, b: 1 }])
})
