import { expect, test } from 'vitest'
import { cycle, sampleTeam, slot } from '../base/sample-team.ts'
import {
  addSlot,
  faultyGroups,
  groupRows,
  removeSlot,
  slotForEditing,
  toggleWeekday,
  WHOLE_SEASON,
} from './timetable.ts'

const cycleWithSeasonSlots = () => ({ ...cycle('A'), gen: true as const })

test("the first edit gives a mesocycle copies of the season's slots; its rows keep their keys", () => {
  const team = sampleTeam({ s: [slot([2]), slot([4])], ms: [cycleWithSeasonSlots()] })
  const keys = () => groupRows(team, team.ms[0]).map(({ key }) => key)
  const before = keys()
  toggleWeekday(slotForEditing(team, 'A', 0)!, 1)
  expect(team.s).toEqual([slot([2]), slot([4]), slot([1, 2], '18:00', 'A'), slot([4], '18:00', 'A')])
  expect(keys()).toEqual(before)
  expect(slotForEditing(team, 'A', 3)).toBe(team.s[3])
})

test('copies that would pass the limit are refused, and nothing is edited', () => {
  // With as many copies, these are more than the 60 slots that a team may have.
  const s = Array.from({ length: 31 }, () => slot([0]))
  const team = sampleTeam({ s: [...s], ms: [cycleWithSeasonSlots()] })
  expect(slotForEditing(team, 'A', 0)).toBeUndefined()
  addSlot(team, 'A')
  expect(team).toMatchObject({ s, ms: [{ gen: true }] })
  expect(team.err).toBe('Un equipo puede tener hasta 60 sesiones en el horario.')
})

test('a slot is added to its group, and removed from that group alone', () => {
  const team = sampleTeam({ s: [slot([0], '18:00', 'A', 'B')], ms: [cycle('A'), cycle('B')] })
  addSlot(team, WHOLE_SEASON)
  addSlot(team, 'A')
  removeSlot(team, 'A', team.s[0]!)
  expect(team.s.map(({ m }) => m)).toEqual([['B'], [], ['A']])
  removeSlot(team, 'B', team.s[0]!)
  expect(team.s.map(({ m }) => m)).toEqual([[], ['A']])
})

test('finds the groups with a slot that does not end after its start', () => {
  const ending = (b: string, ...m: string[]) => ({ ...slot([0], '18:00', ...m), b })
  const s = [ending('18:00'), ending('17:00', 'A', 'B'), ending('19:00', 'C'), ending('', 'D')]
  expect(faultyGroups(sampleTeam({ s }))).toEqual([WHOLE_SEASON, 'A', 'B'])
})
