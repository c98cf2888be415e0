import { beforeEach, describe, expect, test } from 'vitest'
import { sleep } from '../../core/base/pace.ts'
import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { type ClubView, shownClub } from '../../core/teams/club-services.ts'
import { saveCommonKitsAndStaff } from '../../core/teams/kits-store.ts'
import { readTeamStore } from '../../core/teams/team-store.ts'
import {
  closeClubDraft,
  clubDraft,
  clubDraftInfo,
  type DraftInfo,
  openClubDraft,
  updateClubDraft,
  updateDraftInfo,
} from './club-draft.ts'
import { provideClubOutput } from './club-output.ts'
import { clubPageState } from './club-page-state.ts'
import {
  autosaveClub,
  clubDraftChanged,
  clubLeaveGuard,
  holdUnsavedPage,
  restoreClubSections,
  saveClub,
  saveClubTeams,
  takeBrandLogo,
} from './club-saving.ts'
import {
  clubDoc,
  clubIdentity,
  clubInfo,
  forgetClubData,
  loadClubForProfile,
  overriddenSections,
  resetClubStore,
  setClubCloud,
} from './club-store.ts'
import { shownClubIdentity, watchClub } from './shown-club.ts'

const ROOT = 'data/users/u1/a_u1_plan'
const COACH = 'data/users/u1/a_u1_pf_p2'
const CREST = 'data:image/png;base64,AA'
const CLUB = { name: 'CD Norba', logo: CREST, c1: '#0B5FA5', c2: '#FFFFFF', pal: ['#0B5FA5'], nobg: true }

const admin: ClubView = {
  base: ROOT,
  root: true,
  admin: true,
  power: false,
  actorAdmin: true,
  canWrite: true,
}
const coach: ClubView = { ...admin, base: COACH, root: false, admin: false, actorAdmin: false }

let server: MemoryServer
/** The messages that were shown, the latest first. */
let messages: { text: string; undo?: (() => void) | undefined }[]

watchClub()

beforeEach(() => {
  clubPageState.setState({ auto: false })
  server = new MemoryServer()
  messages = []
  provideClubOutput({
    alert: text => messages.unshift({ text: `! ${text}` }),
    toast: (text, action) => messages.unshift({ text, undo: action?.hacer }),
    warn: text => messages.unshift({ text }),
    theme() {},
    keepCard() {},
  })
  resetClubStore()
})

type Stored = Record<string, never>
const club = () => server.read(`${ROOT}/opts/club`) as { club: typeof CLUB | null; info: Stored } | undefined
const own = () => server.read(`${COACH}/opts/inst`) as { sec: Stored } | undefined
const teams = (tree = ROOT) =>
  (server.read(`${tree}/opts/equipos`) as { gr: { n: string }[] }).gr.map(({ n }) => n)

const edit = (fields: DraftInfo) => updateDraftInfo(info => Object.assign(info, fields))
const editFirstTeam = (fields: object) => updateDraftInfo(info => Object.assign(info.eq![0]!, fields))

async function enter(view: ClubView, device = server.device()) {
  setClubCloud(device.store)
  await loadClubForProfile('u1', view)
  return device
}

/** A club with initials and stadium; the administrator has two groups. */
function writeClub(): void {
  server.write(`${ROOT}/opts/club`, { v: 3, club: CLUB, info: { sg: 'CDN', en: 'La Vía' }, t: 1 })
  server.write(`${ROOT}/opts/eqclub`, { v: 1, t: 1, eq: [], igual: {} })
  const gr = ['Juvenil', 'Cadete'].map((n, k) => ({ id: `q${k}`, n, k, t: '2025-26' }))
  server.write(`${ROOT}/opts/equipos`, { v: 1, t: 1, eq: [], gr, ap: [] })
}

