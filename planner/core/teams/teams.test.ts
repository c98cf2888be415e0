import { beforeEach, expect, test, vi } from 'vitest'
import { sleep } from '../base/pace.ts'
import { OFFLINE_NO_DATA_MSG } from '../cloud/cloud-error.ts'
import { MemoryServer } from '../cloud/memory-client.ts'
import { profilesDocument, profilesPath } from '../profile/account-docs.ts'
import {
  copyKitsAndStaff,
  kitsAndStaffOf,
  kitsAndStaffOfClubTeam,
  saveClubTeamKits,
  saveCommonKitsAndStaff,
  saveKitsAndStaff,
  setKitsShared,
} from './kits-store.ts'
import { addClubTeam, editClubTeam, saveOwnTeams, setTeamHidden, teamSync } from './save-teams.ts'
import { normalizeKitsAndStaff } from './team-model.ts'
import {
  allTeams,
  bindTeamStore,
  clubTeams,
  coachedTeams,
  commonKitsAndStaff,
  dropTeamCache,
  getTeamStore,
  type OpenedTeams,
  openTeamStore,
  readClubTeams,
  resetTeamStore,
  setActorAdmin,
  setCoachedTeams,
  sharedKitsFlags,
  type TeamBinding,
  visibleTeams,
} from './team-store.ts'
import { coachClubTeam, dropClubTeam, loadTeamStore, removeClubTeam } from './team-sync.ts'

const ROOT = 'data/users/u1/a_u1_plan'
const COACH = 'data/users/u1/a_u1_pf_p2'

const admin: TeamBinding = { dk: 'u1', base: ROOT, root: true, actorAdmin: true, canWrite: true }
const coach: TeamBinding = { dk: 'u1', base: COACH, root: false, actorAdmin: false, canWrite: true }

let server: MemoryServer

beforeEach(() => {
  server = new MemoryServer()
  resetTeamStore()
  teamSync.sync = undefined
})

const read = (tree: string, name: string) => server.read(`${tree}/opts/${name}`) as never as Stored
type Stored = { eq: { n: string; of?: string }[]; gr: { n: string }[]; kits: { n: string }[]; v: number }

const kit = (n: string) => normalizeKitsAndStaff({ kits: [{ n }] })
const team = (id: string, n: string, more = {}) => ({ id, n, m: '', k: 0, ...more })

/** A club with "Juvenil" and "Cadete". */
function writeClub(more: object = {}): void {
  const eq = [team('e1', 'Juvenil'), team('e2', 'Cadete')]
  server.write(`${ROOT}/opts/eqclub`, { v: 1, t: 1, eq, igual: { kits: false, ct: false }, ...more })
}

/** Writes the account's profiles, with the club teams that Marta and Luis coach. */
function writeChoices(marta: readonly string[], luis: readonly string[]): void {
  const list = [
    { id: 'p1', name: 'Marta', admin: true, teams: marta },
    { id: 'p2', name: 'Luis', admin: false, teams: luis },
  ]
  server.write(profilesPath('u1'), profilesDocument({ list, cats: [] }))
}

async function enter(binding: OpenedTeams, device = server.device()) {
  bindTeamStore(device.store)
  openTeamStore(binding)
  return { ...device, load: await loadTeamStore().catch(error => error.code) }
}

const names = () => visibleTeams().map(team => team.n)

test('teams that could not be read are neither changed nor replaced, and are read again', async () => {
  server.write(`${COACH}/opts/equipos`, { eq: [], gr: [team('q1', 'Porteros')], ap: [] })
  const lift = server.rule({ refuse: 'unavailable' })
  const { load, store } = await enter(coach)
  expect(load).toBe('velmar/offline-no-data')
  const added = [{ n: 'Nuevo' }]
  expect(await saveOwnTeams(added)).toBe(OFFLINE_NO_DATA_MSG)
  expect(await saveCommonKitsAndStaff({})).toBe(OFFLINE_NO_DATA_MSG)
  await sleep(1)
  lift()
  // The first attempt after the outage is still refused, but has the teams read again.
  expect(await saveOwnTeams(added)).toBe(OFFLINE_NO_DATA_MSG)
  await vi.waitFor(() => expect(names()).toEqual(['Porteros']))
  expect(await saveOwnTeams([...visibleTeams(), ...added])).toBe('')
  await store.flush()
  expect(read(COACH, 'equipos').gr.map(({ n }) => n)).toEqual(['Porteros', 'Nuevo'])
})

