import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { sleep } from '../core/base/pace.ts'
import { MemoryServer } from '../core/cloud/memory-client.ts'
import { readFolderTree } from '../core/folders/folder-tree.ts'
import { profilesDocument, profilesPath, treePath } from '../core/profile/account-docs.ts'
import type { Profile } from '../core/profile/profile.ts'
import { ADMIN, type Planner, startPlanner, TREE, UID } from './testing/planner.ts'
import { fillProfile } from './testing/profile.ts'

vi.mock('../shell/dialogs/toast.ts')
// Makes the planner believe that it has already filed the sessions of earlier versions.
vi.stubGlobal('localStorage', { getItem: (key: string) => (key.startsWith('velmar-fijos') ? '1' : null) })

const LUIS: Profile = { id: 'l', name: 'Luis', admin: false, role: 'coach', dk: 'pf', teams: [] }

let planners: Planner[]

beforeAll(async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  planners = [await startPlanner(), await startPlanner()]
})
afterAll(() => void vi.useRealTimers())

test.each([0, 50, 150, 300, 1000])(
  'a coach with two open devices gets a new club team only once (one device is %i ms slower)',
  async late => {
    const server = new MemoryServer()
    fillProfile(server)
    const giveLuis = (...teams: string[]) =>
      server.write(profilesPath(UID), profilesDocument({ list: [ADMIN, { ...LUIS, teams }], cats: [] }))
    giveLuis()
    server.write(`${TREE}/opts/eqclub`, { eq: [{ id: 'e1', n: 'Infantil' }] })
    server.write(`${TREE}/opts/eqx_e1`, { kits: [{ n: 'Verde' }] })
    server.rule({ only: 'read', delay: 150 })
    for (const planner of planners) {
      const entering = planner.enter(server, true, LUIS)
      await vi.advanceTimersByTimeAsync(10_000)
      await entering
    }
    const slower = planners[1]!.device().client as unknown as { ask(...asked: unknown[]): Promise<void> }
    const ask = slower.ask.bind(slower)
    slower.ask = (...asked) => sleep(late).then(() => ask(...asked))

    giveLuis('e1')
    await vi.advanceTimersByTimeAsync(30_000)

    const own = `${treePath(UID, LUIS)}/opts`
    const { eq, ...others } = server.read(`${own}/equipos`) as { eq: { id: string }[] }
    expect(eq).toMatchObject([{ of: 'e1', n: 'Infantil' }])
    expect(others).toMatchObject({ gr: [], ap: ['e1'] })
    expect(server.read(`${own}/eqx_${eq[0]!.id}`)).toMatchObject({ kits: [{ n: 'Verde' }] })
    for (const { teams } of planners) expect(teams.coachedTeams()).toMatchObject([{ id: eq[0]!.id }])
    const { fd } = readFolderTree(server.read(`${own}/lists`))
    expect(fd.tr.filter(({ auto }) => auto === 'team')).toMatchObject([{ team: 'Infantil' }])
  },
)

test.each([0, 100, 300, 700])('a coach gets all club teams that he chooses %i ms apart', async gap => {
  const server = new MemoryServer()
  fillProfile(server)
  server.write(profilesPath(UID), profilesDocument({ list: [ADMIN, LUIS], cats: [] }))
  const ids = ['e1', 'e2', 'e3', 'e4']
  server.write(`${TREE}/opts/eqclub`, { eq: ids.map(id => ({ id, n: `Equipo ${id}` })) })
  const { enter, coaching, profileList, state } = planners[0]!
  const entering = enter(server, true, LUIS)
  await vi.advanceTimersByTimeAsync(10_000)
  await entering
  server.rule({ delay: 150 })
  const app = { prof: LUIS, datap: LUIS, setTeams: profileList.setTeams }
  for (const id of ids) {
    void coaching.startCoaching(app, id)
    await vi.advanceTimersByTimeAsync(gap)
  }
  await vi.advanceTimersByTimeAsync(30_000)
  const own = server.read(`${treePath(UID, LUIS)}/opts/equipos`)
  expect(own).toMatchObject({ eq: ids.map(of => ({ of })), gr: [], ap: ids })
  expect(state.getApp().datap?.teams).toEqual(ids)
})

test('an open editor offers the categories that another device adds', async () => {
  const server = new MemoryServer()
  const { enter, store, ownLists } = planners[0]!
  await enter(server)
  await ownLists.loadOwnLists(store, TREE)
  await vi.advanceTimersByTimeAsync(5000)
  server.write(`${TREE}/opts/lists`, { cats: ['Reflejos'] })
  await vi.advanceTimersByTimeAsync(1000)
  expect(ownLists.ownListsStore.getState().own.cats).toEqual(['Reflejos'])
})

test('a new device that opens a profile while the server is silent gets its folders and teams later', async () => {
  const server = new MemoryServer()
  fillProfile(server)
  const { enter, folders, teams } = planners[0]!
  const speak = server.rule({ delay: 20_000 })
  const entering = enter(server).catch(() => {})
  await vi.advanceTimersByTimeAsync(10_000)
  await entering
  expect([folders.getFolderStore().loaded, teams.getTeamStore().loaded]).toEqual([false, false])
  speak()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(folders.getFolderStore().fd.ex).toMatchObject([{ name: 'Centros' }])
  expect(teams.visibleTeams()).toMatchObject([{ n: 'Juvenil' }, { n: 'Cadete' }])
})
