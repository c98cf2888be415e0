import { afterEach, expect, test, vi } from 'vitest'
import { showLibrary, TREE } from '../folders/test-library.ts'
import { exerciseReport, sessionReport } from './item-report.ts'

afterEach(() => vi.useRealTimers())

test('a session whose day names no team belongs to the team of its folder', async () => {
  const fold = { tr: [{ id: 'j', name: 'Juvenil', auto: 'team' }] }
  await showLibrary({
    'saved/a': { count: 1 },
    'cal/p': { tid: 'a', date: '2026-03-05', team: '' },
    'opts/lists': { fold, fmap: { 'tr:a': 'j' } },
  })
  expect(sessionReport({ id: 'a', name: 'A' }).heading).toMatchObject({ team: 'Juvenil', date: '2026-03-05' })
})

test.each([
  ['was saved elsewhere', 'a slow connection', { delay: 4000 }, { savedAt: 2000 }, 'new', 7000],
  ['was saved elsewhere', 'a silent connection', { silent: true }, { savedAt: 2000 }, 'old', 8000],
  [
    'was only made a favourite elsewhere',
    'a silent connection',
    { silent: true },
    { fav: true },
    'old',
    3000,
  ],
] as const)('an item that %s prints $4 text after $5 ms with %s', async (_, __, rule, change, text, ms) => {
  vi.useFakeTimers({ now: 1000 })
  const item = { name: 'A', savedAt: 1000, count: 1 }
  const content = { 'saved/a/blocks/b': { text: 'old' }, 'exb/a': { text: 'old' } }
  const { server, store } = await showLibrary({ 'saved/a': item, 'ex/a': item, ...content })
  const reports = [sessionReport, exerciseReport].map(reportOf => reportOf({ id: 'a', name: 'A' }))
  for (const report of reports) await report.load(store, TREE)

  vi.setSystemTime(2000)
  if ('savedAt' in change) for (const path in content) server.write(`${TREE}/${path}`, { text: 'new' })
  for (const path of ['saved/a', 'ex/a']) {
    server.write(`${TREE}/${path}`, { ...item, ...change })
    await store.doc(`${TREE}/${path}`).get()
  }
  server.rule(rule)
  const time = () => Date.now() - 2000
  const shownFirst = new Promise(resolve => {
    void reports[0]!.load(store, TREE, resolve).then(resolve)
  }).then(time)
  const read = reports.map(async report => [(await report.load(store, TREE)).blocks[0]!.text, time()])
  await vi.advanceTimersByTimeAsync(10_000)
  expect(await Promise.all([shownFirst, ...read])).toEqual([3000, [text, ms], [text, ms]])
})

test('exercises are printed in the order of their parts, even if stored in another order', async () => {
  const blocks = Object.entries({ b0: 'principal', b1: 'calentamiento' }).map(([id, type], ord) => [
    `saved/a/blocks/${id}`,
    { type, ord },
  ])
  const { store } = await showLibrary({ 'saved/a': { count: 2 }, ...Object.fromEntries(blocks) })
  const printed = await sessionReport({ id: 'a', name: 'A' }).load(store, TREE)
  expect(printed.blocks.map(({ type }) => type)).toEqual(['calentamiento', 'principal'])
})
