import { expect, test } from 'vitest'
import {
  isCurvedKind,
  LINE_GROUPS,
  lineKindInfo,
  lineKindLongName,
  tokenKindInfo,
  tokenKindName,
} from './catalog.ts'
import { keeperActionIconSvg, keeperActionShapes } from './keeper-actions.ts'

test('finds line kinds; an unknown line counts as a pass, an unknown person as a team-mate', () => {
  expect(lineKindInfo('lob').n).toBe('Aéreo')
  expect(lineKindInfo('dim').n).toBe('Medida')
  for (const unknown of ['', 'teleport', 'constructor', '__proto__']) {
    expect(lineKindInfo(unknown).n).toBe('Pase raso')
    expect(lineKindLongName(unknown)).toBe('')
    expect(isCurvedKind(unknown)).toBe(false)
    expect(tokenKindInfo(unknown).n).toBe('Compañero')
  }
  expect(lineKindLongName('run')).toBe('Movimiento sin balón')
  expect(['lob', 'gkick', 'hthrow', 'pass'].map(isCurvedKind)).toEqual([true, true, true, false])
  expect(LINE_GROUPS).toEqual([
    'Portero',
    'Balón con el pie',
    'Balón con la mano',
    'Golpeo y rival',
    'Jugadores',
  ])
})

test('a kind of person has a name, and so has a preset', () => {
  expect(['gk', 'gkr', 'cog'].map(tokenKindName)).toEqual(['Portero', 'Portero rival', 'Ent. porteros'])
})

test('a goalkeeper action is drawn around the given point, an unknown one not at all', () => {
  expect(keeperActionShapes('catch', 10, 5, 24, 'red')[0]).toMatchObject({ tf: { x: -2, y: -7, s: 0.5 } })
  expect(keeperActionShapes('toString', 0, 0, 1, 'red')).toEqual([])
  expect(String(keeperActionIconSvg('nothing', 24))).toBe('')
})
