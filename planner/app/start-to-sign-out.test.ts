import { beforeEach, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../common/random-numbers.ts'
import { checkPin } from '../accounts/profiles/pin.ts'
import type { GoogleReturn } from '../accounts/sign-in/auth-service.ts'
import { calendarStore, patchCalendarStore } from '../core/agenda/calendar-store.ts'
import { sleep } from '../core/base/pace.ts'
import { recordOf } from '../core/base/stored.ts'
import { type MemoryClient, MemoryServer } from '../core/cloud/memory-client.ts'
import { closeCloud, cloudStore } from '../core/cloud/signed-in.ts'
import { loadExercises } from '../core/exercises/exercise-store.ts'
import { resetUiOptions, saveUiOptions } from '../core/lists/ui-options.ts'
import {
  metaPath,
  profilesDocument,
  profilesPath,
  readProfiles,
  treePath,
} from '../core/profile/account-docs.ts'
import type { DialogRequest } from '../core/profile/context.ts'
import { devicePrefsStore } from '../core/profile/device-prefs.ts'
import { type Profile, prefsProfile } from '../core/profile/profile.ts'
import { getReportOptions } from '../core/profile/report-options.ts'
import {
  getSessionStore,
  loadSessions,
  markSession,
  patchSessionStore,
  setListSort,
} from '../core/sessions/session-store.ts'
import { resetListStores } from '../core/shown-tree.ts'
import { normalizeOwnTeamList } from '../core/teams/team-model.ts'
import { teamStore } from '../core/teams/team-store.ts'
import { provideNoClub } from '../core/teams/test-club-services.ts'
import { dataPath, getApp, nobody, setApp } from './app-state.ts'
import { afterAuth, boot, retryBoot } from './boot.ts'
import { gate, go, stepBack } from './navigation.ts'
import {
  actionsOf,
  enterProfile,
  lock,
  noteAway,
  setKeep,
  switchProfile,
  unlock,
  viewAs,
} from './profile-entry.ts'
import {
  getLatestProfiles,
  patchSelf,
  reloadProfiles,
  saveProfiles,
  setPref,
  setTeams,
  setTheme,
  uploadProfiles,
} from './profile-list.ts'
import { deleteAccount, signOut } from './sign-out.ts'

const cloud = vi.hoisted(() => ({ server: undefined as unknown, client: undefined as unknown }))
const auth = vi.hoisted(() => ({
  account: undefined as { uid: string; email: string } | undefined,
  ready: async () => {},
  current: () => auth.account,
  pending: () => undefined,
  dk: () => auth.account?.uid ?? '',
  googleReturn: undefined as GoogleReturn | undefined,
  takeGoogleReturn: () => auth.googleReturn,
  setAdminName() {},
  exists: async () => true,
  async dropAbandoned() {
    auth.account = undefined
  },
  signOut() {
    auth.account = undefined
  },
  async deleteAccount(_password: string, before: () => Promise<void>) {
    await before()
    auth.account = undefined
  },
}))

vi.mock('../accounts/sign-in/auth.ts', () => ({ authService: auth }))
vi.mock('../shell/dialogs/toast.ts', () => ({ popToast() {}, popWarning() {} }))
const deviceWork = vi.hoisted(() => new Map<string, object>())
vi.mock('../core/profile/device-work.ts', () => ({
  keepWork: async (key: object, work: object) => void deviceWork.set(String(key), work),
  readWork: async (key: object) => deviceWork.get(String(key)),
  dropWork: async (key: object) => void deviceWork.delete(String(key)),
  async dropWorkOf() {},
  changeWorks: async () => true,
}))
vi.mock('../core/cloud/firestore-client.ts', () => ({
  openDatabase() {
    cloud.client = (cloud.server as MemoryServer).device().client
    return cloud.client
  },
}))

const account = { uid: 'u1', email: 'ana@club.es' }
const ana: Profile = { id: 'a', name: 'Ana', admin: true, role: 'admin', dk: 'root', pin: 'x' }
const luis: Profile = { id: 'l', name: 'Luis', admin: false, role: 'coach', dk: 'pf' }
const guest: Profile = { id: 'g', name: 'Dirección', admin: false, role: 'viewer', views: ['x', 'l'] }
/** A PIN that the administrator has set for another profile. */
const newPin = { salt: 's1', pin: 'new', pinNote: 1 }
const tree = (profile: Profile) => treePath('u1', profile)

let server: MemoryServer
const device = () => cloud.client as MemoryClient
const storedProfiles = () => readProfiles(server.read(profilesPath('u1'))).list
const names = () => getSessionStore().saved.map(session => session.name)

function write(...profiles: Profile[]): void {
  server.write(profilesPath('u1'), profilesDocument({ list: profiles, cats: [] }))
}

/** Moves the fake clock forward until the work is done. */
async function done(work: Promise<unknown> | undefined): Promise<void> {
  let isDone = false
  const end = () => {
    isDone = true
  }
  work?.then(end, end)
  while (!isDone) await vi.advanceTimersByTimeAsync(100)
  await work
}

beforeEach(async () => {
  vi.useFakeTimers()
  deviceWork.clear()
  provideNoClub()
  const kept = new Map<string, string>()
  vi.stubGlobal(
    'localStorage',
    new Proxy({} as Record<string, unknown>, {
      get: (_, name) =>
        ({
          getItem: (key: string) => kept.get(key) ?? null,
          setItem: (key: string, value: string) => kept.set(key, value),
          removeItem: (key: string) => kept.delete(key),
        })[name as string],
      ownKeys: () => [...kept.keys()],
      getOwnPropertyDescriptor: () => ({ enumerable: true, configurable: true }),
    }),
  )
  vi.stubGlobal('sessionStorage', { getItem: () => null })
  vi.stubGlobal('window', new EventTarget())
  vi.stubGlobal('document', Object.assign(new EventTarget(), { hidden: false, querySelectorAll: () => [] }))
  vi.stubGlobal('navigator', { onLine: true })
  resetUiOptions()
  resetListStores()
  await closeCloud()
  setApp({ ...nobody, phase: 'boot', view: 'dash' })
  server = new MemoryServer()
  cloud.server = server
  auth.account = account
  auth.googleReturn = undefined
})

test('if nobody is signed in, the app starts with the login screen', async () => {
  auth.account = undefined
  await boot()
  expect(getApp()).toMatchObject({ phase: 'login', account: undefined })
})

test('the start deletes an account that never got a profile, but not one whose profiles cannot be read', async () => {
  await boot()
  expect([getApp().phase, auth.account]).toEqual(['login', undefined])

  auth.account = account
  server.write(profilesPath('u1'), { v: 2, json: '{"li' })
  await boot()
  expect(getApp()).toMatchObject({ phase: 'welcome', account, dlg: { k: 'pform', first: true } })
})

test('a sign-up that is still under way in another tab goes on', async () => {
  const held = [{ name: 'velmar-norba-auth-signup' }]
  vi.stubGlobal('navigator', { onLine: true, locks: { query: async () => ({ held }) } })
  await boot()
  expect([getApp().phase, auth.account]).toEqual(['signup', account])
})

test("when the user comes back from Google's page, the app goes on where it was left", async () => {
  auth.googleReturn = { to: 'profile', email: account.email }
  await boot()
  expect([getApp().phase, auth.account]).toEqual(['signup', account])

  write(ana)
  auth.googleReturn = { to: 'delete' }
  await boot()
  expect(getApp()).toMatchObject({ phase: 'welcome', dlg: { k: 'acdel' } })
})

test('the first start needs the Internet, the next ones do not', async () => {
  write(ana, luis)
  const reconnect = server.rule({ refuse: 'unavailable' })
  await boot()
  expect(getApp()).toMatchObject({
    phase: 'boot',
    bootErr: 'Conéctate a Internet la primera vez para descargar tus datos en este aparato.',
  })
  reconnect()
  await retryBoot()
  expect(getApp()).toMatchObject({ phase: 'welcome', bootErr: undefined, profs: [{ id: 'a' }, { id: 'l' }] })

  device().online = false
  await boot()
  expect(getApp()).toMatchObject({ phase: 'welcome', profs: [{ id: 'a' }, { id: 'l' }] })
})

test("if the server does not answer, the planner opens with the device's copy, and updates it afterwards", async () => {
  write(ana, luis)
  await boot()
  setKeep({ on: true, pid: 'l' })
  await done(enterProfile(luis))
  for (const isGone of [false, true]) {
    const speak = server.rule({ silent: true })
    const start = Date.now()
    await done(boot())
    expect(Date.now() - start).toBeLessThan(4000)
    expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'l' } })

    write(ana, { ...luis, theme: 'dark' })
    if (isGone) {
      server.documents.clear()
      auth.account = undefined
    }
    speak()
    await vi.advanceTimersByTimeAsync(12_000)
    const shown = isGone ? { phase: 'login' } : { phase: 'app', prof: { id: 'l', theme: 'dark' } }
    expect(getApp()).toMatchObject(shown)
  }
  // The account was deleted on another device: this one must not take it for a new one and store a first profile.
  expect(server.documents.size).toBe(0)
})

