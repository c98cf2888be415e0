import { expect, test } from 'vitest'
import { selectItem, session } from '../../model/session.ts'
import { line, token } from '../../model/test-items.ts'
import type { LineKind, TokenItem, TokenKind } from '../../model/types.ts'
import { changeLineKind, changeTokenKind } from './item-kinds.ts'
import { nextAutoNumber, nextRoleLabel, nextTokenNumber } from './numbering.ts'
import { applyToSelection } from './selection.ts'
import { openTestBoard } from './test-board.ts'

test.each<[TokenKind, TokenItem['num'][], string | number]>([
  ['pl', [], 2],
  ['pl', [2, '9', 'C'], 10],
  ['rv', [], 1],
  ['gk', [], 1],
  ['co', [], 'E'],
])('a new "%s" beside the numbers %o gets %s', (kind, numbers, next) => {
  openTestBoard(numbers.map((num, i) => token(`${i}`, { kind, num })))
  expect(nextTokenNumber(kind)).toBe(next)
})

test('a role label follows the highest one with the same prefix', () => {
  openTestBoard([token('a', { label: 'P12' }), token('b', { label: 'PE1' }), token('c', { label: 'POR' })])
  expect(['P', 'PE', 'L'].map(nextRoleLabel)).toEqual(['P13', 'PE2', 'L1'])
})

test('arrows are numbered up to 99, unless the coach wants none', () => {
  openTestBoard([line('a', { n: 98 })])
  expect(nextAutoNumber()).toBe(99)
  openTestBoard([line('a', { n: 99 })])
  expect(nextAutoNumber()).toBe(99)
  session.profile.autoNum = false
  expect(nextAutoNumber()).toBeUndefined()
  delete session.profile.autoNum
})

test.each<[Partial<TokenItem>, TokenKind, Partial<TokenItem>]>([
  [{ kind: 'gk', label: 'P2' }, 'pl', { label: '', color: '#FFFFFF' }],
  [{ kind: 'gk', label: 'AUX' }, 'pl', { label: 'AUX' }],
  [{ kind: 'gk', label: 'P2' }, 'gk', { label: 'P2' }],
  [{ kind: 'pl' }, 'gk', { label: 'P1', color: '#F2C230' }],
  [{ kind: 'co', num: 'E' }, 'rv', { num: 1 }],
  [{ kind: 'rv', num: 9 }, 'co', { num: 'E' }],
])('a person with %o, changed to "%s", gets %o', (before, kind, after) => {
  const item = token('a', before)
  openTestBoard([item])
  changeTokenKind(item, kind)
  expect(item).toMatchObject(after)
})

test('a new kind applies to all positions of a person, which share one number and label', () => {
  const steps = ['a', 'b', 'c'].map((id, i) => token(id, { kind: 'co', num: 'E', pg: 'p', ps: i + 1 }))
  openTestBoard([token('other', { kind: 'gk', num: 1, label: 'P1' }), ...steps])
  selectItem('b')
  applyToSelection(item => changeTokenKind(item as TokenItem, 'gk'))
  expect(steps.map(({ num, label }) => [num, label])).toEqual(Array(3).fill([2, 'P2']))
})

test.each<[string, object, LineKind, object]>([
  [
    'the old kind’s colour and ending are not kept',
    { kind: 'gk', color: '#F28A2E', fin: 'dive' },
    'pass',
    { color: '#4FC3F0', fin: undefined },
  ],
  ['a colour that the coach chose stays', { color: '#B07CFF' }, 'shot', { color: '#B07CFF' }],
  ['a curved kind gets its curve', {}, 'lob', { cx: 5, cy: 7.6 }],
  ['in a pair, the curve bows away from the other line', { off: 0.5 }, 'lob', { cx: 5, cy: 12.4 }],
  ['a bent line gets no curve', { pts: [{ x: 5, y: 5 }] }, 'lob', { pts: [{ x: 5, y: 5 }], cx: undefined }],
  ['a bounce loses the curve that the line had', { cx: 5, cy: 5 }, 'bounce', { cx: undefined }],
])('changing the kind of a line: %s', (_, before, kind, after) => {
  const item = line('a', before)
  openTestBoard([item])
  changeLineKind(item, kind)
  expect({ cx: undefined, fin: undefined, ...item }).toMatchObject(after)
})
