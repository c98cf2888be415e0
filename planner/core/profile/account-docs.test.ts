import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { sleep } from '../base/pace.ts'
import { MemoryServer } from '../cloud/memory-client.ts'
import {
  bindUiOptions,
  getUiOptions,
  patchUiOptions,
  resetUiOptions,
  saveUiOptions,
} from '../lists/ui-options.ts'
import {
  adminTreePath,
  holdsNoProfile,
  markOnboarded,
  profilesDocument,
  profilesPath,
  readProfiles,
  readServerProfiles,
  treePath,
  wipeProfileData,
  wipeProfiles,
} from './account-docs.ts'
import { keepWork } from './device-work.ts'
import { newWorkKey, unsavedWorkIn } from './editor-handover.ts'

const ADMIN = adminTreePath('u1')
const admin = { id: 'p1', name: 'Ana', admin: true }
const coach = { id: 'p2', name: 'Luis', admin: false, dk: 'pf' as const }
/** A coach who has become the administrator. */
const heir = { ...coach, admin: true }

let server: MemoryServer

beforeEach(() => {
  server = new MemoryServer()
  vi.stubGlobal('localStorage', server.device().storage)
})

test('a tree stays with its owner when roles change', () => {
  expect(treePath('u1', admin)).toBe('data/users/u1/a_u1_plan')
  expect(treePath('u1', heir)).toBe('data/users/u1/a_u1_pf_p2')
})

test('profiles are read as they were written, but without invalid fields', () => {
  const profile = { ...admin, color: '#2A6A8A', prefs: { tab: 'ex' as const }, teams: ['e1'] }
  expect(readProfiles(profilesDocument({ list: [profile], cats: ['x'] }))).toEqual({
    list: [profile],
    cats: ['x'],
  })
  const json = JSON.stringify({
    list: [{ id: 'p1', name: 'Ana', color: 'url(x)', photo: 'https://x', teams: 'e1', views: 3 }, 7],
  })
  expect(readProfiles({ json })).toEqual({ list: [{ id: 'p1', name: 'Ana', admin: false }], cats: [] })
})

test.each([
  [undefined, true],
  [{ v: 2 }, true],
  [{ json: '{}' }, true],
  [{ json: '{"list":[]}' }, true],
  [{ json: '{"list":[{}]}' }, false],
  [{ json: '{"list":{}}' }, false],
  [{ json: '{"li' }, false],
])('the profiles document %j belongs to an abandoned sign-up: %s', (document, isEmpty) => {
  expect(holdsNoProfile(document)).toBe(isEmpty)
  if (isEmpty) expect(readProfiles(document)).toEqual({ list: [], cats: [] })
})

test('a completed sign-up is marked once on each device', async () => {
  const { store } = server.device()
  await markOnboarded(store, 'u1')
  await markOnboarded(store, 'u1')
  await store.flush()
  expect(server.log).toHaveLength(1)
  expect(server.read('data/users/u1/a_u1_meta')).toMatchObject({ onboarded: true })
})

const CLUB = ['club', 'club_antes', 'eqclub', 'equipos', 'eqx_e1']
const OWN = ['ui', 'lists', 'gprefs']

function fill(tree: string): void {
  server.write(tree, { title: 'draft' })
  for (const id of [...CLUB, ...OWN]) server.write(`${tree}/opts/${id}`, {})
  for (const id of ['saved/t1', 'saved/t1/blocks/b1', 'ex/x1', 'exb/x1', 'cal/p1', 'wk/g', 'blocks/b2'])
    server.write(`${tree}/${id}`, {})
}

const left = (tree: string) =>
  [...server.documents.keys()].filter(path => path.startsWith(tree)).map(path => path.slice(tree.length))