test('an administrator who is offline with an outdated copy leaves the club as it is', async () => {
  const device = server.device()
  await enter({ ...admin, canWrite: false }, device)
  // Meanwhile another device stores the club's teams. This device's copy still says that there are none.
  writeClub()
  server.write(`${ROOT}/opts/equipos`, { eq: [team('q1', 'Juvenil', { of: 'e1' })], gr: [], ap: ['e1'] })
  device.client.online = false
  await enter({ ...admin, teams: ['e1'] }, device)
  expect(clubTeams()).toEqual([])
  expect(await addClubTeam({ n: 'Alevín' })).toBe(OFFLINE_NO_DATA_MSG)
  device.client.online = true
  await device.store.flush()
  expect(read(ROOT, 'eqclub').eq).toHaveLength(2)
  expect(read(ROOT, 'equipos').eq).toHaveLength(1)
})

test('the teams and kits of an old club document are moved to documents of their own, once', async () => {
  const old = {
    v: 2,
    club: { name: 'CD Norte', logo: 'x', c1: '#C62828' },
    info: { sg: 'CDN', eq: [{ n: 'Juvenil' }, { n: 'Cadete' }], kits: [{ n: 'Primera' }], ct: [] },
  }
  server.write(`${ROOT}/opts/club`, old)
  const { store, load } = await enter(admin)
  expect(load).toMatchObject({ clubDoc: { v: 3, club: old.club, info: { sg: 'CDN' } } })
  expect(load.teams).toHaveLength(2)
  expect(names()).toEqual(['Juvenil', 'Cadete'])
  expect(sharedKitsFlags()).toEqual({ kits: true, ct: true })
  expect((await kitsAndStaffOf(visibleTeams()[0]!.id)).kits).toMatchObject([{ n: 'Primera' }])
  await store.flush()
  expect(read(ROOT, 'club_antes')).toMatchObject(old)
  expect(server.read(`${ROOT}/opts/club`)).toMatchObject({ v: 3, info: { sg: 'CDN' } })

  server.log.length = 0
  expect((await enter({ ...admin, teams: load.teams })).load).toEqual({})
  expect(server.log.filter(({ kind }) => kind === 'write')).toEqual([])
})

test('a new account gets an empty list of club teams; a list that went missing is not replaced', async () => {
  const { store } = await enter(admin)
  await store.flush()
  expect(server.below(`${ROOT}/opts`)).toEqual([`${ROOT}/opts/eqclub`])
  server.documents.clear()
  server.write(`${ROOT}/opts/club`, { v: 3 })
  resetTeamStore()
  await (await enter(admin)).store.flush()
  expect(server.below(`${ROOT}/opts`)).toEqual([`${ROOT}/opts/club`])
})

test('a coach gets a club team with season and kits, and later its new name; giving it up, he keeps a copy', async () => {
  writeClub()
  const planned = team('q9', 'Juvenil', { of: 'e1', t: '2031-32', off: ['2031-12-25'] })
  server.write(`${ROOT}/opts/equipos`, { eq: [planned], gr: [], ap: ['e1'] })
  server.write(`${ROOT}/opts/eqx_e1`, kit('Verde'))
  const changes: string[][] = []
  teamSync.sync = (before, after) => {
    changes.push([before.map(t => t.n).join(), after.map(t => t.n).join()])
  }
  const { store } = await enter({ ...coach, teams: [] })
  expect(await coachClubTeam('e1')).toEqual(['e1'])
  expect(coachedTeams()).toMatchObject([{ n: 'Juvenil', of: 'e1', t: '2031-32', off: ['2031-12-25'] }])
  expect((await kitsAndStaffOf(coachedTeams()[0]!.id)).kits).toMatchObject([{ n: 'Verde' }])
  expect(await editClubTeam('e1', { n: 'Juvenil A' })).toContain('Solo el administrador')
  await store.flush()

  await enter({ ...admin, teams: ['e1'] })
  expect(await editClubTeam('e1', { n: 'Juvenil A' })).toBe('')
  await store.flush()
  await enter({ ...coach, teams: ['e1'] })
  expect(names()).toEqual(['Juvenil A'])
  expect(await dropClubTeam('e1')).toEqual([])
  expect(getTeamStore().own).toMatchObject({ eq: [], gr: [{ n: 'Juvenil A' }], ap: [] })
  expect((await kitsAndStaffOf(visibleTeams()[0]!.id)).kits).toMatchObject([{ n: 'Verde' }])
  expect(changes).toEqual([
    ['', 'Juvenil'],
    ['Juvenil', 'Juvenil A'],
    ['Juvenil A', 'Juvenil A'],
  ])
})

