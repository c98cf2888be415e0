import { expect, test } from 'vitest'
import type { Mesocycle } from '../../core/time/seasons.ts'
import { weekBlocks } from './week-blocks.ts'

type Slot = [days: number[], start: string, end: string, field?: string, cycles?: string[]]

/** The team's season is over, so the timetable of its last day counts as today's. */
function team(n: string, slots: Slot[], ms: Mesocycle[] = []) {
  const s = slots.map(([d, a, b, c = 'Campo 1', m = []]) => ({ d, a, b, c, m }))
  return { n, t: '2019-20', ta: '2019-07-01', tb: '2020-06-30', s, ms }
}

const A = team('A', [[[0], '18:00', '19:30']])

test.each<[string, Slot, boolean]>([
  ['clash if the second overlaps the first', [[0, 1], '19:00', '20:00'], true],
  ['do not clash if the second begins when the first ends', [[0], '19:30', '21:00'], false],
  ['do not clash on different days', [[1], '18:00', '19:30'], false],
  ['do not clash if their fields are written differently', [[0], '19:00', '20:00', 'campo 1'], false],
  ['clash if the second begins during the first and has no end', [[0], '18:00', ''], true],
  ['do not clash if the second begins before the first and has no end', [[0], '17:59', ''], false],
  ['do not clash if the second begins before the first and ends at midnight', [[0], '17:00', '00:00'], false],
  ['do not clash if the second has no start', [[0], '', '19:00'], false],
])("two teams' sessions %s", (_, slot, clashes) => {
  const marked = weekBlocks([A, team('B', [slot])]).map(day =>
    day.flatMap(({ team, clash }) => (clash ? `${team.n} with ${clash}` : [])),
  )
  expect(marked[0]).toEqual(clashes ? ['A with B', 'B with A'] : [])
  expect(marked.slice(1).flat()).toEqual([])
})

test('sessions of one team or without a field never clash; of several rival teams, the last is named', () => {
  const clashes = (...teams: (typeof A)[]) => weekBlocks(teams)[0]!.map(({ clash }) => clash)
  const noField = team('B', [[[0], '18:00', '19:00', '']])
  expect(clashes({ ...A, s: [...A.s, ...A.s] })).toEqual([undefined, undefined])
  expect(clashes(noField, { ...noField, n: 'C' })).toEqual([undefined, undefined])
  expect(clashes(A, { ...A, n: 'B' }, { ...A, n: 'C' })).toEqual(['C', 'C', 'B'])
})

test("each weekday lists the current timetable's sessions by start; those without one come last", () => {
  const autumn = { id: 'm1', n: 'Otoño', a: '2019-09-01', b: '2019-12-01', c: '#BFD9F2' }
  const slots: Slot[] = [
    [[0], '', ''],
    [[0], '09:00', ''],
    [[0], '10:00', '', '', ['m1']],
  ]
  const [monday] = weekBlocks([A, team('B', slots, [autumn])])
  expect(monday!.map(({ slot }) => slot.a)).toEqual(['09:00', '18:00', ''])
})
