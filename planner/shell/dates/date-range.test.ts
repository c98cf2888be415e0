import { expect, test } from 'vitest'
import {
  beginChoice,
  type DateOutcome,
  type DateRules,
  pressDay,
  shownEnd,
  typeDate,
  typedFault,
} from './date-range.ts'

const range: DateRules = { range: true, min: '', max: '' }
const TODAY = '2026-04-16'

/** Runs steps ("press 2026-04-09", "type b 21/04/2026"). Returns which dates each one set, and the last `step`. */
function run(a: string, b: string, step: 0 | 1 | 2, rules: DateRules, steps: string[]) {
  let outcome: DateOutcome = { choice: beginChoice(a, b, step, rules, TODAY) }
  const told = steps.map(text => {
    const [what, ...rest] = text.split(' ')
    outcome =
      what === 'press'
        ? pressDay(outcome.choice, rest[0]!, rules)
        : typeDate(outcome.choice, rest[0] as 'a', rest[1]!, rules)
    return [outcome.set?.join('…') ?? '-', outcome.close ? 'closes' : ''].join(' ').trim()
  })
  return [...told, `step ${outcome.choice.step}`]
}

// Each case has a name, the dates, the `step` and the rules with which the picker opens, what the user does, and what `run`
// returns.
test.each<[string, string, string, 0 | 1 | 2, Partial<DateRules>, string[], string[]]>([
  [
    'a single date closes the picker',
    '',
    '',
    0,
    { range: false },
    ['press 2026-04-09'],
    ['2026-04-09… closes', 'step 0'],
  ],
  [
    'a new range is set once it has its end',
    '',
    '',
    0,
    {},
    ['press 2026-04-09', 'press 2026-04-21'],
    ['-', '2026-04-09…2026-04-21', 'step 2'],
  ],
  [
    'a day before the start becomes the start',
    '',
    '',
    0,
    {},
    ['press 2026-04-09', 'press 2026-04-02', 'press 2026-04-05'],
    ['-', '-', '2026-04-02…2026-04-05', 'step 2'],
  ],
  [
    'a day pressed when both ends are chosen begins a new range',
    '2026-04-09',
    '2026-04-21',
    2,
    {},
    ['press 2026-04-10'],
    ['-', 'step 1'],
  ],
  [
    'with only the start to change, pressing an end afterwards closes the picker',
    '2026-04-09',
    '2026-04-21',
    0,
    { single: 'a' },
    ['press 2026-04-02', 'press 2026-04-30'],
    ['2026-04-02…2026-04-21', '2026-04-02…2026-04-30 closes', 'step 2'],
  ],
  [
    'with only the end to change, pressing it closes the picker',
    '2026-04-09',
    '2026-04-21',
    1,
    { single: 'b' },
    ['press 2026-04-30'],
    ['2026-04-09…2026-04-30 closes', 'step 2'],
  ],
  [
    'with only the end to change, a day before the start becomes the start',
    '2026-04-09',
    '2026-04-21',
    1,
    { single: 'b' },
    ['press 2026-04-02'],
    ['-', 'step 1'],
  ],
  [
    'a typed start after the end clears the end',
    '2026-04-09',
    '2026-04-21',
    2,
    {},
    ['type a 30/04/2026'],
    ['-', 'step 1'],
  ],
  [
    'a typed end before the start becomes the start',
    '2026-04-09',
    '',
    1,
    {},
    ['type b 02/04/2026', 'type b 05/04/2026'],
    ['-', '2026-04-02…2026-04-05', 'step 2'],
  ],
  [
    'a typed date outside the limits, or incomplete, sets nothing',
    '2026-04-09',
    '2026-04-21',
    2,
    { max: '2026-04-30' },
    ['type b 02/05/2026', 'type b 31/02'],
    ['-', '-', 'step 2'],
  ],
])('%s', (_, a, b, step, rules, steps, told) => {
  expect(run(a, b, step, { ...range, ...rules }, steps)).toEqual(told)
})

test('the picker opens on the month of the date to change; a new range does not show the old end', () => {
  const month = (a: string, b: string, step: 0 | 1 | 2, limits: Partial<DateRules> = {}) =>
    beginChoice(a, b, step, { ...range, ...limits }, TODAY).month
  expect(month('2026-01-09', '2026-02-21', 0)).toBe('2026-01')
  expect(month('2026-01-09', '2026-02-21', 1)).toBe('2026-02')
  expect(month('', '', 0, { min: '2027-07-01' })).toBe('2026-04')
  expect(month('', '', 0, { min: '2027-07-01', max: '2028-06-30' })).toBe('2027-07')
  const anew = beginChoice('2026-01-09', '2026-02-21', 1, range, TODAY)
  expect([shownEnd(anew, range), anew.textB]).toEqual(['', ''])
})

test.each([
  ['', false, ''],
  ['16/04/2026', false, ''],
  ['17/4/2026', false, 'Esa fecha no vale. Escribe día/mes/año.'],
  ['31/04/2026', true, 'Esa fecha no vale. Escribe día/mes/año.'],
  ['01/05/2026', true, 'Elige una fecha del 01/04/2026 al 30/04/2026.'],
])('what is wrong with "%s" shows once all of it is typed, or on closing', (text, isWhole, fault) => {
  const rules: DateRules = { range: false, min: '2026-04-01', max: '2026-04-30' }
  // The date chosen before lies outside the limits.
  const { choice } = typeDate(beginChoice('2026-03-30', '', 0, rules, TODAY), 'a', text, rules)
  expect(typedFault(choice, rules, true)).toBe(isWhole ? fault : '')
  expect(typedFault(choice, rules)).toBe(fault)
})
