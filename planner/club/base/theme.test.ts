import { expect, test } from 'vitest'
import { contrastRatio } from '../../core/base/colour.ts'
import { themeOf } from './theme.ts'

const BLUE = { logo: 'data:image/png;base64,AA', c1: '#0B5FA5', c2: '#FFFFFF' }

test('the app keeps its own look for a club without a crest or a valid colour', () => {
  for (const club of [null, { ...BLUE, logo: '' }, { ...BLUE, c1: 'blue' }])
    expect(themeOf(club, 'light').size).toBe(0)
})

test('the accent is exactly the club’s colour, and the surfaces are tinted with it', () => {
  const light = themeOf(BLUE, 'light')
  expect(Object.fromEntries(light)).toMatchObject({
    ...{ '--ko': '#0B5FA5', '--accent': '#0B5FA5', '--accent-ink': '#FFFFFF', '--main': '#0B5FA5' },
    ...{ '--bg': '#E3E9EC', '--field': '#EFF2F3' },
  })
  expect(light.has('--card')).toBe(false)
  expect(themeOf(BLUE, 'dark').has('--card')).toBe(true)
  expect(themeOf({ ...BLUE, c2: 'x' }, 'light').has('--k2')).toBe(false)
})

test.each([
  ['light', '#FFFFFF'],
  ['dark', '#141414'],
] as const)('any club colour has enough contrast in the %s scheme', (scheme, page) => {
  for (const c1 of ['#FFFFFF', '#000000', '#F9E300', '#C8102E', '#0B1F5A', '#7FC8F8']) {
    const theme = themeOf({ ...BLUE, c1, c2: c1 }, scheme)
    expect(contrastRatio(theme.get('--accent')!, page)).toBeGreaterThanOrEqual(3)
    expect(contrastRatio(theme.get('--accent')!, theme.get('--accent-ink')!)).toBeGreaterThan(4)
    for (const variable of ['--kot', '--main', '--k2'] as const)
      expect(contrastRatio(theme.get(variable)!, page)).toBeGreaterThanOrEqual(3.2)
  }
})