test.each([
  ["the account's main tree leaves the club", admin, {}, CLUB.map(id => `/opts/${id}`)],
  ["the account's main tree with `all` leaves nothing", admin, { all: true }, []],
  ["a new administrator's own tree leaves the teams", heir, {}, CLUB.map(id => `/opts/${id}`)],
  ["a coach's tree leaves nothing", coach, {}, []],
  ['with `keepOpts` leaves options', coach, { keepOpts: true }, [...CLUB, ...OWN].map(id => `/opts/${id}`)],
])('wiping %s', async (_, profile, options, rest) => {
  fill(treePath('u1', profile))
  const { store } = server.device()
  await wipeProfileData(store, treePath('u1', profile), profile, options)
  await store.flush()
  expect(left(treePath('u1', profile))).toEqual(rest)
})

test('the profiles are read from the server itself, even if this device has missed their last change', async () => {
  const write = (...list: object[]) =>
    server.write(profilesPath('u1'), profilesDocument({ list: list as never, cats: [] }))
  write(admin)
  const { store } = server.device()
  store.follow([profilesPath('u1')])
  await sleep(5)
  const mend = server.rule({ silent: true })
  write(admin, coach)
  await sleep(5)
  mend()
  expect(await readServerProfiles(store, 'u1')).toEqual([admin, coach])
})

test('a wipe finds what other devices made, and does nothing without the server', async () => {
  fill(ADMIN)
  const { store } = server.device()
  await store.doc(ADMIN).collection('saved').get()
  server.write(`${ADMIN}/saved/new`, {})
  server.write(`${ADMIN}/saved/new/blocks/b`, {})
  await bindUiOptions(store, ADMIN)
  patchUiOptions({ mr: ['Conos'] })
  // The connection breaks just before the last answer.
  const lift = server.rule({ path: `${ADMIN}/saved/new/blocks`, refuse: 'unavailable' })
  await expect(wipeProfileData(store, ADMIN, admin, { all: true })).rejects.toMatchObject({
    code: 'velmar/offline-no-data',
  })
  lift()
  await store.flush()
  // All documents are still there.
  expect(left(ADMIN)).toHaveLength(18)
  expect(getUiOptions()).toMatchObject({ mr: ['Conos'] })

  await keepWork(newWorkKey('tr', ADMIN), { id: 't1', name: 'Lunes', state: {}, at: 1 })
  await wipeProfileData(store, ADMIN, admin, { all: true })
  expect(await unsavedWorkIn(ADMIN)).toEqual([])
  // The change of the options is dropped, too: saving them must not bring their document back.
  await saveUiOptions()
  await store.flush()
  expect(left(ADMIN)).toEqual([])
  resetUiOptions()
})

test('a wipe that loses the network halfway says so, and ends when the network is back', async ({
  onTestFinished,
}) => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  fill(ADMIN)
  for (let i = 0; i < 100; i++) server.write(`${ADMIN}/saved/t1/blocks/c${i}`, {})
  const { store, client } = server.device()
  server.rule({ only: 'write', delay: 50 })
  const wiped = wipeProfileData(store, ADMIN, admin, { all: true }).catch(error => error.code)
  await vi.advanceTimersByTimeAsync(70)
  client.online = false
  await vi.advanceTimersByTimeAsync(60_000)
  expect(await wiped).toBe('velmar/pending')
  client.online = true
  await vi.advanceTimersByTimeAsync(60_000)
  expect(left(ADMIN)).toEqual([])
})

test('wiping several profiles deletes nothing if the connection breaks before all their data are found', async () => {
  const wipes = [admin, coach].map(owner => ({ tree: treePath('u1', owner), owner, options: { all: true } }))
  for (const { tree } of wipes) fill(tree)
  const { store } = server.device()
  const lift = server.rule({ path: `${wipes[1]!.tree}/opts`, refuse: 'unavailable' })
  await expect(wipeProfiles(store, wipes)).rejects.toMatchObject({ code: 'velmar/offline-no-data' })
  await store.flush()
  expect(left(ADMIN)).toHaveLength(16)
  lift()
  await wipeProfiles(store, wipes)
  await store.flush()
  expect(server.documents.size).toBe(0)
})
