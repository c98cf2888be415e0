import { calendarStore } from '../../core/agenda/calendar-store.ts'
import { memoryLibrary } from '../../library/filing/memory-library.ts'

/** For tests: two teams over a cloud in memory. The week of 9 March 2026 has five slots. */

export const [MONDAY, TUESDAY, THURSDAY, SATURDAY] = ['2026-03-09', '2026-03-10', '2026-03-12', '2026-03-14']

export const JUVENIL = {
  id: 'q1',
  n: 'Juvenil',
  k: 0,
  t: '2025-26',
  s: [
    { d: [0, 3], a: '18:30', b: '20:00', c: 'Campo 2' },
    { d: [0], a: '10:00', b: '11:00', c: 'Campo 1' },
  ],
  ms: [{ id: 'm1', n: 'Liga', a: '2026-03-04', b: '2026-04-05', gen: true }],
}

export const CADETE = { id: 'q2', n: 'Cadete', k: 1, t: '2025-26', s: [{ d: [1, 3], a: '', b: '' }] }

export function testCalendar(teams: readonly { n: string; [field: string]: unknown }[] = [JUVENIL, CADETE]) {
  calendarStore.setState(calendarStore.getInitialState())
  return memoryLibrary(teams)
}
