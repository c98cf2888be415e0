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
  ['overlaps the first', [[0, 1], '19:00', '20:00'], true],
  ['begins as the first ends', [[0], '19:30', '21:00'], false],
  ['is on another day', [[1], '18:00', '19:30'], false],
  ['is on a field written otherwise', [[0], '19:00', '20:00', 'campo 1'], false],
  ['begins within the first and has no end', [[0], '18:00', ''], true],
  ['begins before the first and has no end', [[0], '17:59', ''], false],
  ['begins before the first and ends at midnight', [[0], '17:00', '00:00'], false],
  ['has no start', [[0], '', '19:00'], false],
])("whether two teams' sessions clash: the second %s", (_, slot, clashes) => {
  const marked = weekBlocks([A, team('B', [slot])]).map(day =>
    day.flatMap(({ team, clash }) => (clash ? `${team.n} with ${clash}` : [])),
  )
  expect(marked[0]).toEqual(clashes ? ['A with B', 'B with A'] : [])
  expect(marked.slice(1).flat()).toEqual([])
})

test('nothing clashes within one team or without a field, and of several rivals the last is named', () => {
  const clashes = (...teams: (typeof A)[]) => weekBlocks(teams)[0]!.map(({ clash }) => clash)
  const noField = team('B', [[[0], '18:00', '19:00', '']])
  expect(clashes({ ...A, s: [...A.s, ...A.s] })).toEqual([undefined, undefined])
  expect(clashes(noField, { ...noField, n: 'C' })).toEqual([undefined, undefined])
  expect(clashes(A, { ...A, n: 'B' }, { ...A, n: 'C' })).toEqual(['C', 'C', 'B'])
})

test('a weekday has the sessions that apply today, ordered by start; those without one come last', () => {
  const autumn = { id: 'm1', n: 'Otoño', a: '2019-09-01', b: '2019-12-01', c: '#BFD9F2' }
  const slots: Slot[] = [
    [[0], '', ''],
    [[0], '09:00', ''],
    [[0], '10:00', '', '', ['m1']],
  ]
  const [monday] = weekBlocks([A, team('B', slots, [autumn])])
  expect(monday!.map(({ slot }) => slot.a)).toEqual(['09:00', '18:00', ''])
})
