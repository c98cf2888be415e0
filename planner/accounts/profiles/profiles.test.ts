import { expect, test, vi } from 'vitest'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { profilesDocument, profilesPath } from '../../core/profile/account-docs.ts'
import type { Profile } from '../../core/profile/profile.ts'
import {
  dependentGuests,
  heirsOf,
  latestProfiles,
  planAdminRemoval,
  treeOwners,
  withNewAdmin,
  withoutProfiles,
} from './admin-change.ts'
import { checkPin } from './pin.ts'
import {
  firstAdministrator,
  type ProfileForm,
  type ProfileFormSubject,
  profileFormError,
  profileFormOf,
  savedProfile,
  withOthersChanges,
} from './profile-form.ts'
import { roleLine } from './profile-texts.ts'

const marta: Profile = { id: 'marta', name: 'Marta', admin: true, role: 'admin', pin: 'x' }
const iker: Profile = { id: 'iker', name: 'Iker', admin: false, role: 'coach', teams: ['e1'], pin: 'x' }
const laura: Profile = { id: 'laura', name: 'Laura', admin: false, role: 'coach', power: true, views: [] }
const guest = (id: string, ...views: string[]): Profile => ({
  id,
  name: id,
  admin: false,
  role: 'viewer',
  views,
})
const profiles = [marta, iker, laura, guest('g1', 'iker'), guest('g2', 'iker', 'laura')]
const tenGuests = [marta, ...Array.from({ length: 10 }, (_, i) => guest(`g${i}`, 'marta'))]

const byId = (list: readonly Profile[], id: string) => list.find(profile => profile.id === id)
const filled = (subject: ProfileFormSubject, part: Partial<ProfileForm>): ProfileForm => ({
  ...profileFormOf(subject),
  ...part,
})

const named = { name: 'Ana', pin: '0042', repeated: '0042' }
test.each<[string, ProfileFormSubject, Partial<ProfileForm>, string | undefined]>([
  ['a new profile', { profiles }, named, undefined],
  ['no name', { profiles }, { ...named, name: '  ' }, 'Escribe un nombre.'],
  ["another's name", { profiles, edited: laura }, { name: ' IKER ' }, 'Ya existe un perfil con ese nombre.'],
  ['its own name', { profiles, edited: iker }, { name: 'IKER' }, undefined],
  [
    'a guest without anybody to see',
    { profiles },
    { ...named, role: 'viewer' },
    'Elige al menos un perfil que pueda ver.',
  ],
  [
    'a guest whose only visible profile is gone, editing himself',
    { profiles, edited: guest('g9', 'gone'), self: true },
    {},
    undefined,
  ],
  [
    'an eleventh guest',
    { profiles: tenGuests },
    { ...named, role: 'viewer', views: ['marta'] },
    'Máximo 10 invitados.',
  ],
  ['an edited guest, one of ten', { profiles: tenGuests, edited: tenGuests[3] }, {}, undefined],
  ['a new profile without PIN', { profiles }, { name: 'Ana' }, 'El PIN debe tener 4 dígitos.'],
  ['only a repeated PIN', { profiles, edited: iker }, { repeated: '1234' }, 'El PIN debe tener 4 dígitos.'],
  ['differing PINs', { profiles, edited: iker }, { pin: '1234', repeated: '1235' }, 'Los PIN no coinciden.'],
])('the profile form with %s', (_, subject, part, error) => {
  expect(profileFormError(filled(subject, part), subject)?.text).toBe(error)
})

test('what another device changes while the form is open stays', async () => {
  const filled = profileFormOf({ profiles, edited: iker })
  const subject = { profiles, edited: { ...iker, teams: ['e2'], photo: 'data:image/png;base64,AA' } }
  const made = withOthersChanges({ ...filled, name: 'Iker S.' }, filled, subject)
  const { profile } = await savedProfile(made, subject, marta)
  expect(profile).toMatchObject({ ...subject.edited, name: 'Iker S.' })
})

test('a changed PIN is noted for its owner only when somebody else changed it', async () => {
  const subject = { profiles, edited: { ...iker, pinNote: 5 } }
  const save = (part: Partial<ProfileForm>, actor: Profile) =>
    savedProfile(filled(subject, part), subject, actor).then(({ profile }) => profile)
  expect(await save({}, marta)).toMatchObject({ pin: 'x', pinNote: 5 })
  const byMarta = await save({ pin: '0042' }, marta)
  expect(byMarta.pinNote).toBeGreaterThan(5)
  expect(await checkPin('0042', byMarta)).toBe(true)
  expect((await save({ pin: '0042' }, iker)).pinNote).toBeUndefined()
})

