import { expect, test } from 'vitest'
import { THEMES } from './catalog.ts'
import { round2 } from './points.ts'
import * as items from './test-items.ts'
import { fixBadgeCorners, renderTokenSvg, tokenLabelPosition } from './tokens.ts'
import type { TokenItem } from './types.ts'

const token = (fields: Partial<TokenItem> = {}) =>
  items.token('a', { color: 'auto', y: 0, rot: 0, ...fields })

const paint = (fields: Partial<TokenItem>) => String(renderTokenSvg(token(fields), THEMES.dark, 1))

test('a token shows who it is: a goalkeeper has a ring, a coach is a square without a wedge', () => {
  const shapes = (kind: TokenItem['kind']) => paint({ kind }).match(/<(circle|rect|path)/g)
  expect(shapes('pl')).toEqual(['<path', '<circle'])
  expect(shapes('gk')).toEqual(['<path', '<circle', '<circle'])
  expect(shapes('co')).toEqual(['<rect'])
  expect(shapes('wizard' as 'pl')).toEqual(shapes('pl'))
})

test('a player in the colour "auto" is white on the light theme, too', () => {
  const onPaper = (color: string) => String(renderTokenSvg(token({ color }), THEMES.light, 1))
  expect(onPaper('auto')).toBe(onPaper('#FFFFFF'))
})

test.each([
  ['1234', '>123</text>'],
  [12, '>12</text>'],
  ['👩‍👩‍👧x', '</text>'],
])('cuts the number %s to three whole characters', (num, written) => {
  const markup = paint({ num })
  expect(markup).toContain(written)
  expect(() => encodeURIComponent(markup)).not.toThrow()
})

test('writes the role in capitals where the coach put it, else on the chosen or the automatic side', () => {
  expect(paint({ label: 'lanzadora' })).toContain('>LANZADOR</text>')
  const place = (fields: Partial<TokenItem>) => {
    const { x, y, a } = tokenLabelPosition(token({ label: 'POR', ...fields }), 1)
    return [round2(x), round2(y), a]
  }
  expect(place({})).toEqual([0, 1.55, 'middle'])
  expect(place({ la: 'l' })).toEqual([-1.15, 0, 'end'])
  expect(place({ la: 'l', lp: 't' })).toEqual([0, -1.47, 'middle'])
  expect(place({ la: 'l', lp: 't', lo: { x: 3, y: 4 } })).toEqual([3, 4, 'middle'])
})

test.each<[string, Partial<TokenItem>, 'ball' | 'act' | 'step', Partial<TokenItem>]>([
  ['ball away from the action', { act: 'catch', ball: true, bp: 1 }, 'ball', { bp: undefined }],
  ['ball only if its corner is taken', { act: 'catch', ball: true, bp: 5 }, 'ball', { bp: 5 }],
  ['action away from step and ball', { pg: 'p', act: 'low', ball: true, bp: 1 }, 'act', { ac: 'br' }],
  ['step away from a moved action', { pn: 2, act: 'low', ac: 'tl' }, 'step', { sc: 'tr' }],
  ['step away from the ball', { pg: 'p', ball: true, bp: 7 }, 'step', { sc: 'tr' }],
])('moves the %s', (_, fields, which, expected) => {
  const moved = token(fields)
  fixBadgeCorners(moved, which)
  expect(moved).toMatchObject(expected)
})