test("a team that leaves the club stays the administrator's own, with the kits it had", async () => {
  writeClub()
  writeChoices(['e1'], [])
  server.write(`${ROOT}/opts/eqx_e1`, kit('Verde'))
  const { store } = await enter({ ...admin, teams: ['e1'] })
  expect(await removeClubTeam('e1')).toBe('')
  const [group] = visibleTeams()
  expect(group).toMatchObject({ n: 'Juvenil', g: true })
  expect((await kitsAndStaffOf(group!.id)).kits).toMatchObject([{ n: 'Verde' }])
  await store.flush()
  expect(read(ROOT, 'eqx_e1')).toBeUndefined()
  expect(read(ROOT, 'eqclub').eq.map(({ n }) => n)).toEqual(['Cadete'])
})

test('a removed club team keeps its kits until the profiles say whether the administrator coaches it', async () => {
  writeClub()
  server.write(`${ROOT}/opts/equipos`, { eq: [team('q1', 'Juvenil', { of: 'e1' })], gr: [], ap: [] })
  server.write(`${ROOT}/opts/eqx_e1`, kit('Verde'))
  // Without `teams`, her profile doesn't say yet which teams she coaches.
  await enter(admin)
  expect(await removeClubTeam('e1')).toBe('')
  writeChoices(['e1'], [])
  await enter({ ...admin, teams: ['e1'] })
  expect(visibleTeams()).toMatchObject([{ n: 'Juvenil', g: true }])
  expect((await kitsAndStaffOf('q1')).kits).toMatchObject([{ n: 'Verde' }])
})

test("only the new administrator can change the club's list; the former one keeps her teams' kits", async () => {
  writeClub({ igual: { kits: true, ct: true } })
  writeChoices(['e1'], [])
  server.write(`${ROOT}/opts/equipos`, { eq: [team('q1', 'Juvenil', { of: 'e1' })], gr: [], ap: ['e1'] })
  const former = { ...admin, actorAdmin: false, teams: ['e1'] }
  const { store } = await enter({ ...former, actorAdmin: true })
  setActorAdmin(false)
  expect(await addClubTeam({ n: 'Alevín' })).toContain('Solo el administrador')
  expect(await saveKitsAndStaff('q1', kit('Verde'))).toBe('')
  await store.flush()

  const heir = await enter({ ...coach, actorAdmin: true, teams: [] })
  expect(await addClubTeam({ n: 'Alevín' })).toEqual({ id: expect.any(String) })
  expect(await removeClubTeam('e1')).toBe('')
  await heir.store.flush()
  expect(read(ROOT, 'eqclub').eq.map(({ n }) => n)).toEqual(['Cadete', 'Alevín'])

  await enter(former)
  expect(visibleTeams()).toMatchObject([{ n: 'Juvenil', g: true }])
  expect((await kitsAndStaffOf(visibleTeams()[0]!.id)).kits).toMatchObject([{ n: 'Verde' }])
})

test("the profile chooser knows the club's teams, even if no profile has been open yet", async () => {
  writeClub()
  bindTeamStore(server.device().store)
  openTeamStore({ ...admin, base: '', canWrite: false })
  await readClubTeams()
  expect(clubTeams().map(({ n }) => n)).toEqual(['Juvenil', 'Cadete'])
  await enter(coach)
  openTeamStore({ ...admin, base: '', canWrite: false })
  expect(clubTeams()).toHaveLength(2)
})

test("a device's older copy never replaces newer lists by itself", async () => {
  writeClub()
  server.write(`${COACH}/opts/equipos`, { eq: [team('q1', 'Juvenil', { of: 'e1' })], gr: [], ap: ['e1'] })
  const device = server.device()
  const binding = { ...coach, teams: ['e1'] }
  await enter(binding, device)
  server.write(`${COACH}/opts/equipos`, {
    eq: [team('q1', 'Juvenil', { of: 'e1', p: '4' })],
    gr: [],
    ap: ['e1'],
  })
  device.client.online = false
  await enter({ ...binding, teams: [] }, device)
  device.client.online = true
  await device.store.flush()
  expect(read(COACH, 'equipos').eq).toMatchObject([{ of: 'e1', p: '4' }])
})