describe('the administrator', () => {
  test('sees the club with its teams, and sees it at once when entering again', async () => {
    writeClub()
    const device = await enter(admin)
    expect(clubIdentity()?.name).toBe('CD Norba')
    expect(clubInfo()).toMatchObject({ sg: 'CDN', eq: [{ n: 'Juvenil', g: true }, { n: 'Cadete' }] })
    // It is the same record until something changes: a new one would render the screens again.
    expect(clubInfo()).toBe(clubInfo())
    expect(shownClub.getState().identity?.name).toBe('CD Norba')

    server.rule({ delay: 50 })
    const again = enter({ ...admin }, device)
    expect(clubIdentity()?.name).toBe('CD Norba')
    await again
  })

  test('has each change saved automatically, and can undo those of crest and colours', async () => {
    writeClub()
    const { store } = await enter(admin)
    openClubDraft()
    autosaveClub()
    expect(messages).toEqual([])

    updateClubDraft(draft => Object.assign(draft, { c1: '#C8102E' }))
    expect(shownClubIdentity()?.c1).toBe('#C8102E')
    expect(clubIdentity()?.c1).toBe('#0B5FA5')
    autosaveClub()
    autosaveClub()
    await sleep(0)
    expect(club()).toMatchObject({ v: 3, club: { c1: '#C8102E' }, info: { sg: 'CDN' } })
    expect(messages.map(({ text }) => text)).toEqual(['Guardado'])

    // The undo leaves what another device has changed since.
    server.write(`${ROOT}/opts/club`, { ...club(), club: { ...club()!.club, c2: '#000000' } })
    await clubDoc.reload(store)
    messages[0]!.undo!()
    await sleep(0)
    expect(club()?.club).toMatchObject({ c1: '#0B5FA5', c2: '#000000' })
    expect([clubDraft()?.c1, messages[0]!.text]).toEqual(['#0B5FA5', 'Deshecho'])

    edit({ sg: 'NOR' })
    await autosaveClub()
    expect(messages[0]).toEqual({ text: 'Guardado' })
    expect(club()?.info).toEqual({ sg: 'NOR', en: 'La Vía' })
  })

  test('loses nothing that was changed on another device', async () => {
    writeClub()
    const device = await enter(admin)
    openClubDraft()
    const newer = { ...CLUB, c1: '#C8102E' }
    const info = { sg: 'CDN', web: 'norba.es', cp: [{ n: 'Campo 2' }] }
    server.write(`${ROOT}/opts/club`, { v: 3, club: newer, info, t: 2 })
    edit({ yr: '1950', cp: [{ n: 'Campo 1', s: '', m: '', gk: false }] })
    updateClubDraft(draft => Object.assign(draft, { name: 'Norba' }))
    autosaveClub()
    await sleep(0)
    expect(club()).toMatchObject({
      club: { ...newer, name: 'Norba' },
      info: { sg: 'CDN', web: 'norba.es', yr: '1950', cp: [{ n: 'Campo 2' }, { n: 'Campo 1' }] },
    })
    expect(club()?.info).not.toHaveProperty('en')

    // Once this device has read the other's changes, they show beside what is being typed.
    edit({ sg: 'NO ' })
    await clubDoc.reload(device.store)
    expect(clubDraft()).toMatchObject({ c1: '#C8102E', info: { sg: 'NO ', web: 'norba.es', yr: '1950' } })
    expect(clubDraft()?.info.cp).toHaveLength(2)

    // While a card is open, the draft doesn't show what other devices save, but saving the draft keeps their changes.
    clubPageState.setState({ closeCard() {} })
    server.write(`${ROOT}/opts/club`, { v: 3, club: CLUB, info: { ...info, en: 'Lezama' }, t: 3 })
    await clubDoc.reload(device.store)
    edit({ cp: [...clubDraft()!.info.cp!, { n: 'Campo 3', s: '', m: '', gk: false }] })
    await autosaveClub()
    expect(club()).toMatchObject({
      club: CLUB,
      info: { en: 'Lezama', cp: [{ n: 'Campo 2' }, { n: 'Campo 3' }] },
    })
    clubPageState.setState({ closeCard: undefined })
    expect(clubDraft()).toMatchObject({ c1: CLUB.c1, info: { en: 'Lezama', cp: [{}, {}] } })
  })

  test('cancelling a card takes back what was saved while it was open, but no change of another device', async () => {
    writeClub()
    const device = await enter(admin)
    openClubDraft()
    clubPageState.setState({ closeCard() {} })
    const { en, ec } = clubDraft()!.info
    edit({ en: 'Lezama' })
    server.write(`${ROOT}/opts/club`, { v: 3, club: CLUB, info: { ec: 'Bilbao' }, t: 2 })
    await clubDoc.reload(device.store)
    await autosaveClub()
    expect(club()?.info).toMatchObject({ en: 'Lezama', ec: 'Bilbao' })
    edit({ en, ec })
    clubPageState.setState({ closeCard: undefined })
    await autosaveClub()
    expect(club()?.info).toEqual({ en, ec: 'Bilbao' })
    expect(clubDraft()?.info).toMatchObject({ en, ec: 'Bilbao' })
  })

  test('sees "Guardado" only after the save; what a full device refuses stays on the page', async () => {
    writeClub()
    const { client, store } = await enter(admin)
    openClubDraft()
    const lift = server.rule({ only: 'read', delay: 50 })
    edit({ sg: 'NOR' })
    const saving = autosaveClub()
    expect([messages, store.isSaving()]).toEqual([[], true])
    lift()
    await saving
    expect([messages, store.isSaving()]).toEqual([[{ text: 'Guardado' }], false])

    client.isFull = true
    edit({ sg: 'CDN' })
    await autosaveClub()
    await autosaveClub()
    expect(messages.map(({ text }) => text)).toEqual(['! No queda espacio para guardar más.', 'Guardado'])
    expect([clubDraftInfo().sg, clubInfo().sg, clubDraftChanged()]).toEqual(['CDN', 'NOR', true])
  })

  test('writes nothing for what was typed and taken back', async () => {
    writeClub()
    await enter(admin)
    const holdsPage = () => {
      const leaving = new Event('beforeunload', { cancelable: true })
      holdUnsavedPage(leaving)
      return leaving.defaultPrevented
    }
    openClubDraft()
    edit({ sg: 'X' })
    expect([clubDraftChanged(), holdsPage()]).toEqual([true, true])
    edit({ sg: 'CDN' })
    autosaveClub()
    expect([clubDraftChanged(), holdsPage(), messages]).toEqual([false, false, []])
  })

  test('a name without a crest is not kept', async () => {
    await enter(admin)
    openClubDraft()
    updateClubDraft(draft => Object.assign(draft, { name: 'Nuevo' }))
    const saving = autosaveClub()
    expect([clubDraft()?.name, clubIdentity(), clubDraftChanged()]).toEqual(['', null, false])
    await Promise.all([saving, autosaveClub()])
    expect(messages).toEqual([{ text: 'El nombre se guarda junto al escudo.' }])

    // The same attempt again gets the same message.
    updateClubDraft(draft => Object.assign(draft, { name: 'Nuevo' }))
    await autosaveClub()
    expect([messages.length, clubDraftChanged()]).toEqual([2, false])
  })

  test('a blank after the name is no unsaved change, and undoing the removal of the crest restores the name', async () => {
    writeClub()
    await enter(admin)
    openClubDraft()
    updateClubDraft(draft => Object.assign(draft, { name: 'CD Norba ' }))
    expect(clubDraftChanged()).toBe(false)

    takeBrandLogo()
    await autosaveClub()
    messages[0]!.undo!()
    await sleep(0)
    expect(club()?.club).toEqual(CLUB)
  })

  test('shared kits reach the draft, so that a save cannot wipe them', async () => {
    writeClub()
    await enter(admin)
    openClubDraft()
    await saveCommonKitsAndStaff({ kits: [{ c1: '#00aa00' }] })
    expect(clubDraftChanged()).toBe(false)
    await saveClub()
    await sleep(0)
    expect(server.read(`${ROOT}/opts/eqx_todos`)).toMatchObject({ kits: [{ c1: '#00aa00' }] })
  })

  test('cannot leave the page with a crest that is too large, and sees the message only once', async () => {
    writeClub()
    await enter(admin)
    openClubDraft()
    clubPageState.setState({ auto: true })
    updateClubDraft(draft => Object.assign(draft, { logo: CREST + 'A'.repeat(900_000) }))
    expect(clubLeaveGuard(() => {})).toBe(true)
    expect(clubLeaveGuard(() => {})).toBe(true)
    expect(messages).toEqual([{ text: expect.stringMatching(/^! El contenido .* demasiado grande/) }])
    expect(club()?.club).toEqual(CLUB)
    closeClubDraft()
    expect(clubLeaveGuard(() => {})).toBe(false)
  })
})

