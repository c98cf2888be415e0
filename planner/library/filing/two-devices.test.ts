import { expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import type { DbClient, DbReader } from '../../core/cloud/db-client.ts'
import { type MemoryDevice, MemoryServer } from '../../core/cloud/memory-client.ts'
import { type CloudStore, createCloudStore, LARGE_COLLECTIONS } from '../../core/cloud/store.ts'
import { readFolderTree } from '../../core/folders/folder-tree.ts'
import { normalizeSessionSummary } from '../../core/sessions/session-summary.ts'
import { mergedTeams } from '../../core/teams/team-lists.ts'
import { normalizeOwnTeamList } from '../../core/teams/team-model.ts'

import type { FolderRemoval, TeamRemoval } from './removal-choices.ts'

vi.mock('../../shell/dialogs/toast.ts')
// The migration of earlier versions' sessions counts as done.
vi.stubGlobal('localStorage', { getItem: (key: string) => (key.startsWith('velmar-fijos') ? '1' : null) })

const TREE = 'data/users/u1/a_u1_plan'
const SEEDS = Array.from({ length: 12 }, (_, i) => i + 1)
const STEPS = 20
const SUMMER = { id: 'm1', n: 'Verano', a: '2025-09-01', b: '2025-09-30' }

// Only there to end a test that hangs.
vi.setConfig({ testTimeout: 120_000 })

/**
 * One or two devices work on the same profile, each with its own memory and queue of writes. With one device, teams also
 * take names that other teams have given up. With two they don't: one device may just be planning a day under the old name,
 * or its page may end while it renames days. Then nothing would tell which team such a day belongs to.
 */
test.each(
  SEEDS.flatMap(seed => [
    [seed, 2],
    [seed, 1],
  ]),
)(
  'what belongs to a team stays with it, whatever happens (seed %i, devices: %i)',
  async (seed, deviceCount) => {
    const random = randomNumbers(seed)
    const below = (limit: number) => Math.floor(random() * limit)
    const pick = <T>(list: readonly T[]) => list[below(list.length)]!

    const server = new MemoryServer()
    const teams = ['Alevín', 'Cadete', 'Juvenil'].map((n, i) => ({ id: `q${i}`, n, t: '2025-26' }))
    server.write(`${TREE}/opts/equipos`, { gr: teams })
    server.write(`${TREE}/opts/temporadas`, {
      eq: Object.fromEntries(teams.map(({ id, n }, i) => [n, [{ t: `200${i}-0${i + 1}`, cerrada: id }]])),
    })
    /** The team's id and the date of each day, and the device (`by`) that may change it. Notes have only their team's id. */
    const days = new Map<string, { team: string; date: string; by: number } | undefined>()
    const notes = new Map<string, string>()
    for (const [i, { id, n }] of [...teams, ...teams].entries()) {
      const date = `2025-09-${10 + i}`
      server.write(`${TREE}/cal/d${i}`, { tid: 'x', team: n, date })
      days.set(`d${i}`, { team: id, date, by: i % 2 })
    }
    const devices = [server.device(), server.device()]
    const pages = [await openPage(devices[0]!), await openPage(devices[1]!)]
    const log: string[] = []
    let count = 0

    for (let step = 0; step < STEPS; step++) {
      const at = below(deviceCount)
      const page = pages[at]!
      const { client } = devices[at]!
      const team = pick(page.teams())
      const name = `${++count}`
      const date = `2025-${10 + below(3)}-${10 + below(20)}`
      const own = [...days].filter(([, day]) => day?.by === at).map(([id]) => id)

      const steps: Record<string, () => Promise<unknown>> = {
        async rename() {
          const shown = page.daysOf(team.id).filter(id => days.get(id))
          const first = teams.find(({ id }) => id === team.id)!.n
          const free = teams.map(({ n }) => n).filter(name => !page.teams().some(({ n }) => n === name))
          await page.rename(team.id, pick([`Equipo ${name}`, ...(deviceCount > 1 ? [first] : free)]))
          expect(page.daysOf(team.id), log.join('\n')).toEqual(expect.arrayContaining(shown))
        },
        hide: () => page.hide(team.id, !team.hid),
        async plan() {
          days.set(name, { team: team.id, date, by: at })
          await page.plan(name, team.n, date)
        },
        async move() {
          const id = pick(own)
          if (id && (await page.moveDay(id, date))) days.get(id)!.date = date
        },
        async clear() {
          const id = pick(own)
          if (id && (await page.clearDay(id))) days.set(id, undefined)
        },
        async note() {
          notes.set(name, team.id)
          await page.note(team.n, `2026-01-${10 + count}`, name)
        },
        async network() {
          client.online = !client.online
          if (client.online) await page.catchUp()
        },
      }
      const kind = pick(Object.keys(steps).concat('rename', 'plan', 'network'))
      const dies = deviceCount > 1 && (kind === 'rename' || kind === 'hide') && random() < 0.4
      log.push(
        `${at ? 'laptop' : 'phone'} ${client.online ? '' : '(offline) '}${kind} ${team.n} ${dies ? 'dies' : ''}`,
      )
      const done = steps[kind]!()
      if (dies) {
        // Ends the page somewhere in the middle of the step.
        const moments = below(600)
        for (let i = 0; i < moments; i++) await null
        page.die()
        pages[at] = await openPage(devices[at]!)
      } else await done
      if (client.online) await client.uploaded()
    }

    // At last both devices are online, and each page is opened again to finish what was left.
    for (const { client } of devices) client.online = true
    for (const { client } of devices) await client.uploaded()
    for (const [at, device] of devices.entries()) {
      pages[at]!.die()
      pages[at] = await openPage(device)
      await device.client.uploaded()
    }

    const listed = mergedTeams(normalizeOwnTeamList(server.read(`${TREE}/opts/equipos`)))
    const idOf = (name: unknown) => listed.find(({ n }) => n === name)?.id ?? `nobody (${name})`
    const story = [`seed ${seed}`, ...log].join('\n')

    const stored = server.below(`${TREE}/cal`).map(path => {
      const { team, date } = server.read(path)!
      return [path.slice(`${TREE}/cal/`.length), idOf(team), date].join(' ')
    })
    const wanted = [...days].flatMap(([id, day]) => (day ? [[id, day.team, day.date].join(' ')] : []))
    expect(stored.sort().join('\n'), story).toBe(wanted.sort().join('\n'))

    const noted = server.below(`${TREE}/wk`).map(path => {
      const [name] = path.slice(`${TREE}/wk/`.length).split('|')
      return `${server.read(path)!.goal} ${idOf(name)}`
    })
    expect(noted.sort(), story).toEqual([...notes].map(entry => entry.join(' ')).sort())

    const past = Object.entries(server.read(`${TREE}/opts/temporadas`)!.eq as Record<string, { t: string }[]>)
    expect(past.map(([name, [season]]) => `${idOf(name)} ${season!.t}`).sort(), story).toEqual(
      teams.map(({ id }, i) => `${id} 200${i}-0${i + 1}`),
    )

    const { fd } = readFolderTree(server.read(`${TREE}/opts/lists`))
    const teamFolders = fd.tr.filter(folder => folder.auto === 'team').map(folder => idOf(folder.team))
    expect(teamFolders.sort(), story).toEqual([...new Set(teamFolders)])
    for (const { id, hid } of listed) if (!hid) expect(teamFolders, story).toContain(id)
    expect(teamFolders.join(), story).not.toContain('nobody')
  },
)

test('club teams that swap names keep their days, notes and folders, whenever the page ends', async () => {
  const teams = [
    { id: 'q1', of: 'e1', n: 'Juvenil' },
    { id: 'q2', of: 'e2', n: 'Cadete' },
  ]
  const names = new Map([
    ['q1', 'Cadete'],
    ['q2', 'Juvenil'],
  ])
  let isDone = false
  for (let writes = 0; !isDone; writes++) {
    const server = new MemoryServer()
    const write = (path: string, document: object) => server.write(`${TREE}/${path}`, document)
    write('opts/eqclub', { eq: [...names].map(([, n], i) => ({ id: `e${i + 1}`, n })) })
    write('opts/equipos', { eq: teams.map(team => ({ ...team, t: '2025-26' })), ap: ['e1', 'e2'] })
    write('opts/temporadas', {
      eq: Object.fromEntries(teams.map(({ id, n }) => [n, [{ t: '2024-25', cerrada: +id[1]! }]])),
    })
    const fold = teams.map(({ id, n }) => ({ id, name: n, auto: 'team', team: n }))
    write('opts/lists', { fold: { tr: fold } })
    for (const { id, n } of teams) {
      for (const day of ['10', '11']) {
        write(`cal/${id} ${day}`, { tid: 'x', team: n, date: `2025-09-${day}` })
        write(`wk/dn|${n}|2025-09-${day}`, { goal: id })
      }
    }

    const device = server.device()
    isDone = await new Promise(end => {
      openPage(device, { writes, died: () => end(false) }).then(() => end(true))
    })
    await openPage(device)
    await device.client.uploaded()

    const where = `after ${writes} writes`
    const read = (path: string) => server.read(`${TREE}/${path}`)!
    for (const [id, name] of names) {
      expect([read(`cal/${id} 10`).team, read(`cal/${id} 11`).team], where).toEqual([name, name])
      expect(read(`wk/dn|${name}|2025-09-10`), where).toEqual({ goal: id })
      expect(read(`wk/dn|${name}|2025-09-11`), where).toEqual({ goal: id })
      expect(read('opts/temporadas').eq, where).toMatchObject({ [name]: [{ cerrada: +id[1]! }] })
    }
    expect(server.below(`${TREE}/wk`), where).toHaveLength(4)
    expect(
      readFolderTree(read('opts/lists')).fd.tr.filter(({ auto }) => auto === 'team'),
      where,
    ).toMatchObject([...names].map(([id, name]) => ({ id, name, team: name })))
  }
})

test.each<[string, (page: Page) => Promise<unknown>]>([
  ['is renamed', page => page.edit('q1', { n: 'Sub-19' })],
  ['gives its mesocycle another name', page => page.edit('q1', { ms: [{ ...SUMMER, n: 'Verano 1' }] })],
  ['gives its season another name', page => page.edit('q1', { t: '2025-27' })],
  ['is removed', page => page.remove('q1', 'days')],
  ['is removed with its sessions', page => page.remove('q1', 'all')],
  ['loses a mesocycle', page => page.removeCycle('q1', 'keep')],
  ['loses a mesocycle and its sessions', page => page.removeCycle('q1', 'all')],
])('a team %s completely or not at all, whenever the page ends', async (_, change) => {
  const outcomes = new Set<string>()
  let isDone = false
  for (let writes = 0; !isDone; writes++) {
    const server = new MemoryServer()
    const write = (path: string, document: object) => server.write(`${TREE}/${path}`, document)
    const read = (path: string) => server.read(`${TREE}/${path}`)!
    const below = (path: string) => server.below(`${TREE}/${path}`).map(key => key.slice(TREE.length + 1))
    const teams = ['Juvenil', 'Cadete'].map((n, i) => ({
      id: `q${i + 1}`,
      n,
      t: '2025-26',
      ta: '2025-09-01',
    }))
    const fold = [
      { id: 'f1', name: 'Juvenil', auto: 'team' },
      { id: 'f2', name: '2025-26', auto: 'season', parent: 'f1' },
      { id: 'f3', name: 'Verano', auto: 'meso', parent: 'f2' },
    ]
    write('opts/equipos', { gr: teams.map(team => ({ ...team, ms: [SUMMER] })) })
    write('opts/temporadas', { eq: { Juvenil: [{ t: '2024-25' }] } })
    write('opts/lists', {
      fold: { tr: fold.map(folder => ({ ...folder, team: 'Juvenil' })) },
      fmap: { 'tr:x': 'f3', 'tr:y': 'f3' },
    })
    write('saved/x', { name: 'Saques' })
    write('saved/y', { name: 'Centros' })
    for (const day of ['10', '11']) write(`cal/${day}`, { tid: 'x', team: 'Juvenil', date: `2025-09-${day}` })
    write('wk/Juvenil|2025-09-08', { goal: 'Salidas' })

    const device = server.device()
    await (await openPage(device)).die()
    await device.client.uploaded()
    isDone = await new Promise(end => {
      openPage(device, { writes, died: () => end(false) })
        .then(change)
        .then(() => end(true))
    })
    await openPage(device)
    await device.client.uploaded()

    const { fd, fm } = readFolderTree(read('opts/lists'))
    outcomes.add(
      JSON.stringify({
        teams: mergedTeams(normalizeOwnTeamList(read('opts/equipos'))).map(({ n, t, ms }) => [
          n,
          t,
          ms.map(({ n }) => n),
        ]),
        days: below('cal').map(path => read(path).team),
        notes: below('wk'),
        past: Object.keys(read('opts/temporadas').eq as object),
        folders: fd.tr.map(({ name, team }) => `${name} ${team}`).sort(),
        sessions: ['x', 'y'].map(id => [
          fd.tr.find(folder => folder.id === fm.get(`tr:${id}`))?.name,
          !!read(`saved/${id}`).delAt,
        ]),
      }),
    )
  }
  // Everything is either as before the change or as after it.
  expect([...outcomes]).toHaveLength(2)
})

type Page = Awaited<ReturnType<typeof openPage>>

/** The planner as it starts on a device, with memory of its own. */
async function openPage(device: MemoryDevice, life?: Life) {
  vi.resetModules()
  const [
    shown,
    teams,
    sync,
    saving,
    archive,
    sessions,
    goals,
    folders,
    ensure,
    upkeep,
    former,
    frame,
    hooks,
    choices,
  ] = await Promise.all([
    import('../../core/shown-tree.ts'),
    import('../../core/teams/team-store.ts'),
    import('../../core/teams/team-sync.ts'),
    import('../../core/teams/save-teams.ts'),
    import('../../club/base/season-archive.ts'),
    import('../../core/sessions/session-store.ts'),
    import('../../core/agenda/week-goals.ts'),
    import('../../core/folders/folder-store.ts'),
    import('./ensure-folders.ts'),
    import('./upkeep.ts'),
    import('./former-names.ts'),
    import('../../shell/frame/follow-teams.ts'),
    import('../../core/teams/team-folders.ts'),
    import('./removal-choices.ts'),
  ])
  const { client, die } = mortal(device.client, life)
  const store: CloudStore = createCloudStore(client, {
    storage: device.storage,
    isOnline: () => device.client.online,
    incrementalCollections: LARGE_COLLECTIONS,
  })
  const { loadSessions, savePlace, deletePlace, getSessionStore, writeSession } = sessions
  /**
   * Brings days and folders in line with the teams, as the frame does. This takes two calls, since the first leaves alone
   * what another device may still be renaming. If the list of teams has changed meanwhile, it begins again.
   */
  const follow = async () => {
    const list = teams.visibleTeams()
    for (const _ of ['now', 'later']) await frame.followTeams(store, TREE, list)
    if (list !== teams.visibleTeams()) await follow()
  }
  const settled = () => hooks.serialQueue(async () => {})
  const placeOf = (id: string) => getSessionStore().places.find(place => place.id === id)

  const nothing = async () => {}
  hooks.provideTeamFolders({ ...upkeep, ...former, fetchCode: nothing, migratePlacedSessions: nothing })
  frame.followTeamChanges(store)
  shown.showTree(TREE)
  teams.bindTeamStore(store)
  teams.openTeamStore({ dk: 'u1', base: TREE, root: true, actorAdmin: true, canWrite: true })
  await Promise.all([sync.loadTeamStore(), archive.loadSeasonArchive(store, TREE), loadSessions(store, TREE)])
  await follow()
  await goals.loadWeekGoals(store, TREE)
  await follow()

  async function edit(id: string, fields: object) {
    await saving.saveOwnTeams(teams.allTeams().map(team => (team.id === id ? { ...team, ...fields } : team)))
    await settled()
    await follow()
  }

  return {
    die,
    teams: teams.allTeams,

    daysOf(id: string) {
      const name = teams.allTeams().find(team => team.id === id)?.n
      return getSessionStore()
        .places.filter(place => place.team === name)
        .map(place => place.id)
    },

    rename: (id: string, n: string) => edit(id, { n }),
    edit,

    async remove(id: string, choice: TeamRemoval) {
      choices.pendingTeamRemovals.set(teams.allTeams().find(team => team.id === id)!.n, choice)
      await saving.saveOwnTeams(teams.allTeams().filter(team => team.id !== id))
      await settled()
      await follow()
    },

    async removeCycle(id: string, choice: FolderRemoval) {
      const { n, t, ms } = teams.allTeams().find(team => team.id === id)!
      choices.pendingFolderRemovals.set(choices.folderKey(n, t, ms[0]!.n), choice)
      await edit(id, { ms: [] })
    },

    async hide(id: string, hidden: boolean) {
      await saving.setTeamHidden(id, hidden)
      await settled()
      await follow()
    },

    async plan(id: string, team: string, date: string) {
      await writeSession(store, TREE, { ...normalizeSessionSummary({ name: id }), id })
      await frame.queueForTree(store, TREE, async () => {
        const folder = await ensure.ensureTeamFolders(store, TREE, team, date)
        await folders.moveItemsToFolder(store, TREE, 'tr', [id], folder)
        await savePlace(store, TREE, { id, tid: id, team, date })
      })
    },

    async moveDay(id: string, date: string) {
      const place = placeOf(id)
      if (place) await savePlace(store, TREE, { ...place, date })
      return !!place
    },

    async clearDay(id: string) {
      const place = placeOf(id)
      if (place) await deletePlace(store, TREE, id)
      return !!place
    },

    note: (team: string, date: string, text: string) =>
      goals.saveWeekGoal(store, TREE, goals.goalKey(team, date), text),

    async catchUp() {
      await shown.reloadLists(store)
      await follow()
    },
  }
}

/** How many writes a page survives, and what is called when it ends. */
interface Life {
  writes: number
  died(): void
}

/** The client of a page that can end: from then on nothing is read or written any more, and no answer arrives. */
function mortal(device: DbClient, life?: Life): { client: DbClient; die(): void } {
  let isAlive = true
  let writes = 0
  const wrapped = <T extends DbClient | DbReader>(target: T): T =>
    new Proxy(target, {
      get(_, name) {
        if (name === 'server' || name === 'cache') return wrapped(device[name])
        const member = Reflect.get(target, name) as (...args: unknown[]) => Promise<unknown>
        if (name === 'persistent') return member.bind(target)
        return (...args: unknown[]) =>
          new Promise((resolve, reject) => {
            if (life && isAlive && name === 'commit' && writes++ === life.writes) {
              isAlive = false
              life.died()
            }
            if (!isAlive) return
            member.apply(target, args).then(
              answer => isAlive && resolve(answer),
              error => isAlive && reject(error),
            )
          })
      },
    })
  return {
    client: wrapped(device),
    die: () => {
      isAlive = false
    },
  }
}
