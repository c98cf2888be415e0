import { expect, test } from 'vitest'
import { colorLuminance, resolveColor } from './item-colours.ts'
import type { Theme } from './types.ts'

const dark = { ink: '#FFFFFF', light: false } as Theme
const light = { ink: '#14261B', light: true } as Theme

test.each([
  ['auto', '#FFFFFF', '#14261B'],
  [undefined, '#FFFFFF', '#14261B'],
  ['#F2C230', '#F2C230', '#ae8c23'],
  ['#ffffff', '#ffffff', '#14261B'],
  ['#D8443A', '#D8443A', '#D8443A'],
  ['rgba(1,2,3,.5)', 'rgba(1,2,3,.5)', 'rgba(1,2,3,.5)'],
])('shows %s as %s on grass and as %s on paper', (stored, onGrass, onPaper) => {
  expect([resolveColor(stored, dark), resolveColor(stored, light)]).toEqual([onGrass, onPaper])
})

test('a colour that is not written as #RRGGBB counts as white', () => {
  expect([colorLuminance('auto'), colorLuminance('rgba(0,0,0,1)'), colorLuminance('#000000')]).toEqual([
    1, 1, 0,
  ])
})