test('if the server has fallen silent since the start, entering a profile takes only a moment', async () => {
  write(ana, luis)
  await boot()
  const sessions = `${treePath('u1', luis)}/saved`
  for (const id of ['t1', 't2']) server.write(`${sessions}/${id}`, { count: 1, cx: 0, tmin: {} })
  for (const profile of [luis, ana]) {
    await done(enterProfile(profile))
    await loadSessions(cloudStore, dataPath())
  }
  const speak = server.rule({ silent: true })
  const start = Date.now()
  await done(enterProfile(luis))
  expect(Date.now() - start).toBeLessThan(4000)
  expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'l' } })

  // What another device deletes meanwhile disappears here, too, once the server answers.
  await done(loadSessions(cloudStore, dataPath()))
  expect(getSessionStore().saved).toHaveLength(2)
  server.documents.delete(`${sessions}/t1`)
  speak()
  await vi.advanceTimersByTimeAsync(20_000)
  expect(getSessionStore().saved).toHaveLength(1)
})

test('a device that remembers its profile opens it at the start, unless the profile is gone', async () => {
  write(ana, luis)
  devicePrefsStore.set('keep-u1', { on: true, pid: 'l' })
  await done(boot())
  expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'l' }, datap: { id: 'l' } })
  switchProfile()
  expect([getApp().keep, dataPath()]).toEqual([{ on: false }, ''])

  for (const pid of ['gone', undefined]) {
    devicePrefsStore.set('keep-u1', { on: true, pid })
    await done(boot())
    expect(getApp()).toMatchObject({ phase: 'welcome', prof: undefined })
  }
  // Another tab has ticked "Mantener sesión abierta": entering a profile in this tab still stores this tab's own choice.
  setKeep({ on: false })
  devicePrefsStore.set('keep-u1', { on: true })
  await done(enterProfile(ana))
  expect(devicePrefsStore.get('keep-u1')).toEqual({ on: false, pid: 'a' })
})

