import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { sleep } from '../base/pace.ts'
import { type MemoryDevice, MemoryServer } from './memory-client.ts'
import type { CloudStore } from './store.ts'
import { updateDoc } from './update-doc.ts'

const TREE = 'data/users/u1/a_u1_plan'
const TEAMS = `${TREE}/opts/equipos`
const DAYS = `${TREE}/cal`
const SESSIONS = `${TREE}/saved`

let server: MemoryServer
let phone: MemoryDevice
let laptop: MemoryDevice
/** The changes reported to the laptop, in order. */
let news: string[]
let end: () => void

beforeEach(async () => {
  server = new MemoryServer()
  server.write(TEAMS, { n: 1 })
  server.write(`${DAYS}/p1`, { date: '2026-03-05' })
  news = []
  phone = server.device()
  laptop = server.device({ onChanged: path => news.push(path.slice(TREE.length + 1)) })
  for (const path of [TEAMS, `${DAYS}/p1`]) await laptop.store.doc(path).get()
  end = laptop.store.follow([TEAMS, DAYS, SESSIONS])
  await settled()
})

const settled = () => sleep(5)
const change = async ({ store }: MemoryDevice, path: string, document: object) => {
  await store.doc(path).set(document)
  await store.flush()
  await settled()
}

test('a device hears of each change that another one makes, and not of its own', async () => {
  expect(news).toEqual([])
  await change(laptop, TEAMS, { n: 2 })
  await change(laptop, `${DAYS}/p2`, { date: '2026-03-06' })
  await laptop.store.doc(`${DAYS}/p2`).delete()
  expect(news).toEqual([])

  await change(phone, TEAMS, { n: 4 })
  await change(phone, `${SESSIONS}/t1`, { name: 'Lunes' })
  await phone.store.doc(`${DAYS}/p1`).delete()
  // The laptop doesn't follow this document.
  await change(phone, `${TREE}/opts/ui`, { n: 1 })
  expect(news).toEqual(['opts/equipos', 'saved', 'cal'])

  // Another device's write is reported even if it brings back what this device wrote last.
  await change(phone, TEAMS, { n: 2 })
  expect(news).toHaveLength(4)
  end()
  await change(phone, TEAMS, { n: 5 })
  expect(news).toHaveLength(4)
})

test('a transaction returns what it wrote, and is reported to its own device, too: a screen may be outdated', async () => {
  const written = await laptop.store.doc(TEAMS).transact(() => ({ n: 3 }))
  expect(written.data()).toEqual({ n: 3 })
  await settled()
  expect(news).toEqual(['opts/equipos'])
})

test('once a device is back online, it hears of what others have changed meanwhile', async () => {
  laptop.client.online = false
  await change(phone, TEAMS, { n: 2 })
  expect(news).toEqual([])
  laptop.client.online = true
  await settled()
  expect(news).toEqual(['opts/equipos'])
})

test('a refused document is no longer followed, until `followAnew` tries it again', async () => {
  const lift = server.rule({ path: TEAMS, refuse: 'permission-denied' })
  server.write(TEAMS, { n: 2 })
  await settled()
  lift()
  await change(phone, TEAMS, { n: 3 })
  expect(news).toEqual([])
  await laptop.store.followAnew()
  await settled()
  expect(news).toContain('opts/equipos')
  news.length = 0
  await change(phone, TEAMS, { n: 4 })
  expect(news).toEqual(['opts/equipos'])
})

test('on a slow connection, changes in a followed collection are made without waiting for the server', async () => {
  await change(phone, `${DAYS}/p2`, { date: '2026-03-06' })
  server.rule({ delay: 200 })
  const add = (id: string, fields: object) =>
    updateDoc(laptop.store, `${DAYS}/${id}`, stored =>
      stored === undefined ? undefined : { ...(stored as object), ...fields },
    )
  const changed = Promise.all([
    add('p1', { ts: '18:00' }),
    add('p1', { te: '19:00' }),
    add('p2', { x: 1 }),
    add('p3', {}),
  ])
  expect(await Promise.race([changed, sleep(100)])).toEqual([
    { date: '2026-03-05', ts: '18:00' },
    { date: '2026-03-05', ts: '18:00', te: '19:00' },
    { date: '2026-03-06', x: 1 },
    undefined,
  ])
})

test('followed documents are read from memory, and `followAnew` replaces a connection that died unnoticed', async () => {
  const reads = server.reads(TEAMS)
  expect((await laptop.store.doc(TEAMS).getToldByServer()).data()).toEqual({ n: 1 })
  expect(server.reads(TEAMS)).toBe(reads)

  const mend = server.rule({ silent: true, only: 'read' })
  await change(phone, TEAMS, { n: 2 })
  mend()
  await settled()
  expect([news, (await laptop.store.doc(TEAMS).get()).data()]).toEqual([[], { n: 1 }])
  await laptop.store.followAnew()
  await settled()
  expect([news.length, (await laptop.store.doc(TEAMS).get()).data()]).toEqual([1, { n: 2 }])
})

test.each([
  ['follows anew', (store: CloudStore) => store.followAnew()],
  ['reads the list again', (store: CloudStore) => store.doc(TREE).collection('saved').get()],
])('what others have deleted from a large collection is found once this device %s', async (_, look) => {
  end()
  const { store } = server.device({ refreshMs: 0, onChanged: path => news.push(path) })
  for (const id of ['t1', 't2']) {
    server.write(`${SESSIONS}/${id}`, {})
    await settled()
  }
  const sessions = store.doc(TREE).collection('saved')
  await sessions.get()
  store.follow([SESSIONS])
  await settled()
  news = []
  // Only the latest documents are followed: this deletion isn't heard of.
  server.documents.delete(`${SESSIONS}/t1`)
  await settled()
  expect(news).toEqual([])
  await look(store)
  await settled()
  expect([news, (await sessions.getFromCache()).size]).toEqual([[SESSIONS], 1])
})

test('a slowly wiped list becomes empty on other devices; emptying the trash starts no search for deletions', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const ids = ['t1', 't2', 't3', 't4']
  for (const id of ids) {
    server.write(`${SESSIONS}/${id}`, {})
    await vi.advanceTimersByTimeAsync(1000)
  }
  const { store } = server.device()
  const sessions = store.doc(TREE).collection('saved')
  await sessions.get()
  store.follow([SESSIONS])
  server.write(`${SESSIONS}/gone`, { delAt: 1 })
  await vi.advanceTimersByTimeAsync(1000)
  server.documents.delete(`${SESSIONS}/gone`)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(server.log.filter(({ kind }) => kind === 'count')).toEqual([])

  for (const id of ids.reverse()) {
    await vi.advanceTimersByTimeAsync(7000)
    server.documents.delete(`${SESSIONS}/${id}`)
  }
  await vi.advanceTimersByTimeAsync(20_000)
  expect((await sessions.getFromCache()).size).toBe(0)
})