describe('a club that could not be read is not overwritten', () => {
  test('what is typed meanwhile is kept, and merged into the club once it has been read', async () => {
    writeClub()
    const device = server.device()
    const lift = server.rule({ refuse: 'internal' })
    await expect(enter(admin, device)).rejects.toMatchObject({ code: 'internal' })
    openClubDraft()
    edit({ web: 'norba.es' })
    autosaveClub()
    expect(messages[0]!.text).toBe(`! ${OFFLINE_NO_DATA_MSG}`)
    await sleep(0)
    lift()

    // The next attempt fails, too, but reads the club again. The draft then has its values and the typed ones.
    edit({ yr: '1950' })
    autosaveClub()
    await sleep(0)
    expect(clubDraft()).toMatchObject({ name: 'CD Norba', info: { sg: 'CDN', web: 'norba.es', yr: '1950' } })
    autosaveClub()
    edit({ yr: '1951' })
    autosaveClub()
    await sleep(0)
    expect(club()).toMatchObject({
      club: CLUB,
      info: { sg: 'CDN', en: 'La Vía', web: 'norba.es', yr: '1951' },
    })
  })

  test('a new group does not replace the teams that were still being read', async () => {
    writeClub()
    const device = server.device()
    const lift = server.rule({ delay: 30 })
    const entering = enter(admin, device)
    openClubDraft()
    edit({ eq: [{ ...group('Nuevo'), ed: true }] })
    await entering
    lift()
    editFirstTeam({ ed: false })
    expect(await saveClubTeams()).toBe(true)
    await sleep(0)
    expect(teams()).toEqual(['Juvenil', 'Cadete', 'Nuevo'])
  })
})