test('once the administrator has finished managing the profiles, doing so again needs her PIN', async () => {
  write(ana, luis)
  await boot()
  const manage = vi.fn()
  for (const isManaging of [true, false]) {
    setApp({ wel: { unlocked: true, manage: isManaging, busy: false }, dlg: undefined })
    gate('manage', undefined, manage)
  }
  expect(manage).toHaveBeenCalledTimes(1)
  expect(getApp().dlg).toMatchObject({ k: 'ppin', pid: 'a' })
})

test('a lock survives a restart, and whoever enters next finds nothing of the profile before', async () => {
  write(ana, luis)
  await boot()
  setKeep({ on: true, pid: 'a' })
  await done(enterProfile(ana))
  lock()
  await done(boot())
  expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'a' }, locked: true })
  // If a phone ends the page in the background, the lock's timer ends, too: the next start checks how long the app was left.
  for (const [minutes, locked] of [
    [4, false],
    [6, true],
    [-2, true],
  ] as const) {
    unlock()
    write({ ...ana, prefs: { alock: '5' } }, luis)
    devicePrefsStore.set('locked-u1', performance.timeOrigin - minutes * 60_000)
    await done(boot())
    expect(getApp()).toMatchObject({ prof: { id: 'a' }, locked })
  }

  // Another tab was locked: this one learns it only from the device preference.
  unlock()
  devicePrefsStore.set('locked-u1', true)
  noteAway(false)
  expect(getApp().locked).toBe(true)

  setApp({ dlg: { k: 'pform', mode: 'edit', pid: 'a', self: true } })
  go('edit', { from: 'cal', id: 's1', pid: 'p1' })
  const hers = actionsOf(getApp().prof)
  switchProfile()
  expect(getApp()).toMatchObject({
    phase: 'welcome',
    locked: false,
    dlg: undefined,
    opening: { from: 'dash' },
  })
  await done(hers.enterProfile(ana))
  expect(getApp().phase).toBe('welcome')
  await done(enterProfile(luis))
  await expect(hers.patchSelf(profile => ({ ...profile, theme: 'dark' }))).rejects.toThrow('sin perfil')
})

test('changes of the profiles by another device apply at once; before unsaved work is lost, the app asks', async () => {
  const arrive = async (...profiles: Profile[]) => {
    write(...profiles)
    window.dispatchEvent(new Event('online'))
    await vi.advanceTimersByTimeAsync(3000)
  }
  const marta: Profile = { ...luis, id: 'm', name: 'Marta' }
  write(ana, luis, marta, guest)
  await boot()
  // The former administrator must not delete the new one.
  setApp({ dlg: { k: 'pdel', pid: 'm' } })
  await arrive({ ...ana, admin: false }, luis, { ...marta, admin: true }, guest)
  expect(getApp().dlg).toBeUndefined()

  await arrive(ana, luis, marta, guest)
  await done(enterProfile(guest))
  expect(getApp().datap?.id).toBe('l')
  await arrive(ana, luis, marta, { ...guest, views: ['m'] })
  expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'g' }, datap: { id: 'm' } })
  // A list that can't be read closes no profile.
  server.write(profilesPath('u1'), { v: 2, json: '{"li' })
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(getApp()).toMatchObject({ phase: 'app', datap: { id: 'm' } })

  await done(enterProfile(luis))
  const hold = (event: Event) => event.preventDefault()
  // A board in its frame, with unsaved work.
  const defaultView = new EventTarget()
  defaultView.addEventListener('beforeunload', hold)
  Object.assign(document, { querySelectorAll: () => [{ contentDocument: { defaultView } }] })
  await arrive(ana, marta)
  expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'l' }, isOut: true })
  const saving = cloudStore.doc(`${tree(luis)}/saved/s1`).set({})
  await expect(saving).rejects.toThrow('Ya no puedes guardar en este perfil.')
  // A user who stays is asked again only when leaving.
  setApp({ isOut: false })
  await arrive(ana, marta)
  expect(getApp().isOut).toBe(false)
  defaultView.removeEventListener('beforeunload', hold)
  go('cal')
  await vi.advanceTimersByTimeAsync(10)
  expect(getApp()).toMatchObject({ phase: 'welcome', prof: undefined })
  await cloudStore.doc(`${tree(luis)}/saved/s1`).set({})
})

const manages = { wel: { unlocked: true, manage: true, busy: false } }
const edits = (pid: string) => ({ k: 'pform', mode: 'edit', pid }) as const
const enters = (pid: string) => ({ k: 'ppin', purpose: 'enter', pid }) as const
test.each<[string, Profile[], DialogRequest, isOpen: boolean, isManaging: boolean]>([
  ["the administrator's new PIN closes a form", [{ ...ana, pin: 'y' }, luis], edits('l'), false, false],
  ["the administrator's new PIN closes no PIN pad", [{ ...ana, pin: 'y' }, luis], enters('l'), true, false],
  ["a coach's new PIN closes nothing", [ana, { ...luis, pin: 'y' }], edits('l'), true, true],
  ['deleting a profile closes its PIN pad', [ana], enters('l'), false, true],
])("another device's changes in the profile chooser: %s", async (_, profiles, dlg, isOpen, isManaging) => {
  write(ana, luis)
  await boot()
  setApp({ ...manages, dlg })
  write(...profiles)
  expect(await getLatestProfiles()).toEqual(profiles)
  expect([!!getApp().dlg, getApp().wel.manage]).toEqual([isOpen, isManaging])
})

