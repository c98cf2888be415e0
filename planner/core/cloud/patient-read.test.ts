import { expect, test, vi } from 'vitest'
import { codeOf } from './cloud-error.ts'
import { MemoryServer } from './memory-client.ts'
import { latestOf, readToOpen } from './patient-read.ts'
import type { DocHandle } from './store.ts'

const PATH = 'data/users/u1/a_u1_plan/opts/lists'

test.each([
  ['a silent connection', { silent: true }, true, 60_000, 3000, { n: 1 }],
  ['a silent connection and no copy', { silent: true }, false, 60_000, 35_000, 'velmar/offline-no-data'],
  ['a connection that is silent for 26 s', { silent: true }, false, 26_500, 27_000, { n: 1 }],
  ['a connection that breaks for a moment', { refuse: 'unavailable' }, false, 1500, 2000, { n: 1 }],
  ['no connection and no copy', { refuse: 'unavailable' }, false, 60_000, 5000, 'velmar/offline-no-data'],
  ['no right to read it', { refuse: 'permission-denied' }, true, 60_000, 0, 'permission-denied'],
] as const)(
  'opening a document waits no longer than it has to with %s',
  async (_, rule, isKnown, end, ms, what) => {
    vi.useFakeTimers()
    const server = new MemoryServer()
    server.write(PATH, { n: 1 })
    const doc = server.device().store.doc(PATH)
    if (isKnown) await doc.get()
    setTimeout(server.rule(rule), end)
    const start = Date.now()
    const opened = readToOpen(doc)
      .then(({ data }) => data(), codeOf)
      .then(answer => [answer, Date.now() - start])
    await vi.advanceTimersByTimeAsync(60_000)
    expect(await opened).toEqual([what, ms])
    vi.useRealTimers()
  },
)

test('printing waits at most 5 s for a later save, even while other answers are arriving', async () => {
  vi.useFakeTimers({ now: 1000 })
  const server = new MemoryServer()
  const { client, store } = server.device()
  const [item, content] = ['ex/a', 'exb/a'].map(path => store.doc(`data/users/u1/a_u1_plan/${path}`)) as [
    DocHandle,
    DocHandle,
  ]
  for (const { path } of [item, content]) server.write(path, { savedAt: 1000 })
  const opened = await content.get().then(content.getFromCache)
  vi.setSystemTime(2000)
  server.write(item.path, { savedAt: 2000 })
  await item.get()
  server.rule({ delay: 60_000 })
  client.isHearing = true
  const end = latestOf(opened, content, item).then(() => Date.now())
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await end).toBe(7000)
  vi.useRealTimers()
})