test('a coach who becomes a guest loses teams and rights; an edited administrator stays one', async () => {
  const subject = { profiles, edited: { ...iker, power: true } }
  const asGuest = filled(subject, { role: 'viewer', views: ['laura'] })
  const { list } = await savedProfile(asGuest, subject, marta)
  expect(JSON.parse(JSON.stringify(byId(list, 'iker')))).toEqual({
    ...iker,
    color: '#E8601C',
    role: 'viewer',
    power: false,
    views: ['laura'],
    teams: undefined,
  })
  const withoutTeams = await savedProfile(filled(subject, { teams: [] }), subject, marta)
  expect(withoutTeams.profile).toMatchObject({ role: 'coach', teams: [] })
  const admin = { profiles, edited: marta }
  const { profile } = await savedProfile(filled(admin, { name: 'Marta R.' }), admin, marta)
  expect(profile).toMatchObject({ admin: true, role: 'admin', name: 'Marta R.' })
})

test('only one profile ever owns the main tree', async () => {
  expect(await firstAdministrator({ name: ' Álex ', pin: '1234' }, [])).toMatchObject({
    name: 'Álex',
    color: '#E8601C',
    admin: true,
    dk: 'root',
  })
  // Marta has handed the administration to Iker, who then empties the app and deletes his own profile.
  const left = withoutProfiles(withNewAdmin(profiles, 'iker'), [iker])
  expect(byId(left, 'marta')).toMatchObject({ admin: false, dk: 'root' })
  const subject = { profiles: left, first: true }
  const { profile } = await savedProfile(filled(subject, named), subject, undefined)
  expect(profile).toMatchObject({ admin: true, dk: 'pf', role: 'admin' })
})

test('when the administration changes hands, each profile keeps its own data', () => {
  const list = withNewAdmin(profiles, 'laura')
  expect(byId(list, 'laura')).toEqual({
    ...laura,
    dk: 'pf',
    role: 'admin',
    admin: true,
    power: false,
    views: undefined,
  })
  expect(byId(list, 'marta')).toMatchObject({ dk: 'root', role: 'coach', admin: false })
  expect(byId(list, 'iker')).toBe(iker)
  expect(() => withNewAdmin(profiles, 'g1')).toThrow()
})

test('a deletion reads the latest profiles, and fails if another one has become the administrator', async () => {
  const server = new MemoryServer()
  const { store } = server.device()
  const write = (list: readonly Profile[]) =>
    server.write(profilesPath('u1'), profilesDocument({ list, cats: [] }))
  write(profiles)
  const reloadProfiles = vi.fn()
  const latest = (profs: readonly Profile[]) =>
    latestProfiles({ store, identity: { uid: () => 'u1' }, profs, reloadProfiles })
  expect(await latest([marta, iker])).toHaveLength(profiles.length)
  expect(reloadProfiles).not.toHaveBeenCalled()
  write(withNewAdmin(profiles, 'iker'))
  await expect(latest(profiles)).rejects.toThrow()
  expect(reloadProfiles).toHaveBeenCalled()
})

test('guests who saw only the deleted profile get another one to see, or are deleted, too', () => {
  expect(dependentGuests(profiles, iker).map(({ id }) => id)).toEqual(['g1'])
  expect(heirsOf(profiles, iker)).toEqual([marta, laura])
  const left = withoutProfiles(profiles, [iker], 'marta')
  expect([byId(left, 'g1')?.views, byId(left, 'g2')?.views]).toEqual([['marta'], ['laura']])
  expect(withoutProfiles(profiles, [iker, byId(profiles, 'g1')!]).map(({ id }) => id)).toEqual([
    'marta',
    'laura',
    'g2',
  ])
  const { list } = planAdminRemoval([...tenGuests, laura], marta, 'transfer', 'laura')
  expect(list[0]?.views).toEqual(['laura'])
})

test('removing the administrator empties the main tree, unless a coach shares it', () => {
  const wiped = (list: readonly Profile[]) =>
    planAdminRemoval(list, marta, 'transfer', 'iker').wipes.map(({ owner }) => owner.id)
  expect(wiped([marta, iker, laura])).toEqual(['marta'])
  expect(wiped([marta, iker, { ...laura, dk: 'root' }])).toEqual([])
})

test('if no profile owns the main tree, a stand-in owner is added, so that it is emptied, too', () => {
  expect(treeOwners(profiles)).toEqual(profiles)
  expect(treeOwners([iker])).toEqual([expect.objectContaining({ dk: 'root' }), iker])
})

test('the line about a profile names its role, its teams and its rights', () => {
  const clubTeams = [{ id: 'e1', n: 'Juvenil A', m: 'Fútbol 11', k: 0 }]
  const lineOf = (profile: Profile) => roleLine(profile, profiles, clubTeams)
  expect(lineOf({ ...iker, power: true, teams: ['gone', 'e1'] })).toBe(
    'Entrenador Principal · Juvenil A · potestad total',
  )
  expect(lineOf(guest('g', 'iker', 'laura'))).toBe('Invitado · ve a Iker, Laura')
  expect(lineOf({ ...marta, power: true })).toBe('Administrador')
})