test('if the server does not answer, entering a profile waits only a moment for the latest list of profiles', async () => {
  write(ana, luis)
  await boot()
  server.rule({ silent: true })
  const waiting = getLatestProfiles()
  await vi.advanceTimersByTimeAsync(1500)
  expect(await waiting).toEqual([ana, luis])
})

test.each([
  ['an existing account asks for a first profile', [true], true, 'welcome'],
  ['an account that cannot be checked asks for one, too', [], true, 'welcome'],
  ['a deleted account is signed out', [false], true, 'login'],
  ['an account that is being deleted is signed out', [true, false], false, 'login'],
])('when another device has removed all profiles, %s', async (_, answers, isMarked, phase) => {
  write(ana, luis)
  await boot()
  await done(enterProfile(luis))
  const exists = vi.spyOn(auth, 'exists').mockRejectedValue(new Error())
  for (const answer of answers) exists.mockResolvedValueOnce(answer)
  write()
  if (!isMarked) server.documents.delete(metaPath('u1'))
  await getLatestProfiles()
  await vi.advanceTimersByTimeAsync(1100)
  expect(getApp()).toMatchObject({ phase, prof: undefined })
  expect(getApp().dlg).toEqual(phase === 'welcome' ? { k: 'pform', mode: 'new', first: true } : undefined)
  exists.mockRestore()
  // Another device may also be the first to make a new administrator.
  write(ana)
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(3000)
  expect(getApp().dlg).toBeUndefined()
})

test('what another device changes in a profile arrives even while the profile is being entered', async () => {
  write(ana, luis)
  await boot()
  setKeep({ on: true, pid: 'l' })
  write(ana, { ...luis, theme: 'dark' })
  server.rule({ path: profilesPath('u1'), delay: 2500 })
  await done(boot())
  expect(getApp()).toMatchObject({ prof: { id: 'l', theme: 'dark' }, datap: { theme: 'dark' } })
})

test('a sign-up creates the first profile, and enters it', async () => {
  await done(afterAuth({ name: 'Ana', pin: '0042', setup: false }))
  const { phase, prof, onb } = getApp()
  expect([phase, onb]).toEqual(['app', undefined])
  expect(storedProfiles()).toEqual([prof])
  expect(prof).toMatchObject({ name: 'Ana', admin: true, dk: 'root', color: '#E8601C' })
  expect(await checkPin('0042', prof!)).toBe(true)
  expect(server.read(metaPath('u1'))).toMatchObject({ onboarded: true })
})

test.each([
  ['saves its club', [], 1],
  ['leaves the club as it is if another device has finished the same sign-up', [ana], 0],
])('a sign-up %s', async (_, profiles, saves) => {
  write(...profiles)
  const saveSignupClub = vi.fn()
  provideNoClub({ saveSignupClub })
  await done(
    afterAuth({ name: 'Bea', pin: '0042', setup: false, club: { name: 'Norte', logo: 'x', c1: '', c2: '' } }),
  )
  expect(saveSignupClub).toHaveBeenCalledTimes(saves)
})

test('a sign-up whose connection breaks before its first profile is stored is not taken for abandoned', async () => {
  const pass = server.pass.bind(server)
  server.pass = (...asked) => (server.reads(profilesPath('u1')) ? new Promise(() => {}) : pass(...asked))
  await done(afterAuth({ name: 'Ana', pin: '0042', setup: false }))
  server.pass = pass
  await closeCloud()
  setApp(nobody)
  await boot()
  await vi.advanceTimersByTimeAsync(100)
  expect(getApp()).toMatchObject({ phase: 'welcome', profs: [{ name: 'Ana', admin: true }] })
  expect(storedProfiles()).toEqual(getApp().profs)
})

test('if two devices make the first administrator, the later profile becomes a coach with data of its own', async () => {
  write()
  server.write(metaPath('u1'), { onboarded: true })
  await done(boot())
  write(ana)
  const late: Profile = { ...ana, id: 'b', name: 'Bea' }
  await done(saveProfiles([], [late]))
  await done(enterProfile(late))
  const coach = { id: 'b', admin: false, role: 'coach', dk: 'pf' }
  expect(storedProfiles()).toMatchObject([ana, coach])
  expect(getApp().prof).toMatchObject(coach)
  expect(getSessionStore().tree).toBe(tree(getApp().prof!))
})

test("a sign-up that goes on with the club's set-up shows no greeting", async () => {
  await afterAuth({ name: 'Ana', pin: '0042', setup: true })
  expect(getApp()).toMatchObject({ phase: 'app', onb: { name: '', logo: '', c1: '' }, loading: undefined })
})