test("a device that has missed a coach's latest choice of club teams doesn't undo it", async () => {
  writeClub()
  const own = { eq: [team('q1', 'Juvenil', { of: 'e1' })], gr: [], ap: ['e1'] }
  server.write(`${COACH}/opts/equipos`, own)
  writeChoices([], ['e1'])
  const { store } = await enter({ ...coach, actorAdmin: true, teams: [] })
  expect(await editClubTeam('e2', { n: 'Cadete A' })).toBe('')
  await store.flush()
  expect(read(COACH, 'equipos')).toEqual(own)
  expect(await coachClubTeam('e2')).toEqual(['e1', 'e2'])
})

test('teams that were read before show at once, until the device forgets the account', async () => {
  writeClub()
  server.write(`${COACH}/opts/equipos`, { eq: [], gr: [team('q1', 'Porteros')], ap: [] })
  await enter(coach)
  await enter(admin)
  await addClubTeam({ n: 'Alevín' })
  openTeamStore(coach)
  expect([names(), clubTeams().length]).toEqual([['Porteros'], 3])
  dropTeamCache('u1')
  expect(names()).toEqual([])
  openTeamStore(coach)
  expect(names()).toEqual([])
})

test('saving unchanged teams writes nothing; a removed group loses its kits, too', async () => {
  server.write(`${COACH}/opts/equipos`, {
    eq: [],
    gr: [team('q1', 'Porteros'), team('q2', 'Alevín')],
    ap: [],
  })
  server.write(`${COACH}/opts/eqx_q1`, kit('Verde'))
  writeClub()
  const { store } = await enter(coach)
  server.log.length = 0
  expect(await saveOwnTeams(visibleTeams())).toBe('')
  expect(server.log).toEqual([])
  // The update of the folders begins at once, before any screen shows the changed teams.
  const follow = vi.fn()
  teamSync.sync = follow
  const hiding = setTeamHidden('q2', true)
  expect(follow).toHaveBeenCalledOnce()
  expect(await hiding).toBe('')
  expect(names()).toEqual(['Porteros'])
  expect(await saveOwnTeams([{ ...getTeamStore().own.gr[1] }])).toBe('')
  await store.flush()
  expect(read(COACH, 'eqx_q1')).toBeUndefined()
  expect(await setTeamHidden('q1', true)).toBe('No se encuentra el equipo.')
})

test('two devices change the same lists, and nothing of either is lost', async () => {
  writeClub()
  const stored = (...gr: object[]) => server.write(`${ROOT}/opts/equipos`, { eq: [], gr, ap: [], t: 1 })
  stored(team('q1', 'Porteros'), team('q2', 'Alevín'), team('q3', 'Benjamín'))
  const { store } = await enter(admin)
  // Meanwhile another device changes one team, removes another and adds a third.
  stored(team('q1', 'Porteros', { p: '4' }), team('q3', 'Benjamín'), team('q4', 'Sábado'))
  writeClub({ eq: [team('e1', 'Juvenil'), team('e2', 'Cadete'), team('e3', 'Infantil')] })

  const [porteros, alevin] = getTeamStore().own.gr
  expect(await saveOwnTeams([{ ...porteros, m: 'Fútbol 7' }, alevin, { n: 'Sábado' }])).toBe('')
  expect(names()).toEqual(['Porteros', 'Sábado', 'Sábado (2)'])
  expect(await editClubTeam('e1', { n: 'Juvenil A' })).toBe('')
  await store.flush()
  expect(read(ROOT, 'equipos').gr).toMatchObject([
    { m: 'Fútbol 7', p: '4' },
    { id: 'q4' },
    { n: 'Sábado (2)' },
  ])
  expect(read(ROOT, 'eqclub').eq.map(({ n }) => n)).toEqual(['Juvenil A', 'Cadete', 'Infantil'])
})

test('kits changed just before the page is hidden do not wait for a slow server', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: true }))
  writeClub()
  await enter(admin)
  await kitsAndStaffOfClubTeam('e1')
  server.rule({ only: 'read', delay: 5000 })
  void saveClubTeamKits('e1', kit('Verde'))
  await vi.advanceTimersByTimeAsync(1000)
  vi.unstubAllGlobals()
  vi.useRealTimers()
  expect(read(ROOT, 'eqx_e1')).toMatchObject({ kits: [{ n: 'Verde' }] })
})

