import { expect, test } from 'vitest'
import { cycle, sampleTeam, slot } from '../base/sample-team.ts'
import {
  addMesocycle,
  hasOtherSlots,
  outsideNote,
  overlapNotes,
  proposedNames,
  slotsSummary,
  takePhase,
  validateMesocycle,
} from './mesocycles.ts'

test.each([
  ['none', [], '2026-06-30', '', ''],
  ['the latest of two', ['2025-10-31', '2025-09-30'], '2026-06-30', '2025-11-01', '2025-11-28'],
  ["one near the season's end", ['2025-10-31'], '2025-11-20', '2025-11-01', '2025-11-20'],
  ['one that ends with the season', ['2026-06-30'], '2026-06-30', '2026-06-30', '2026-06-30'],
])('the dates of a new mesocycle that follows %s', (_, ends, tb, a, b) => {
  const team = sampleTeam({ tb, ms: ends.map(end => cycle(end, '2025-09-01', end)) })
  addMesocycle(team)
  expect(team.ms[team.sh!]).toMatchObject({ n: '', a, b, gen: true })
})

test('there is no ninth mesocycle', () => {
  const team = sampleTeam({ ms: [...'abcdefgh'].map(name => cycle(name)) })
  addMesocycle(team)
  expect(team.ms).toHaveLength(8)
})

test('proposes names that no other mesocycle has; a chosen name sets dates only where there are none', () => {
  const [blank, dated] = [cycle('x', '', ''), cycle('1ª vuelta')]
  const team = sampleTeam({ ta: '2025-08-01', ms: [blank, dated] })
  expect(proposedNames(team, blank)).toEqual(['Pretemporada', '2ª vuelta', 'Final de temporada'])
  expect(proposedNames(team, dated)).toContain('1ª vuelta')
  for (const one of team.ms) takePhase(team, one, 'Pretemporada')
  expect(team.ms).toMatchObject([
    { n: 'Pretemporada', a: '2025-08-01', b: '2025-08-31' },
    { n: 'Pretemporada', a: '2025-09-01', b: '2025-12-22' },
  ])
})

test.each([
  [' ', '', '', 'Escribe el nombre del mesociclo.'],
  ['A', '2025-09-01', '', 'Elige las fechas «Desde» y «Hasta».'],
  ['A', '2025-09-01', '2025-08-31', 'La fecha final debe ser posterior a la inicial.'],
  ['A', '2025-06-30', '2025-08-31', 'Queda fuera de la temporada (01/07–30/06).'],
  ['A', '2026-06-30', '2026-07-01', 'Queda fuera de la temporada (01/07–30/06).'],
  ['A', '2026-06-30', '2026-06-30', ''],
])('«%s» from %s to %s: %s', (n, a, b, message) => {
  expect(validateMesocycle(sampleTeam(), cycle(n, a, b))).toBe(message)
})

test('notes about overlaps name the earlier mesocycle first; there are three at most', () => {
  const ms = [cycle('B', '2025-12-22', '2026-01-31'), cycle('A'), cycle('C', '2026-02-01', '2026-03-01')]
  expect(overlapNotes(sampleTeam({ ms }))).toEqual([
    '«A» y «B» coinciden del 22/12 al 22/12. Esos días el calendario lleva el color y la semana de «B», que empieza más tarde.',
  ])
  expect(overlapNotes(sampleTeam({ ms: [...'ABCD'].map(name => cycle(name)) }))).toHaveLength(3)
})

test.each([
  ['2025-07-01', /^$/],
  ['2025-09-02', /^El mesociclo «A» queda fuera/],
  ['2025-10-02', /^Los mesociclos «A», «Sin nombre» quedan fuera/],
])('the note about mesocycles outside a season that begins on %s', (ta, note) => {
  const ms = [cycle('A'), cycle('', '2025-10-01'), cycle('C', '', '')]
  expect(outsideNote(sampleTeam({ ta, ms }))).toMatch(note)
})

test.each([
  [true, [], '«Toda la temporada» todavía no tiene sesiones'],
  [true, [slot([0, 2]), slot([4], ''), slot([5])], '3 sesiones de toda la temporada · L X 18:00 · V'],
  [false, [slot([0])], 'Sin sesiones propias'],
  [false, [slot([], '', 'A')], '1 sesión propia'],
])("the summary of a mesocycle's slots (shared with the whole season: %s), case %#", (gen, s, summary) => {
  expect(slotsSummary(sampleTeam({ s }), { ...cycle('A'), ...(gen && { gen }) })).toBe(summary)
})

test.each([
  ['none', [], false],
  ['exact copies', [slot([2], '18:00', 'A'), slot([0], '18:00', 'A')], false],
  ['a changed copy', [slot([0], '18:00', 'A'), slot([2], '19:00', 'A')], true],
  ['a copy shared with another', [slot([0], '18:00', 'A'), slot([2], '18:00', 'A', 'B')], true],
])("whether going back to the season's slots loses anything: the mesocycle has %s", (_, own, isLoss) => {
  expect(hasOtherSlots(sampleTeam({ s: [slot([0]), slot([2]), ...own] }), cycle('A'))).toBe(isLoss)
})