test('each profile keeps its own sorting and its own data, also while another one looks at them', async () => {
  write(ana, luis, guest)
  server.write(`${tree(ana)}/saved/s1`, { name: 'De Ana' })
  server.write(`${tree(luis)}/saved/s2`, { name: 'De Luis' })
  await boot()
  await done(enterProfile(ana))
  await loadSessions(cloudStore, dataPath())
  expect(names()).toEqual(['De Ana'])
  patchSessionStore({ trv: 'grid' })
  setListSort('tr', { k: 'name', d: 'asc' })

  viewAs('l')
  expect(getApp().loading).toEqual({ p: ana, asP: luis })
  expect(names()).toEqual([])
  await vi.advanceTimersByTimeAsync(1000)
  expect(getApp()).toMatchObject({ prof: { id: 'a' }, datap: { id: 'l' }, loading: undefined })
  expect(getSessionStore()).toMatchObject({ trv: 'list', sort: { tr: { k: 'manual' } } })
  await loadSessions(cloudStore, dataPath())

  // A change on another device shows by itself if it is in the data that are open.
  for (const profile of [ana, luis]) {
    server.write(`${tree(profile)}/cal/${profile.id}`, { tid: 's2' })
    const detail = { path: `${tree(profile)}/cal` }
    window.dispatchEvent(new CustomEvent('velmar-cloud-synced', { detail }))
    await vi.advanceTimersByTimeAsync(300)
  }
  expect(names()).toEqual(['De Luis'])
  expect(getSessionStore().places.map(({ id }) => id)).toEqual(['l'])

  await done(enterProfile(ana))
  expect(getSessionStore()).toMatchObject({ trv: 'grid', sort: { tr: { k: 'name' } } })
  await saveUiOptions()
  expect(recordOf(server.read(`${tree(ana)}/opts/ui`)).sort).toMatchObject({ tr: { k: 'name' } })
  expect(server.read(`${tree(luis)}/opts/ui`)).toBeUndefined()

  await done(enterProfile(guest))
  expect(getApp()).toMatchObject({ prof: { id: 'g' }, datap: { id: 'l' }, view: 'dash' })
  viewAs('a')
  expect(getApp().loading).toBeUndefined()
})

test('a guest who enters while the server does not answer sees their own favourites once it does', async () => {
  write(ana, luis, guest)
  server.write(`${tree(luis)}/saved/s2`, { name: 'De Luis' })
  server.write(`${tree(guest)}/opts/gprefs`, { fav: { trs2: true } })
  await boot()
  const speak = server.rule({ silent: true })
  for (const person of [luis, guest]) {
    void enterProfile(person)
    await vi.advanceTimersByTimeAsync(2000)
  }
  void loadSessions(cloudStore, dataPath()).catch(() => {})
  await vi.advanceTimersByTimeAsync(15_000)
  speak()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(getSessionStore().saved).toMatchObject([{ name: 'De Luis', fav: true }])
})

test('a profile opens without waiting for its stored sorting, which applies as soon as it arrives', async () => {
  // The sorting of the exercises is chosen in the settings (`sex`), and wins over the stored one.
  const mine = { ...luis, prefs: { sex: { k: 'name', d: 'desc' as const } } }
  write(ana, mine)
  server.write(`${tree(mine)}/opts/ui`, { sort: { tr: { k: 'date' }, ex: { k: 'dur' }, fv: { k: 'mod' } } })
  await boot()
  device().isHearing = true
  server.rule({ path: `${tree(mine)}/opts/ui`, delay: 30_000 })
  void enterProfile(mine)
  await vi.advanceTimersByTimeAsync(1000)
  expect(getApp()).toMatchObject({ prof: { id: 'l' }, loading: undefined })
  setListSort('fv', { k: 'name', d: 'asc' })

  await vi.advanceTimersByTimeAsync(90_000)
  const sort = { tr: { k: 'date' }, ex: { k: 'dur' }, fv: { k: 'name' } }
  expect(getSessionStore().sort).toMatchObject({ ...sort, ex: { k: 'name', d: 'desc' } })
  expect(server.read(`${tree(mine)}/opts/ui`)).toMatchObject({ sort })
})

test.each([1, 2, 3, 4, 5, 6, 7, 8])(
  'in whatever order profiles are entered and viewed, their data never mix (%i)',
  async seed => {
    const random = randomNumbers(seed)
    const people = [ana, luis, { ...luis, id: 'm', name: 'Marta' }]
    const anybody = () => people[Math.floor(random() * people.length)]!
    write(...people)
    for (const person of people)
      for (const n of [1, 2])
        server.write(`${tree(person)}/saved/${person.id}${n}`, { name: person.name, tag: '' })
    const pass = server.pass.bind(server)
    server.pass = async (...asked) => {
      await sleep(random() * 1500)
      await pass(...asked)
    }
    await done(boot())

    const sortKey = ({ id }: Profile) => `name of ${id}`
    const actions = [
      () => enterProfile(anybody()),
      () => viewAs(anybody().id),
      () => loadSessions(cloudStore, dataPath()),
      () => {
        const { id, name } = getApp().datap!
        return markSession(cloudStore, dataPath(), `${id}1`, { tag: name })
      },
      () => {
        const { loading, prof, datap } = getApp()
        if (!loading) setListSort('tr', { k: sortKey(prefsProfile(prof, datap)!) })
      },
    ]
    for (let step = 0; step < 80; step++) {
      const action = async () => actions[Math.floor(random() * actions.length)]!()
      action().catch(() => {})
      await vi.advanceTimersByTimeAsync(random() * 1000)
      if (!getApp().loading) for (const name of names()) expect(name).toBe(getApp().datap?.name)
    }
    // Long enough for whatever is still under way.
    await done(sleep(30_000).then(saveUiOptions))
    await done(cloudStore.flush())
    for (const person of people) {
      const saved = server.below(`${tree(person)}/saved`).map(path => server.read(path))
      expect(saved).toHaveLength(2)
      for (const session of saved) expect(['', person.name]).toContain(session?.tag)
      const { sort } = recordOf(server.read(`${tree(person)}/opts/ui`))
      if (sort) expect(sort).toMatchObject({ tr: { k: sortKey(person) } })
    }
  },
)