test('kits are shared by all club teams until one gets its own', async () => {
  writeClub()
  server.write(`${ROOT}/opts/eqx_e1`, kit('K1'))
  const { store } = await enter(admin)
  const kitsOf = async (id: string) => (await kitsAndStaffOfClubTeam(id)).kits.map(({ n }) => n)

  expect(await setKitsShared('kits', true)).toBe('')
  expect([await kitsOf('e1'), await kitsOf('e2')]).toEqual([['K1'], ['K1']])
  expect(commonKitsAndStaff().kits).toMatchObject([{ n: 'K1' }])
  expect(await saveClubTeamKits('e2', await kitsAndStaffOfClubTeam('e2'))).toBe('')
  expect(sharedKitsFlags().kits).toBe(true)

  expect(await saveClubTeamKits('e2', kit('K2'))).toBe('')
  expect(sharedKitsFlags().kits).toBe(false)
  expect([await kitsOf('e1'), await kitsOf('e2')]).toEqual([['K1'], ['K2']])

  // From then on a change for one team leaves the others' kits alone.
  expect(await saveClubTeamKits('e1', kit('K3'))).toBe('')
  expect(await saveClubTeamKits('e2', kit('K4'))).toBe('')
  await store.flush()
  expect([read(ROOT, 'eqx_e1'), read(ROOT, 'eqx_e2')]).toMatchObject([
    { kits: [{ n: 'K3' }] },
    { kits: [{ n: 'K4' }] },
  ])
})

test('copying kits that cannot be read returns a sentence that says so', async () => {
  writeClub()
  server.write(`${COACH}/opts/equipos`, { eq: [], gr: [team('q1', 'A'), team('q2', 'B')], ap: [] })
  await enter(coach)
  const lift = server.rule({ path: `${COACH}/opts`, refuse: 'unavailable' })
  expect(await copyKitsAndStaff('q1', 'q2')).toBe(OFFLINE_NO_DATA_MSG)
  lift()
  expect(await saveKitsAndStaff('q1', { kits: [{ n: 'Verde' }] })).toBe('')
  expect(await copyKitsAndStaff('q1', 'q2')).toBe('')
  expect((await kitsAndStaffOf('q2')).kits).toMatchObject([{ n: 'Verde' }])
  // A kit's photo may have almost 70,000 characters.
  const photo = `data:image/png;base64,${'A'.repeat(69_000)}`
  expect(await saveKitsAndStaff('q1', { kits: [{ n: 'Foto', img: photo }] })).toBe('')
})

test('renaming a club team does not undo the sharing of kits that another device switched on', async () => {
  writeClub()
  const { store } = await enter(admin)
  writeClub({ igual: { kits: true, ct: false } })
  expect(await editClubTeam('e1', { n: 'Juvenil A' })).toBe('')
  await store.flush()
  expect(read(ROOT, 'eqclub')).toMatchObject({
    igual: { kits: true, ct: false },
    eq: [{ n: 'Juvenil A' }, {}],
  })
  expect(sharedKitsFlags()).toEqual({ kits: true, ct: false })
})

const AUTUMN = { id: 'm1', n: '1ª vuelta', a: '2025-09-01', b: '2025-12-20' }
const SPRING = { id: 'm2', n: '2ª vuelta', a: '2026-01-10', b: '2026-05-31' }

test.each([
  ['a day off', 'at once', { off: ['2026-03-11'] }],
  ['a new mesocycle', 'at once', { ms: [AUTUMN, SPRING] }],
  ['a removed mesocycle', 'later', { ms: [] }],
  ['a new name', 'later', { n: 'Alevín A' }],
])(
  'with a slow server, %s is saved %s: only what renames or removes folders waits for its answer',
  async (_, when, fields) => {
    const alevin = team('q1', 'Alevín', { t: '2025-26', ms: [AUTUMN] })
    server.write(`${COACH}/opts/equipos`, { eq: [], gr: [alevin], ap: [] })
    const { store } = await enter(coach)
    store.follow([`${COACH}/opts/equipos`])
    await sleep(5)
    server.rule({ delay: 200 })
    const saving = saveOwnTeams(allTeams().map(team => ({ ...team, ...fields })))
    const outcome = await Promise.race([saving.then(() => 'at once'), sleep(100).then(() => 'later')])
    expect(outcome).toBe(when)
    expect(await saving).toBe('')
    expect(allTeams()).toMatchObject([fields])
  },
)

