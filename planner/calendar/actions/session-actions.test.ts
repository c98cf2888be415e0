import { expect, test, vi } from 'vitest'
import { TREE } from '../../library/filing/memory-library.ts'
import { popToast } from '../../shell/dialogs/toast.ts'
import { MONDAY, THURSDAY, testCalendar } from '../model/test-calendar.ts'
import { copyDayPlacements, dayPlaces } from './session-actions.ts'

vi.mock('../../shell/dialogs/toast.ts')

test('a session is copied once: into the same slot or, if the new day lacks it, outside the timetable', async () => {
  const library = testCalendar()
  for (const id of ['A', 'B', 'C']) library.session(id)
  library.place('A', 'Juvenil', MONDAY, { sj: 0, ts: '19:00', fc: 'Campo 3' })
  library.place('B', 'Juvenil', MONDAY, { sj: 1 })
  library.place('C', 'Cadete', MONDAY)
  library.place('Borrada', 'Juvenil', MONDAY)
  await library.enter()
  const app = { store: library.store, dataPath: () => TREE }
  for (const iso of [MONDAY, MONDAY, '2026-03-11'])
    await copyDayPlacements(app, { team: 'Juvenil', iso }, THURSDAY)

  const day = { id: expect.any(String), date: THURSDAY, team: 'Juvenil' }
  expect(dayPlaces({ team: 'Juvenil', iso: THURSDAY })).toEqual([
    { ...day, tid: 'A', sj: 0 },
    { ...day, tid: 'B', extra: true },
  ])
  expect(vi.mocked(popToast).mock.calls.flat()).toEqual([
    '2 entrenamientos copiados al 12/03/2026',
    'Ya estaban en ese día',
    'Este día no tiene entrenamientos que copiar',
  ])
})

// A placement without `sj` names no slot: the session fills the day's first one. On Mondays that is number 1.
test.each([
  ["isn't added to the first slot again if the day names no slot for it", { sj: 1 }, {}, 1],
  ["isn't added to the first slot again if the copied day names no slot for it", {}, { sj: 1 }, 1],
  ['is added if it is in another slot there', { sj: 0 }, {}, 2],
  ['is added if it is outside the timetable there', { sj: 1 }, { extra: true }, 2],
] as const)('a copied session that the day already has %s', async (_, from, to, count) => {
  const library = testCalendar()
  library.session('A')
  library.place('A', 'Juvenil', '2026-03-16', from)
  library.place('A', 'Juvenil', MONDAY, to)
  await library.enter()
  const app = { store: library.store, dataPath: () => TREE }
  await copyDayPlacements(app, { team: 'Juvenil', iso: '2026-03-16' }, MONDAY)
  expect(dayPlaces({ team: 'Juvenil', iso: MONDAY })).toHaveLength(count)
})