function group(n: string) {
  return {
    n,
    m: '',
    p: '',
    k: 5,
    t: '2025-26',
    ta: '2025-07-01',
    tb: '2026-06-30',
    s: [],
    ms: [],
    g: true as const,
  }
}

describe('teams', () => {
  test('an open card without a name is no reason to delete the team', async () => {
    writeClub()
    await enter(admin)
    openClubDraft()
    editFirstTeam({ n: ' ', ed: true })
    expect(await saveClubTeams(() => messages.unshift({ text: 'después' }))).toBe(false)
    expect(clubDraftInfo().eq![0]!.err).toBe('Escribe el nombre del equipo.')
    expect(messages.map(({ text }) => text)).toEqual(['! Escribe el nombre del equipo.'])
    expect(teams()).toEqual(['Juvenil', 'Cadete'])

    // A new team without a name is left out, and the stored team that is missing from the draft is deleted.
    editFirstTeam({ n: 'Juvenil A', ed: false })
    updateDraftInfo(info => info.eq!.push({ ...group(''), ed: true }))
    updateDraftInfo(info => info.eq!.splice(1, 1))
    expect(await saveClub()).toBe(true)
    await sleep(0)
    expect(teams()).toEqual(['Juvenil A'])
    expect(clubDraftInfo().eq).toMatchObject([{ n: 'Juvenil A' }])
  })
})

test("an administrator's save leaves alone what another device has changed in the club's list", async () => {
  const writeName = (n: string) =>
    server.write(`${ROOT}/opts/eqclub`, { v: 1, t: 1, eq: [{ id: 'e1', n, m: '', k: 0 }], igual: {} })
  const official = () => (server.read(`${ROOT}/opts/eqclub`) as { eq: object[] }).eq
  writeName('Juvenil')
  server.write(`${ROOT}/opts/equipos`, { eq: [{ id: 'q1', of: 'e1', n: 'Juvenil', k: 0 }], ap: ['e1'] })
  const { store } = await enter({ ...admin, teams: ['e1'] })
  writeName('Juvenil Honor')
  await readTeamStore()
  openClubDraft()
  editFirstTeam({ p: '3', k: 5 })
  expect(await saveClubTeams()).toBe(true)
  await store.flush()
  expect(official()).toMatchObject([{ n: 'Juvenil Honor', k: 5 }])
})

test("an administrator's name for a team applies to the whole club, until the next administrator changes it", async () => {
  const official = () => (server.read(`${ROOT}/opts/eqclub`) as { eq: object[] }).eq
  const coached = (tree: string) => (server.read(`${tree}/opts/equipos`) as { eq: object[] }).eq
  const marta = { ...admin, teams: ['e1'] }
  const luis = { ...coach, teams: ['e1'] }
  server.write(`${ROOT}/opts/eqclub`, {
    v: 1,
    t: 1,
    eq: [{ id: 'e1', n: 'Juvenil', m: '', k: 0 }],
    igual: {},
  })
  for (const tree of [ROOT, COACH])
    server.write(`${tree}/opts/equipos`, { eq: [{ id: 'q1', of: 'e1', n: 'Juvenil', k: 0 }], ap: ['e1'] })

  async function change(view: ClubView, fields: object) {
    const { store } = await enter(view)
    openClubDraft()
    editFirstTeam(fields)
    expect(await saveClubTeams()).toBe(true)
    await store.flush()
  }
  await change(marta, { n: 'Juvenil A', k: 3 })
  // Luis becomes the administrator, and then Marta again.
  await change({ ...luis, admin: true, actorAdmin: true }, { n: 'Juvenil B', m: 'Fútbol 7', k: 4 })
  await change(marta, { p: '3' })
  const latest = { n: 'Juvenil B', m: 'Fútbol 7', k: 4 }
  expect([official(), coached(ROOT)]).toMatchObject([[latest], [{ ...latest, p: '3' }]])

  // A name that Marta gives the team as a coach is hers alone, even if she then changes the team as the administrator.
  await change({ ...marta, admin: false, actorAdmin: false }, { n: 'Porteros' })
  await change(marta, { k: 5 })
  expect([official(), coached(ROOT)]).toMatchObject([[{ ...latest, k: 5 }], [{ n: 'Porteros', k: 5 }]])
  await change(luis, { p: '2' })
  expect(coached(COACH)).toMatchObject([{ ...latest, k: 5, p: '2' }])
})