test("a change refused after another profile was entered doesn't touch that profile's folders", async () => {
  server.write(`${ROOT}/opts/equipos`, { eq: [], gr: [team('q1', 'Porteros')], ap: [] })
  server.write(`${COACH}/opts/equipos`, { eq: [], gr: [team('q2', 'Alevín')], ap: [] })
  await enter(coach)
  server.rule({ path: `${COACH}/opts/equipos`, refuse: 'internal', delay: 5 })
  const follow = vi.fn()
  teamSync.sync = follow
  const hiding = setTeamHidden('q2', true)
  expect(follow).toHaveBeenCalledOnce()
  await enter(admin)
  expect(names()).toEqual(['Porteros'])
  expect(await hiding).not.toBe('')
  expect(follow).toHaveBeenCalledOnce()
})

test('a coach who chooses two club teams one right after the other gets both', async () => {
  writeClub()
  server.write(`${ROOT}/opts/eqx_e2`, kit('Azul'))
  const { store } = await enter({ ...coach, teams: [] })
  server.rule({ path: `${ROOT}/opts/eqx_e1`, delay: 20 })
  expect(await Promise.all([coachClubTeam('e1'), coachClubTeam('e2')])).toEqual([['e1'], ['e1', 'e2']])
  expect(names()).toEqual(['Juvenil', 'Cadete'])
  await store.flush()
  expect(read(COACH, `eqx_${coachedTeams()[1]!.id}`)).toMatchObject({ kits: [{ n: 'Azul' }] })
})

test('choosing a club team keeps the one that the coach has just chosen on another device', async () => {
  writeClub({ eq: [team('e1', 'Juvenil'), team('e2', 'Cadete'), team('e3', 'Infantil')] })
  writeChoices([], ['e1'])
  const { store } = await enter({ ...coach, teams: ['e1'] })
  writeChoices([], ['e1', 'e2'])
  const coached = ['e1', 'e2'].map((of, i) => team(`q${i}`, ['Juvenil', 'Cadete'][i]!, { of }))
  server.write(`${COACH}/opts/equipos`, { eq: coached, gr: [], ap: ['e1', 'e2'] })
  expect(await coachClubTeam('e3')).toEqual(['e1', 'e2', 'e3'])
  await store.flush()
  expect(read(COACH, 'equipos')).toMatchObject({ eq: [{ of: 'e1' }, { of: 'e2' }, { of: 'e3' }], gr: [] })
})

test('a club team that another device took from the profile disappears at the next reading', async () => {
  writeClub()
  writeChoices([], ['e1', 'e2'])
  await enter({ ...coach, teams: ['e1', 'e2'] })
  writeChoices([], ['e1'])
  setCoachedTeams(['e1'])
  await loadTeamStore()
  expect(getTeamStore().coached).toEqual(['e1'])
  expect(coachedTeams()).toMatchObject([{ of: 'e1' }])
})

test("if a club team cannot be added, a sentence says so, and the coach's teams stay the same", async () => {
  writeClub()
  await enter({ ...coach, teams: [] })
  server.rule({ path: `${COACH}/opts/equipos`, refuse: 'internal' })
  expect(await coachClubTeam('e1')).toBe(OFFLINE_NO_DATA_MSG)
  expect(getTeamStore()).toMatchObject({ own: { eq: [] }, coached: [] })
})

test('two club teams that replace the shared kits at the same time each keep their own', async () => {
  writeClub({ igual: { kits: true, ct: false } })
  server.write(`${ROOT}/opts/eqx_todos`, kit('Común'))
  const { store } = await enter(admin)
  expect(await kitsAndStaffOfClubTeam('e2')).toMatchObject({ kits: [{ n: 'Común' }] })
  const lift = server.rule({ path: `${ROOT}/opts/eqx_todos`, delay: 20 })
  const slow = saveClubTeamKits('e2', kit('Azul'))
  await sleep(1)
  lift()
  expect(await Promise.all([saveClubTeamKits('e1', kit('Verde')), slow])).toEqual(['', ''])
  await store.flush()
  expect([read(ROOT, 'eqx_e1'), read(ROOT, 'eqx_e2')]).toMatchObject([
    { kits: [{ n: 'Verde' }] },
    { kits: [{ n: 'Azul' }] },
  ])
})
