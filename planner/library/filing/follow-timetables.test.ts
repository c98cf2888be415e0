import { expect, test } from 'vitest'
import type { Season, TimetableSlot } from '../../core/time/seasons.ts'
import { slotAfter } from './follow-timetables.ts'

/** A Wednesday in the mesocycle m1. */
const DATE = '2026-03-11'

/** Slots are written as "2 18:00 m1": a weekday (0 is Monday), a start and maybe a mesocycle. */
function season(...slots: string[]): Season {
  const s = slots.map((text): TimetableSlot => {
    const [day, a = '', mesocycle] = text.split(' ')
    return { d: [Number(day)], a, b: '', c: '', m: mesocycle ? [mesocycle] : [] }
  })
  const verano = { id: 'm1', n: 'Verano', a: '2026-03-01', b: '2026-03-31', c: '' }
  const hasOwnSlots = s.some(({ m }) => m.length)
  const ms = [hasOwnSlots ? verano : { ...verano, gen: true as const }]
  return { t: '2025-26', ta: '2025-07-01', tb: '2026-06-30', s, ms }
}

test.each([
  ['a slot of another day is deleted', ['0 18:00', '2 10:00', '2 18:00'], ['2 10:00', '2 18:00'], [2, 0, 1]],
  ['the slots change places', ['2 10:00', '2 18:00'], ['2 18:00', '2 10:00'], [1, 0]],
  [
    'a mesocycle gets slots of its own, in the afternoon half an hour later',
    ['2 10:00', '2 18:00'],
    ['2 10:00', '2 18:00', '2 10:00 m1', '2 18:30 m1'],
    [2, 3],
  ],
  ['an earlier slot is added', ['2 10:00', '2 18:00'], ['2 08:00', '2 10:00', '2 18:00'], [1, 2]],
  ['the morning slot is deleted', ['2 10:00', '2 18:00'], ['2 18:00'], [1, 0]],
  ['the morning slot is added again', ['2 18:00'], ['2 10:00', '2 18:00'], [1, 0]],
  ['the afternoon slot is deleted', ['2 10:00', '2 18:00'], ['2 10:00'], [0, 1]],
  ['the day has no slot any more', ['2 10:00'], ['3 10:00'], [0]],
])('placed sessions keep their slot when %s', (_, was, is, slots) => {
  expect(slots.map((_, slot) => slotAfter(season(...was), season(...is), DATE, slot))).toEqual(slots)
})