test('an open team card shows the changes of other devices until it is edited; saving then merges both', async () => {
  writeClub()
  await enter(admin)
  openClubDraft()
  editFirstTeam({ ed: true })
  const changeElsewhere = async (...gr: object[]) => {
    server.write(`${ROOT}/opts/equipos`, { v: 1, t: 2, eq: [], gr, ap: [] })
    await readTeamStore()
  }
  const juvenil = { id: 'q0', n: 'Juvenil', k: 0, t: '2025-26', p: '4' }
  const others = ['Cadete', 'Alevín'].map((n, i) => ({ id: `q${i + 1}`, n, k: 1, t: '2025-26' }))
  await changeElsewhere(juvenil, ...others)
  expect(clubDraftInfo().eq).toMatchObject([{ p: '4', ed: true }, { n: 'Cadete' }])

  // If a mesocycle moves in the list, its open form moves along. While `closeCard` is set, something is being typed, and the
  // draft doesn't change.
  const openForm = () => clubDraftInfo().eq![0]!.ms[clubDraftInfo().eq![0]!.sh!]?.n
  const [first, second] = ['2025-09-01', '2026-01-07'].map(a => ({ id: a, n: a, a, b: a }))
  await changeElsewhere({ ...juvenil, ms: [second] }, ...others)
  editFirstTeam({ sh: 0 })
  clubPageState.setState({ closeCard() {} })
  await changeElsewhere({ ...juvenil, ms: [first, { ...second, n: 'B' }] }, ...others)
  expect(openForm()).toBe(second!.n)
  clubPageState.setState({ closeCard: undefined })
  expect(openForm()).toBe('B')
  await changeElsewhere(juvenil, ...others)
  expect(openForm()).toBeUndefined()

  editFirstTeam({ n: 'Juvenil A' })
  await changeElsewhere({ ...juvenil, off: ['2026-03-19'] }, ...others)
  editFirstTeam({ ed: false })
  expect(await saveClubTeams()).toBe(true)
  await sleep(0)
  expect(teams()).toEqual(['Juvenil A', 'Cadete', 'Alevín'])
  expect(clubDraftInfo().eq).toMatchObject([{ p: '4', off: ['2026-03-19'] }, {}, {}])
})

test('changes of a season that another device has ended meanwhile are reported as not saved', async () => {
  writeClub()
  await enter(admin)
  openClubDraft()
  editFirstTeam({ ed: true })
  // While `closeCard` is set, the draft keeps the old season.
  clubPageState.setState({ closeCard() {} })
  editFirstTeam({ s: [{ d: [2], a: '19:00', b: '20:30', c: '', m: [] }] })
  const begun = { id: 'q0', n: 'Juvenil', k: 0, t: '2026-27' }
  server.write(`${ROOT}/opts/equipos`, { v: 1, t: 2, eq: [], gr: [begun], ap: [] })
  await readTeamStore()
  expect(await saveClubTeams()).toBe(true)
  expect(messages[0]!.text).toMatch(/«Juvenil» a la 2026-27. Tus cambios en la 2025-26 no se han guardado/)
  clubPageState.setState({ closeCard: undefined })

  editFirstTeam({ p: '3' })
  expect(await saveClubTeams()).toBe(true)
  expect(messages[0]!.text).toBe('Guardado')
})

