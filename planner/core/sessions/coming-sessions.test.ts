import { afterEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { reloadLists, showTree } from '../shown-tree.ts'
import { keepComingSessions } from './coming-sessions.ts'
import { loadSessionBlocks } from './session-blocks.ts'
import { loadSessions } from './session-store.ts'

const TREE = 'data/users/u1/a_u1_plan'

afterEach(() => vi.useRealTimers())

test("the next days' exercises can be read offline, and only what the device lacks is fetched", async () => {
  vi.useFakeTimers({ now: new Date(2026, 2, 5, 12) })
  vi.stubGlobal('document', new EventTarget())
  const server = new MemoryServer()
  const { store, client } = server.device()
  const write = (id: string, savedAt: number, names: string[]) => {
    server.write(`${TREE}/saved/${id}`, { name: id, savedAt, count: names.length })
    for (const name of names)
      server.write(`${TREE}/saved/${id}/blocks/${name[0]}`, { type: 'principal', name, dur: 10 })
  }
  for (const [id, date] of [
    ['sunday', '2026-03-08'],
    ['yesterday', '2026-03-04'],
    ['today', '2026-03-05'],
    ['later', '2026-03-09'],
  ] as const) {
    write(id, 1, ['a', 'b', 'c'])
    server.write(`${TREE}/cal/${id}`, { tid: id, date, team: 'Juvenil' })
  }
  /** The exercises that the device has of each session, and the requests that this took. */
  const fetched = async () => {
    server.log.length = 0
    await vi.advanceTimersByTimeAsync(20_000)
    client.online = false
    const named = async (id: string) =>
      (await loadSessionBlocks(store, TREE, id).catch(() => [])).map(({ name }) => name).join(' ')
    const names = [
      await named('today'),
      await named('sunday'),
      await named('yesterday'),
      await named('later'),
    ]
    client.online = true
    const blocks = server.log.filter(({ path }) => path.endsWith('blocks'))
    return { names, asked: blocks.map(({ kind, path }) => `${kind} ${path.split('/').at(-2)}`) }
  }

  keepComingSessions(store)
  showTree(TREE)
  await loadSessions(store, TREE)
  expect(await fetched()).toEqual({
    names: ['a b c', 'a b c', '', ''],
    asked: ['collection today', 'collection sunday'],
  })

  // Another device changes an exercise of one session, and deletes one of the other.
  write('today', 2, ['a', 'b', 'centros'])
  server.documents.delete(`${TREE}/saved/sunday/blocks/a`)
  write('sunday', 2, ['b', 'c'])
  await vi.advanceTimersByTimeAsync(120_000)
  await loadSessions(store, TREE)
  await reloadLists(store)
  expect(await fetched()).toEqual({
    names: ['a b centros', 'b c', '', ''],
    asked: ['query today', 'query sunday', 'collection sunday'],
  })

  // This device saves an exercise itself: one query shows that it lacks nothing.
  await store.doc(`${TREE}/saved/today/blocks/d`).set({ type: 'principal', name: 'd', dur: 10 })
  await store.doc(`${TREE}/saved/today`).set({ name: 'today', savedAt: 3, count: 4 })
  await reloadLists(store)
  expect(await fetched()).toEqual({ names: ['a b centros d', 'b c', '', ''], asked: ['query today'] })
  vi.unstubAllGlobals()
})