test('changes by another device show within a moment, or as soon as this device is online again', async () => {
  write(ana)
  server.write(`${tree(ana)}/saved/s1`, { name: 'Lunes' })
  await boot()
  await done(enterProfile(ana))
  await Promise.all([loadSessions, loadExercises].map(load => load(cloudStore, dataPath())))
  const page = document as unknown as EventTarget & { hidden: boolean }
  const lookAway = async (seconds: number) => {
    for (const hidden of [true, false]) {
      page.hidden = hidden
      page.dispatchEvent(new Event('visibilitychange'))
      await vi.advanceTimersByTimeAsync(hidden ? seconds * 1000 : 300)
    }
  }
  setListSort('tr', { k: 'name' })
  await lookAway(2)
  expect(server.read(`${tree(ana)}/opts/ui`)).toMatchObject({ sort: { tr: { k: 'name' } } })
  server.write(`${tree(ana)}/saved/s1`, { name: 'Martes' })
  write({ ...ana, theme: 'dark', prefs: { inf: { style: 'sobrio' } } })
  await vi.advanceTimersByTimeAsync(300)
  expect([names(), getApp().prof?.theme, getReportOptions().style]).toEqual([['Martes'], 'dark', 'sobrio'])

  // The connection breaks without the app noticing. It reconnects when the page is shown again after a while.
  const speak = server.rule({ silent: true })
  server.write(`${tree(ana)}/saved/s1`, { name: 'Miércoles' })
  await vi.advanceTimersByTimeAsync(300)
  speak()
  expect(names()).toEqual(['Martes'])
  await lookAway(60)
  expect(names()).toEqual(['Miércoles'])

  device().online = false
  server.write(`${tree(ana)}/saved/s1`, { name: 'Jueves' })
  await vi.advanceTimersByTimeAsync(3 * 60_000)
  device().online = true
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(300)
  expect(names()).toEqual(['Jueves'])
})

test('signing out while a profile is being entered cancels the entry', async () => {
  write(ana, luis)
  await boot()
  const entering = enterProfile(ana)
  await signOut()
  await done(entering)
  expect(getApp()).toMatchObject({ phase: 'login', prof: undefined, loading: undefined })

  // The right PIN was given just before the sign-out was done.
  await done(enterProfile(ana))
  expect(getApp()).toMatchObject({ phase: 'login', prof: undefined, loading: undefined })
})

test('saving a preference keeps what others have done to the profiles, and the last typed value counts', async () => {
  write(ana, luis)
  await boot()
  await done(enterProfile(ana))
  write(ana, { ...luis, pin: 'new' }, guest)
  const endDelay = server.rule({ path: profilesPath('u1'), delay: 50 })
  setTheme('dark')
  setPref('dur', '1')
  setPref('dur', '12')
  expect(getApp().prof).toMatchObject({ theme: 'dark', prefs: { dur: '12' } })
  await done(uploadProfiles())
  await done(cloudStore.flush())
  endDelay()
  expect(storedProfiles()).toEqual([
    { ...ana, theme: 'dark', prefs: { dur: '12' } },
    { ...luis, pin: 'new' },
    guest,
  ])
  expect(getApp().profs).toEqual(storedProfiles())

  setPref('dur', '')
  await done(uploadProfiles())
  expect(storedProfiles()[0]).toEqual({ ...ana, theme: 'dark' })
})

test('the preferred team for new sessions is still known after it was renamed', async () => {
  write({ ...ana, prefs: { team: 'Juvenil' } })
  await boot()
  await done(enterProfile(ana))
  teamStore.open(tree(ana))
  for (const n of ['Juvenil', 'Juvenil A'])
    teamStore.show(tree(ana), { own: normalizeOwnTeamList({ gr: [{ id: 'q1', n }] }) })
  expect(getApp().prof?.prefs).toEqual({ team: 'Juvenil A' })
})

test('a saved preference stays on the screen, and can be changed, while reads still return the old list', async () => {
  write(ana)
  await boot()
  await done(enterProfile(ana))
  await loadExercises(cloudStore, dataPath())
  await vi.advanceTimersByTimeAsync(2000)
  const endDelay = server.rule({ path: profilesPath('u1'), only: 'read', delay: 100 })
  setPref('dur', '12')
  await vi.advanceTimersByTimeAsync(150)
  expect(storedProfiles()[0]).toMatchObject({ prefs: { dur: '12' } })
  await reloadProfiles('u1')
  setPref('dur', '')
  endDelay()
  await vi.advanceTimersByTimeAsync(1000)
  expect([storedProfiles(), getApp().profs]).toEqual([[ana], [ana]])
})

