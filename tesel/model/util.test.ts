import { expect, test } from 'vitest'
import type { Theme } from './types.ts'
import { colorLuminance, exportFileName, makeId, path, resolveColor } from './util.ts'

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

test('counts what is no #RRGGBB as white', () => {
  expect([colorLuminance('auto'), colorLuminance('rgba(0,0,0,1)'), colorLuminance('#000000')]).toEqual([
    1, 1, 0,
  ])
})

test.each([
  ['Salida a centros (2ª fase)', 'Salida-a-centros-2-fase'],
  ['', 'Pizarra'],
  ['¿…?', 'Pizarra'],
  ['x'.repeat(80), 'x'.repeat(60)],
])('names the picture of "%s"', (title, name) => {
  expect(exportFileName(title)).toMatch(new RegExp(`^\\d{4}-\\d\\d-\\d\\d_VELMAR_Tesel_${name}$`))
})

test('makes ids that can stand in markup, addresses and file names', () => {
  const ids = Array.from({ length: 200 }, makeId)
  expect(new Set(ids).size).toBe(200)
  for (const id of ids) expect(id).toMatch(/^[0-9a-z]{10}$/)
})

test('writes path numbers short, and never one that is none', () => {
  expect(path`M${1.23456} ${-0.001}L${Number.NaN} ${2}Z`).toBe('M1.23 0L0 2Z')
})
