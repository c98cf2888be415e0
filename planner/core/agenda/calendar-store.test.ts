import { beforeEach, expect, test } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { showTree } from '../shown-tree.ts'
import { todayIso } from '../time/dates.ts'
import {
  ALL_TEAMS,
  getCalendarStore,
  patchCalendarStore,
  setCalendarTeam,
  stepCalendar,
} from './calendar-store.ts'
import { goalKey, loadWeekGoals, saveWeekGoal } from './week-goals.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_p2'

beforeEach(() => showTree(''))

test.each([
  ['m', '2026-01-31', 1, '2026-02-01'],
  ['m', '2026-01-15', -1, '2025-12-01'],
  ['w', '2026-03-26', 1, '2026-04-02'],
  ['d', '2026-03-01', -1, '2026-02-28'],
] as const)('stepping the view "%s" from %s by %i leads to %s', (cv, cd, steps, result) => {
  patchCalendarStore({ cv, cd })
  stepCalendar(steps)
  expect(getCalendarStore().cd).toBe(result)
})

test('choosing another team closes the archived season that was shown', () => {
  const old = { team: 'Juvenil', t: '2023-24' }
  patchCalendarStore({ ct: ALL_TEAMS, cd: '2024-01-01', sv: old })
  setCalendarTeam(ALL_TEAMS, true)
  expect(getCalendarStore()).toMatchObject({ cd: '2024-01-01', sv: old })
  setCalendarTeam('Juvenil', true)
  expect(getCalendarStore()).toMatchObject({ ct: 'Juvenil', cd: todayIso(), sv: undefined })
})

test('the goals of two profiles stay apart, even if their teams have the same name', async () => {
  const server = new MemoryServer()
  const { store } = server.device()
  const key = goalKey('Juv. A/B [#1]', '2026-03-02')
  expect(key).toBe('Juv_ A_B __1_|2026-03-02')
  server.write(`${ANA}/wk/${key}`, { goal: 'uno' })
  server.write(`${LUIS}/wk/${key}`, { goal: 'dos' })
  showTree(ANA)
  await loadWeekGoals(store, ANA)
  expect(getCalendarStore().wk.get(key)).toBe('uno')
  showTree(LUIS)
  // A note that is saved while the goals are being read isn't lost.
  const loading = loadWeekGoals(store, LUIS)
  const saving = saveWeekGoal(store, LUIS, 'dn|Juvenil|2026-03-03', 'escrito al cargar')
  await Promise.all([loading, saving])
  expect([...getCalendarStore().wk.values()]).toEqual(['dos', 'escrito al cargar'])
  await store.flush()
  expect(server.read(`${ANA}/wk/${key}`)).toEqual({ goal: 'uno' })

  // A line that another device has added stays when the goal is changed here.
  server.write(`${LUIS}/wk/${key}`, { goal: 'dos\ntres' })
  await saveWeekGoal(store, LUIS, key, 'dos\ncuatro', 'dos')
  expect(getCalendarStore().wk.get(key)).toBe('dos\ntres\ncuatro')
})