test.each([
  ['is lost', true],
  ['is slow', false],
])('saving a preference deletes no new profile if the connection %s meanwhile', async (_, isLost) => {
  write(ana)
  await boot()
  await done(enterProfile(ana))
  server.rule({ path: profilesPath('u1'), only: 'write', delay: 1000 })
  setTheme('dark')
  await vi.advanceTimersByTimeAsync(500)
  device().online = !isLost
  write(ana, luis)
  await done(uploadProfiles())
  device().online = true
  await done(uploadProfiles())
  expect(storedProfiles()).toEqual([{ ...ana, theme: 'dark' }, luis])
  // The next start may be offline, and then reads the device's copy.
  expect(readProfiles((await cloudStore.doc(profilesPath('u1')).getFromCache()).data()).list).toEqual(
    storedProfiles(),
  )
})

test('saving a preference leaves a damaged list of profiles as it is', async () => {
  write(ana)
  await boot()
  await done(enterProfile(ana))
  server.write(profilesPath('u1'), { v: 2, json: '{"list":[{"id":"a"' })
  setTheme('dark')
  await done(uploadProfiles())
  await done(cloudStore.flush())
  expect(server.read(profilesPath('u1'))).toEqual({ v: 2, json: '{"list":[{"id":"a"' })
})

test.each(['saved/s1/blocks', 'saved/s1', ''])(
  'if the server refuses to delete "%s", the account stays, and the next try deletes it',
  async refused => {
    write(ana)
    for (const path of ['saved/s1', 'saved/s1/blocks/b1']) server.write(`${tree(ana)}/${path}`, {})
    await boot()
    await done(enterProfile(ana))
    const path = refused ? `${tree(ana)}/${refused}` : profilesPath('u1')
    const lift = server.rule({ path, only: 'write', refuse: 'permission-denied' })
    await expect(done(deleteAccount('secret'))).rejects.toMatchObject({ code: 'permission-denied' })
    expect(auth.account).toEqual(account)
    lift()
    await done(deleteAccount('secret'))
    expect(server.documents.size).toBe(0)
  },
)

test('profiles changed offline are saved later, even after a restart, and undo no changes of other devices', async () => {
  write(ana, luis)
  await boot()
  await done(enterProfile(ana))
  device().online = false
  setTheme('dark')
  setPref('trv', 'grid')
  setPref('trv', 'list')
  await patchSelf(profile => ({ ...profile, name: 'Ana R.' }))
  await setTeams('l', ['juvenil'])
  const marta = { ...luis, id: 'm', name: 'Marta' }
  const { profs } = getApp()
  await saveProfiles(profs, [
    ...profs.map(other => (other.id === 'l' ? { ...other, ...newPin } : other)),
    marta,
  ])
  const made = [
    { ...ana, name: 'Ana R.', theme: 'dark', prefs: { trv: 'list' } },
    { ...luis, teams: ['juvenil'], ...newPin },
    marta,
  ]
  expect(getApp()).toMatchObject({ profs: made, prof: made[0] })

  const photo = 'data:image/jpeg;base64,AAAA'
  write(
    { ...ana, pin: 'y', salt: 's2', prefs: { dur: '12' } },
    { ...luis, pin: 'z', salt: 's3', photo, teams: ['infantil'] },
    guest,
  )
  const startAgain = async () => {
    await closeCloud()
    setApp(nobody)
    await boot()
    await vi.advanceTimersByTimeAsync(100)
  }
  await startAgain()
  expect(storedProfiles()).toEqual([
    { ...made[0], pin: 'y', salt: 's2', prefs: { dur: '12', trv: 'list' } },
    { ...made[1], photo, teams: ['infantil', 'juvenil'] },
    guest,
    marta,
  ])
  expect(getApp().profs).toEqual(storedProfiles())

  write(ana, luis)
  await startAgain()
  expect(storedProfiles()).toEqual([ana, luis])

  // Also without a restart: once the network is back, or a minute later if the device doesn't notice that.
  await done(enterProfile(ana))
  for (const [theme, comesBack] of [
    ['light', () => window.dispatchEvent(new Event('online'))],
    ['dark', () => vi.advanceTimersByTimeAsync(60_000)],
  ] as const) {
    device().online = false
    setTheme(theme)
    await done(uploadProfiles())
    write(ana, luis)
    device().online = true
    await comesBack()
    await vi.advanceTimersByTimeAsync(100)
    expect(storedProfiles()).toEqual([{ ...ana, theme }, luis])
  }
})

test('a PIN that was set offline is not given to a profile that has become the administrator meanwhile', async () => {
  write(ana, luis, guest)
  await boot()
  const reconnect = server.rule({ refuse: 'unavailable' })
  const { profs } = getApp()
  await saveProfiles(profs, [ana, { ...luis, ...newPin }, { ...guest, ...newPin }])
  const handedOn = [
    { ...ana, admin: false },
    { ...luis, admin: true },
  ]
  write(...handedOn, guest)
  reconnect()
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(100)
  expect(storedProfiles()).toEqual([...handedOn, { ...guest, ...newPin }])
})

test('after entering offline with an old PIN, a coach is still told about a newer one', async () => {
  write({ ...luis, ...newPin })
  await boot()
  device().online = false
  const [seen] = getApp().profs
  await saveProfiles([seen!], [{ ...seen!, pinNote: undefined }])
  expect(getApp().profs).toEqual([{ ...luis, ...newPin, pinNote: undefined }])
  const newer = { ...luis, salt: 's9', pin: 'newer', pinNote: 9 }
  write(newer)
  device().online = true
  window.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(100)
  expect(storedProfiles()).toEqual([newer])
})

