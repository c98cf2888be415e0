import { expect, test } from 'vitest'
import { type Description, stepOffset, textLines, toggleStepsMode, withoutStep, withStep } from './steps.ts'
import { aPhase } from './test-blocks.ts'

test('a step stays one line, and one step always remains', () => {
  const steps: Description = { text: 'Uno\r\nDos', dmode: 'steps' }
  expect(textLines(withStep(steps, 1, 'Salta\ny cae'))).toEqual(['Uno', 'Salta y cae'])
  expect(textLines(withoutStep(steps, 0))).toEqual(['Dos'])
  expect(textLines(withoutStep(withoutStep(steps, 0), 0))).toEqual([''])
})

test.each<[Description, Description]>([
  [
    { dmode: 'text', text: 'Sale 2.5 m. Bloca.' },
    { dmode: 'steps', text: 'Sale 2.5 m.\nBloca.' },
  ],
  [
    { dmode: 'steps', text: 'Sale.\nBloca.', note: 'Manos firmes' },
    { dmode: 'text', text: 'Sale.\nBloca.\nManos firmes' },
  ],
  [
    { dmode: 'steps', text: '\n', note: 'Manos firmes' },
    { dmode: 'text', text: 'Manos firmes' },
  ],
  [
    { dmode: 'steps', text: 'Sale.', note: ' ' },
    { dmode: 'text', text: 'Sale.' },
  ],
])('%j is switched to %j', (before, after) => {
  expect(toggleStepsMode(before)).toStrictEqual(after)
})

test.each([
  ['steps', true, [0, 3, 5]],
  ['text', true, [0, 3, 3]],
  ['steps', undefined, [0, 0, 0]],
] as const)(
  'second phase in %s, running numbers %s: %j steps come before the three phases',
  (dmode, cor, after) => {
    const ph = [
      aPhase('a', { dmode: 'steps', text: '1\n2\n \n3' }),
      aPhase('b', { dmode, text: '4\n5' }),
      aPhase('c', { dmode: 'steps', text: '6' }),
    ]
    expect(ph.map((_, position) => stepOffset({ ph, ...(cor && { cor }) }, position))).toEqual(after)
  },
)
