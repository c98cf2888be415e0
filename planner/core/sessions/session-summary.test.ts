import { expect, test } from 'vitest'
import { type Block, newBlock } from '../blocks/block.ts'
import { formatDateDMY } from '../time/dates.ts'
import { buildSessionSummary, normalizeSessionSummary } from './session-summary.ts'

const BLOCKS: Block[] = [
  {
    ...newBlock('calentamiento', 10),
    gk: 1,
    cats: ['Juego aéreo › Centros'],
    mats: [{ name: 'Conos', e: '', n: 3 }],
  },
  { ...newBlock('calentamiento', 15), gk: 3, cats: ['Juego aéreo'], cx: true },
  {
    ...newBlock('fisico', 20),
    cx: true,
    aux: 2,
    cats: ['Bajo palos'],
    mats: [
      { name: 'Conos', e: '', n: 5 },
      { name: 'Balones', e: '' },
    ],
  },
]

test('a summary is computed from the blocks', () => {
  const summary = buildSessionSummary(BLOCKS, { date: '2026-03-05' }, { fdate: formatDateDMY, now: 7 })
  expect(summary).toEqual({
    cx: 1,
    title: '',
    name: 'Entrenamiento 05/03/2026',
    team: '',
    ses: '',
    mes: '',
    date: '2026-03-05',
    savedAt: 7,
    count: 3,
    total: 45,
    gk: 3,
    aux: 2,
    cats: ['Juego aéreo', 'Bajo palos'],
    types: { calentamiento: 2, principal: 0, calma: 0, fisico: 1 },
    mats: 2,
    matl: { Conos: 5, Balones: 1 },
    tmin: { calentamiento: 25, principal: 0, calma: 0, fisico: 20 },
  })
})

test('a session without blocks counts 0 in each part, and leaves physical preparation out', () => {
  const parts = { calentamiento: 0, principal: 0, calma: 0 }
  expect(buildSessionSummary([], {}, { newx: true })).toMatchObject({
    ...{ name: 'Entrenamiento ', count: 0, total: 0, gk: 0, mats: 0, extra: true },
    ...{ types: parts, tmin: parts },
  })
})

test('a material may have any name', () => {
  const mats = ['__proto__', 'constructor'].map(name => ({ name, e: '', n: 2 }))
  const { matl } = buildSessionSummary([{ ...newBlock('calma'), mats }], {})
  expect(JSON.stringify(matl)).toBe('{"__proto__":2,"constructor":2}')
  expect(JSON.stringify(normalizeSessionSummary(JSON.parse(JSON.stringify({ matl }))).matl)).toBe(
    JSON.stringify(matl),
  )
})

test('a stored summary keeps fields that this version does not know; missing figures stay undefined', () => {
  const summary = normalizeSessionSummary({ name: 'Lunes', hand: 1, later: 'x', ccol: 'url(x)', total: '40' })
  expect(summary).toMatchObject({ name: 'Lunes', hand: 1, later: 'x', ccol: '', total: 40, fav: false })
  expect(summary.cx).toBeUndefined()
  expect(summary.tmin).toBeUndefined()
})
