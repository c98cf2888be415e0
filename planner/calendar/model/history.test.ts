import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { planBoundaryMove, toggleDayOff } from '../../club/base/team-edits.ts'
import { getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { trashItems } from '../../core/folders/folder-store.ts'
import { deletePlace, getSessionStore, loadSessions, savePlace } from '../../core/sessions/session-store.ts'
import { saveOwnTeams, teamSync } from '../../core/teams/save-teams.ts'
import { serialQueue } from '../../core/teams/team-folders.ts'
import { allTeams, readTeamStore } from '../../core/teams/team-store.ts'
import { followTimetables } from '../../library/filing/follow-timetables.ts'
import { type MemoryLibrary, TREE } from '../../library/filing/memory-library.ts'
import { reconcileTeamPlacements } from '../../library/filing/placements.ts'
import { applyClubTeamChanges } from '../../library/filing/upkeep.ts'
import { popToast, popWarning } from '../../shell/dialogs/toast.ts'
import { queueForTree } from '../../shell/frame/follow-teams.ts'
import {
  calendarHistory,
  recordCalendarStep,
  recordTeamStep,
  redoCalendarStep,
  undoCalendarSteps,
} from './history.ts'
import { placePickedSession } from './pick.ts'
import { CADETE, JUVENIL, MONDAY, THURSDAY, testCalendar } from './test-calendar.ts'

vi.mock('../../shell/dialogs/toast.ts')

let library: MemoryLibrary

beforeEach(async () => {
  vi.stubGlobal('window', { scrollTo() {} })
  library = testCalendar([JUVENIL, CADETE, { id: 'q3', n: 'Infantil', hid: true }])
  library.session('Saques', 'Juvenil/2025-26/Liga')
  library.session('Centros')
  library.place('Saques', 'Juvenil', MONDAY, { sj: 0, ts: '18:00' })
  await library.enter()
})

afterEach(async () => {
  vi.useRealTimers()
  await upkeepDone()
  vi.unstubAllGlobals()
})

const PLACED = `Saques Juvenil ${MONDAY}`
const AFTER_LEAGUE = '2026-05-04'
const TEAMS = `${TREE}/opts/equipos`

const put = (id: string, date = THURSDAY) =>
  savePlace(library.store, TREE, { id, tid: 'Centros', date, team: '' })
const putAsStep = (id: string) => recordCalendarStep(id, () => put(id))
const markDayOff = (first?: () => Promise<void>) =>
  recordTeamStep('off', () => toggleDayOff('Juvenil', MONDAY), first)
const takeOff = () => deletePlace(library.store, TREE, PLACED)
const undo = (count?: number) => undoCalendarSteps(library.store, TREE, count)
const redo = () => redoCalendarStep(library.store, TREE)
/** Waits until the folders' upkeep has run. */
const upkeepDone = () => serialQueue(async () => {})
const labels = () => calendarHistory.getState().undoSteps.map(step => step.label)
const places = () => getSessionStore().places.map(place => place.id)
const daysOff = () => allTeams()[0]!.off

test('one step undoes and redoes placements and a team together, and no hidden team is lost', async () => {
  await markDayOff(takeOff)
  expect(await undo()).toBe('Deshecho: off')
  expect([places(), daysOff()]).toEqual([[PLACED], undefined])
  expect(await redo()).toBe('Rehecho: off')
  expect([places(), daysOff()]).toEqual([[], [MONDAY]])
  await library.enter()
  expect(allTeams().map(team => team.n)).toEqual(['Juvenil', 'Cadete', 'Infantil'])
})

test('a step without changes is not recorded; fifty steps are kept; a new one empties redo', async () => {
  await recordCalendarStep('nothing', () => put('a').then(() => deletePlace(library.store, TREE, 'a')))
  expect(labels()).toEqual([])
  for (let step = 0; step <= 50; step++) await putAsStep(`p${step}`)
  expect([labels().length, labels()[0]]).toEqual([50, 'p1'])
  await undo()
  await putAsStep('other')
  expect(await redo()).toBe('')
})

test('undoing several steps stops at one that was changed elsewhere, and the others still work', async () => {
  for (const id of ['a', 'b', 'c']) await putAsStep(id)
  await put('b', MONDAY)
  expect(await undo(3)).toBe('Ese cambio ya no se puede deshacer: se ha modificado en otro sitio.')
  expect(await undo()).toBe('Deshecho: a')
  await put('a')
  expect(await redo()).toBe('Ese cambio ya no se puede rehacer: se ha modificado en otro sitio.')
  expect(await redo()).toBe('Rehecho: c')
})

test("undo works after the lists were read again and the folders' upkeep put a copy on a day", async () => {
  await recordCalendarStep('first', () =>
    savePlace(library.store, TREE, {
      id: 'a',
      tid: 'Saques',
      date: AFTER_LEAGUE,
      team: 'Juvenil',
      ses: '',
      mes: '',
    }),
  )
  await markDayOff()
  await recordTeamStep('start', () =>
    planBoundaryMove({ team: 'Juvenil', k: 'ms', w: 'a', id: 'm1' }, '2026-03-05').run(),
  )
  await reconcileTeamPlacements(library.store, TREE)
  await Promise.all([loadSessions(library.store, TREE), readTeamStore()])
  expect((await library.stored()).days).toEqual([
    `Juvenil ${MONDAY} Saques`,
    `Juvenil ${AFTER_LEAGUE} Saques - Juvenil`,
  ])

  expect(await undo(3)).toBe('Deshecho: first')
  expect(places()).toEqual([PLACED])
  expect((await library.stored()).sessions).toContain('trash: Saques - Juvenil')
  expect(await redo()).toBe('Rehecho: first')
})

test("undoing a mesocycle's move trashes the copy that the folders' upkeep had made for it", async () => {
  library.place('Saques', 'Juvenil', THURSDAY)
  await library.enter()
  teamSync.sync = (...change) =>
    void queueForTree(library.store, TREE, () => applyClubTeamChanges(library.store, TREE, ...change))
  onTestFinished(() => {
    teamSync.sync = undefined
  })
  const { days } = await library.stored()
  await recordTeamStep('start', () =>
    planBoundaryMove({ team: 'Juvenil', k: 'ms', w: 'a', id: 'm1' }, '2026-03-11').run(),
  )
  await upkeepDone()
  expect((await library.stored()).days).not.toEqual(days)
  await undo()
  await upkeepDone()
  const stored = await library.stored()
  expect(stored.days).toEqual(days)
  expect(stored.sessions.filter(name => name.includes('Saques'))).toHaveLength(2)
  expect(stored.sessions).toContain('trash: Saques - Juvenil')
})

test("undo returns a session to its own team, even if another team now has that team's name", async () => {
  await recordCalendarStep('off', takeOff)
  await saveOwnTeams(allTeams().map(team => ({ ...team, n: team.id === 'q1' ? 'Juvenil B' : team.n })))
  await saveOwnTeams(allTeams().map(team => ({ ...team, n: team.id === 'q2' ? 'Juvenil' : team.n })))
  expect(await undo()).toBe('Deshecho: off')
  expect(getSessionStore().places).toMatchObject([{ id: PLACED, team: 'Juvenil B' }])
  await redo()
  await saveOwnTeams(allTeams().filter(team => team.id !== 'q1'))
  expect(await undo()).toBe('Ese cambio ya no se puede deshacer: se ha modificado en otro sitio.')
})

test('placing a session can be undone and redone after its slot has moved in the timetable', async () => {
  const place = { id: 'a', tid: 'Centros', date: MONDAY, team: 'Juvenil', sj: 1 }
  await recordCalendarStep('morning', () => savePlace(library.store, TREE, place))
  const before = allTeams()
  await saveOwnTeams(before.map(team => ({ ...team, s: team.s.toReversed() })))
  await followTimetables(library.store, TREE, before, allTeams())
  expect(await undo()).toBe('Deshecho: morning')
  expect(await redo()).toBe('Rehecho: morning')
  expect(getSessionStore().places).toMatchObject([
    { id: PLACED, sj: 1 },
    { ...place, sj: 0 },
  ])
})

test('undo does not put a session back on its day if it is in the trash', async () => {
  await recordCalendarStep('off', takeOff)
  await trashItems(library.store, TREE, 'tr', ['Saques'])
  expect(await undo()).toBe('Ese cambio ya no se puede deshacer: se ha modificado en otro sitio.')
  expect(places()).toEqual([])
})

test('undo takes a session off its day even if a saved copy has replaced it; the copy is kept', async () => {
  await putAsStep('a')
  library.session('Centros (2)')
  await loadSessions(library.store, TREE)
  await savePlace(library.store, TREE, { id: 'a', tid: 'Centros (2)', date: THURSDAY, team: '' })
  expect(await undo()).toBe('Deshecho: a')
  expect((await library.stored()).sessions).toContain(': Centros (2)')
})

test('two undos at the same time take back two steps, one after the other', async () => {
  await markDayOff()
  await markDayOff()
  expect(await Promise.all([undo(), undo()])).toEqual(['Deshecho: off', 'Deshecho: off'])
  expect([labels(), daysOff()]).toEqual([[], undefined])
})

test('undo waits for operations that are still running, and takes back the last one first', async () => {
  await putAsStep('a')
  const slowly = (id: string) =>
    recordCalendarStep(id, () => new Promise(later => setTimeout(later, 5)).then(() => put(id)))
  const copying = [slowly('b'), slowly('c')]
  expect(await Promise.all([undo(), undo()])).toEqual(['Deshecho: c', 'Deshecho: b'])
  await Promise.all(copying)
  expect([labels(), places()]).toEqual([['a'], [PLACED, 'a']])
})

test('an operation made while a team is being saved is a step of its own', async () => {
  vi.useFakeTimers()
  library.server.rule({ path: TEAMS, delay: 3000 })
  const saving = markDayOff()
  await putAsStep('a')
  expect(labels()).toEqual(['off', 'a'])
  await vi.runAllTimersAsync()
  expect(await saving).toBe('')
})

test("a refused team edit returns the reason; only the step's placements can be undone", async () => {
  library.server.rule({ path: TEAMS, refuse: 'permission-denied' })
  expect(await markDayOff()).not.toBe('')
  expect(labels()).toEqual([])
  expect(await markDayOff(takeOff)).not.toBe('')
  expect(await undo()).toBe('Deshecho: off')
  expect(places()).toEqual([PLACED])
})

test('an undo that is refused says so and can be tried again', async () => {
  await markDayOff()
  const mend = library.server.rule({ path: TEAMS, refuse: 'permission-denied' })
  expect(await undo()).toBe('No se pudo deshacer. Inténtalo otra vez.')
  mend()
  expect(await undo()).toBe('Deshecho: off')
})

test('entering a profile, even the same one again, empties the history and stops an undo of several steps', async () => {
  for (const id of ['a', 'b']) await putAsStep(id)
  const jump = undo(2)
  await library.enter()
  expect(await jump).toBe('')
  expect(calendarHistory.getState()).toEqual({ undoSteps: [], redoSteps: [] })
  expect(places()).toContain('a')
})

test('undo leaves alone what another device did during the step', async () => {
  const stored = library.server.read(TEAMS)!
  const withDayOff = (stored.gr as object[]).map((team, at) => (at ? team : { ...team, off: [THURSDAY] }))
  await recordCalendarStep('a', async () => {
    library.session('Ajena')
    library.server.write(TEAMS, { ...stored, gr: withDayOff })
    await Promise.all([loadSessions(library.store, TREE), readTeamStore()])
    await put('a')
  })
  expect(await undo()).toBe('Deshecho: a')
  expect([(await library.stored()).sessions, daysOff()]).toEqual([
    expect.arrayContaining([': Ajena']),
    [THURSDAY],
  ])
})

async function pick(sessionId: string, old?: string) {
  patchCalendarStore({ cpick: { iso: MONDAY, team: 'Juvenil', sj: 0, old } })
  await placePickedSession(
    { store: library.store, prof: undefined, dataPath: () => TREE, go() {} },
    sessionId,
  )
  return vi.mocked(popToast).mock.lastCall?.[0]
}

test("a pick replaces a session in one step; undo brings the old one back and trashes the team's copy", async () => {
  expect(await pick('Centros', PLACED)).toBe('Entrenamiento añadido al 09/03/2026')
  const replaced = await library.stored()
  expect(replaced.days).toEqual([`Juvenil ${MONDAY} Centros - Juvenil`])

  expect(await undo()).toBe('Deshecho: Cambiado por «Centros» al 09/03/2026')
  expect(getSessionStore().places).toMatchObject([{ id: PLACED, ts: '18:00' }])
  expect((await library.stored()).sessions).toContain('trash: Centros - Juvenil')
  await redo()
  expect(await library.stored()).toEqual(replaced)
})

test('a pick does not remove the session to be replaced if it has been moved to another day', async () => {
  const moved = getSessionStore().places.find(({ id }) => id === PLACED)!
  await savePlace(library.store, TREE, { ...moved, date: THURSDAY })
  await pick('Centros', PLACED)
  expect(getSessionStore().places.map(({ date }) => date)).toEqual([THURSDAY, MONDAY])
})

test("a picked session is not placed if the one that it replaces can't be taken off", async () => {
  const { days } = await library.stored()
  library.server.rule({ path: `${TREE}/cal/${PLACED}`, only: 'write', refuse: 'permission-denied' })
  await pick('Centros', PLACED)
  expect((await library.stored()).days).toEqual(days)
})

test("undo leaves a picked session on its day if the one that it replaced can't be put back", async () => {
  await pick('Centros', PLACED)
  const { days } = await library.stored()
  library.server.rule({ path: `${TREE}/cal/${PLACED}`, only: 'write', refuse: 'permission-denied' })
  await undo()
  expect((await library.stored()).days).toEqual(days)
})

test('a pick adds no session twice; if it fails, nothing is removed and another can be picked', async () => {
  expect(await pick('Saques')).toBe('Ya estaba en ese día')
  expect(getCalendarStore()).toMatchObject({ cpick: undefined, cd: MONDAY, keepCd: true })
  await pick('Borrada', PLACED)
  expect(popWarning).toHaveBeenLastCalledWith('No se pudo añadir (el entrenamiento ya no existe)')
  expect(getCalendarStore().cpick).toEqual({ iso: MONDAY, team: 'Juvenil', sj: 0, old: PLACED })
  expect([places(), labels()]).toEqual([[PLACED], []])
})