describe('a coach with club rights', () => {
  const powerful = { ...coach, power: true }

  test('can save values of his own, and go back to those of the club', async () => {
    writeClub()
    await enter(powerful)
    openClubDraft()
    edit({ sg: 'YO' })
    autosaveClub()
    await sleep(0)
    expect(own()?.sec).toEqual({ dat: { sg: 'YO' } })
    expect([club()?.info.sg, clubInfo().sg, overriddenSections()]).toEqual(['CDN', 'YO', ['dat']])

    restoreClubSections('dat')
    expect(clubDraftInfo().sg).toBe('CDN')
    autosaveClub()
    await sleep(0)
    expect(own()).toBeUndefined()
    expect([clubInfo().sg, overriddenSections()]).toEqual(['CDN', []])
  })

  test('keeps the values of his own that he has saved on another device', async () => {
    writeClub()
    server.write(`${COACH}/opts/inst`, { v: 1, sec: { dat: { sg: 'YO' } } })
    await enter(powerful)
    openClubDraft()
    server.write(`${COACH}/opts/inst`, { v: 1, sec: { dat: { sg: 'YO', web: 'yo.es' }, red: { ig: '@yo' } } })
    edit({ yr: '1950' })
    autosaveClub()
    await sleep(0)
    expect(own()?.sec).toEqual({ dat: { sg: 'YO', web: 'yo.es', yr: '1950' }, red: { ig: '@yo' } })

    await enter(powerful)
    openClubDraft()
    server.write(`${COACH}/opts/inst`, { v: 1, sec: { dat: { sg: 'YO' }, est: { en: 'Mío' } } })
    for (const section of ['dat', 'red'] as const) restoreClubSections(section)
    autosaveClub()
    await sleep(0)
    expect(own()?.sec).toEqual({ est: { en: 'Mío' } })
  })

  test('can remove the crest for himself; the club keeps it', async () => {
    writeClub()
    await enter(powerful)
    openClubDraft()
    takeBrandLogo()
    expect(await saveClub()).toBe(true)
    await sleep(0)
    expect([own()?.sec, clubIdentity(), club()?.club]).toEqual([{ esc: { club: null } }, null, CLUB])

    // An administrator who looks at this coach's data changes only the coach's values, too.
    await enter({ ...powerful, actorAdmin: true })
    openClubDraft()
    edit({ web: 'norba.es' })
    autosaveClub()
    await sleep(0)
    expect([own()?.sec, club()?.info]).toMatchObject([{ dat: { web: 'norba.es' } }, { sg: 'CDN' }])
  })

  test('any other coach changes nothing of the club', async () => {
    writeClub()
    await enter(coach)
    openClubDraft()
    edit({ sg: 'YO' })
    autosaveClub()
    await sleep(0)
    expect([own(), club()?.info.sg, messages[0]!.text]).toEqual([undefined, 'CDN', 'Guardado'])
  })
})

describe("a coach's changes never end up in the club itself", () => {
  const powerful = { ...coach, power: true }

  test('even if the undo is pressed after he has left', async () => {
    writeClub()
    await enter(powerful)
    openClubDraft()
    updateClubDraft(draft => Object.assign(draft, { c1: '#C8102E' }))
    autosaveClub()
    updateClubDraft(draft => Object.assign(draft, { c1: '#111111' }))
    await autosaveClub()
    await loadClubForProfile('u1')
    messages[0]!.undo!()
    await sleep(0)
    expect([club()?.club, messages[0]!.text]).toEqual([CLUB, '! Ya no se puede deshacer.'])
  })

  test('even if he leaves while his teams are being saved', async () => {
    writeClub()
    await enter(powerful)
    openClubDraft()
    updateClubDraft(draft => Object.assign(draft, { c1: '#C8102E' }))
    updateDraftInfo(info => info.eq!.push(group('Nuevo')))
    server.rule({ path: `${COACH}/opts/equipos`, delay: 30 })
    const saving = saveClub()
    await loadClubForProfile('u1')
    expect(await saving).toBe(false)
    expect([club()?.club, clubDraft()]).toEqual([CLUB, undefined])
  })
})

test('a late answer never shows one account the club of another', async () => {
  writeClub()
  server.write('data/users/u2/a_u2_plan/opts/club', { club: { ...CLUB, name: 'Otro' } })
  const device = server.device()
  const lift = server.rule({ path: ROOT, delay: 30 })
  const first = enter(admin, device)
  await loadClubForProfile('u2')
  await first
  expect(clubIdentity()?.name).toBe('Otro')
  lift()

  forgetClubData('u1')
  expect(clubIdentity()?.name).toBe('Otro')
  forgetClubData('u2')
  expect(clubIdentity()).toBeNull()
})