test('a dialog saves only what was changed in it, not its older copy of the rest', async () => {
  write(ana, luis)
  await boot()
  const marta = { ...luis, id: 'm', name: 'Marta' }
  write({ ...ana, theme: 'dark' }, luis, marta)
  await saveProfiles([ana, luis], [{ ...ana, name: 'Ana R.' }, guest])
  expect(storedProfiles()).toEqual([{ ...ana, name: 'Ana R.', theme: 'dark' }, marta, guest])
  await expect(patchSelf(profile => profile)).rejects.toThrow('sin perfil')

  await done(enterProfile(ana))
  const { profs } = getApp()
  const photo = 'x'.repeat(1e6)
  const code = 'velmar/doc-too-large'
  await expect(patchSelf(profile => ({ ...profile, photo }))).rejects.toMatchObject({ code })
  expect(getApp().profs).toEqual(profs)
})

test("signing out asks before changes are lost, and then removes the account's data from the device", async () => {
  write(ana)
  await boot()
  await done(enterProfile(ana))
  setKeep({ on: true, pid: 'a' })
  localStorage.setItem('velmar-theme-u1', 'x')
  device().online = false
  await cloudStore.doc(`${tree(ana)}/saved/s1`).set({ name: 'Nuevo' })
  const confirm = vi.fn(() => false)
  vi.stubGlobal('confirm', confirm)
  await done(signOut())
  expect(confirm).toHaveBeenCalledOnce()
  expect(getApp()).toMatchObject({ phase: 'app', prof: { id: 'a' } })

  confirm.mockReturnValue(true)
  await done(signOut())
  expect(getApp()).toMatchObject({ phase: 'login', account: undefined, profs: [], prof: undefined })
  expect(() => cloudStore.doc('a/b')).toThrow()
  expect(localStorage.getItem('velmar-theme-u1')).toBeNull()
  expect(devicePrefsStore.get('keep-u1')).toEqual({ on: true, pid: 'a' })
})

test('signing out asks before changes of a profile are lost, but not for preferences, which are saved later', async () => {
  const confirm = vi.fn(() => true)
  vi.stubGlobal('confirm', confirm)
  write(ana)
  for (const [change, questions, left] of [
    [() => setTheme('dark'), 0, { ...ana, theme: 'dark' }],
    [() => patchSelf(profile => ({ ...profile, name: 'Ana R.' })), 1, { ...ana, theme: 'dark' }],
  ] as const) {
    auth.account = account
    await boot()
    await done(enterProfile(ana))
    device().online = false
    await change()
    await done(signOut())
    expect([getApp().phase, confirm.mock.calls.length]).toEqual(['login', questions])

    auth.account = account
    await boot()
    await vi.advanceTimersByTimeAsync(100)
    expect(storedProfiles()).toEqual([left])
  }
})

test('a change that comes after the sign-out is dropped, and does not block changes after the next sign-in', async () => {
  write(ana, luis)
  await boot()
  await done(enterProfile(ana))
  await done(signOut())
  await saveProfiles([luis], [{ ...luis, pinNote: 1 }]).catch(() => {})

  auth.account = account
  await boot()
  await done(enterProfile(ana))
  await patchSelf(profile => ({ ...profile, name: 'Ana R.' }))
  expect(storedProfiles()).toEqual([{ ...ana, name: 'Ana R.' }, luis])
})

test('deleting the account deletes every document, also those of profiles that another device has added', async () => {
  write(ana, luis)
  await boot()
  await done(enterProfile(luis))
  write({ ...ana, admin: false }, luis, guest)
  for (const profile of [ana, luis, guest]) {
    server.write(`${tree(profile)}/saved/s1/blocks/b1`, {})
    server.write(`${tree(profile)}/saved/s1`, {})
    server.write(`${tree(profile)}/opts/club`, {})
  }

  const speak = server.rule({ only: 'write', silent: true })
  await expect(done(deleteAccount('portero1'))).rejects.toMatchObject({ code: 'velmar/pending' })
  expect([auth.account, getApp().prof?.id]).toEqual([account, 'l'])
  speak()
  await closeCloud()

  await done(boot())
  const marta = { ...luis, id: 'm', name: 'Marta' }
  write(luis, guest, marta)
  server.write(`${tree(marta)}/saved/s1`, {})
  await done(deleteAccount('portero1'))
  expect(server.below('data/users/u1')).toEqual([])
  expect(getApp()).toMatchObject({ phase: 'login', account: undefined })
})

test.each([
  ['setclub', 'settings'],
  ['settings', 'dash'],
  ['favs', 'dash'],
  ['dash', 'dash'],
  ['setaj', 'dash'],
] as const)('back leads from %s to %s', (from, to) => {
  go(from)
  stepBack()
  expect(getApp().view).toBe(to)
})

test('back ends choosing a session for a day of the calendar, and returns to that day', () => {
  patchCalendarStore({ cpick: { iso: '2026-03-05', team: 'Juvenil' }, cd: '2026-03-05' })
  stepBack()
  expect(getApp().view).toBe('cal')
  expect(calendarStore.getState()).toMatchObject({ cpick: undefined, cd: '2026-03-05', keepCd: true })
})
