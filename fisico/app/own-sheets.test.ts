import { beforeEach, expect, test, vi } from 'vitest'
import { blank } from '../engine/sheet.ts'
import { dayText, deleteOwnSheet, duplicateOwnSheet, lib, ownSheet, putOwnSheet } from './own-sheets.ts'

const stored = new Map<string, string>()
let full = false

beforeEach(() => {
  stored.clear()
  full = false
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem(key: string, value: string) {
      if (full) throw new DOMException('full', 'QuotaExceededError')
      stored.set(key, value)
    },
  })
})

const names = () => lib().map(entry => (entry as { nombre?: string } | null)?.nombre)
const sheet = (nombre: string) => ({ ...blank(), nombre })

test('the latest sheet comes first, and one that is saved again keeps its place', () => {
  const [plank, squat] = [sheet('Plancha'), sheet('Sentadilla')]
  putOwnSheet(plank)
  putOwnSheet(squat)
  putOwnSheet({
    ...plank,
    nombre: 'Plancha alta',
    vcache: { lado: { frames: plank.frames, dir: 1, places: {}, held: [], conv: '' } },
  })
  expect(names()).toEqual(['Sentadilla', 'Plancha alta'])
  expect(ownSheet(plank.id)).toMatchObject({ nombre: 'Plancha alta' })
  expect(stored.get('velmar-fisico-lib')).not.toContain('vcache')
})

test('a copy gets a name and an id of its own; deleting takes the one sheet', () => {
  const plank = { ...sheet('Plancha'), fecha: '5/3/2025' }
  putOwnSheet(plank)
  duplicateOwnSheet(plank)
  expect(names()).toEqual(['Plancha (copia)', 'Plancha'])
  const [copy] = lib() as (typeof plank)[]
  expect(copy!.id).not.toBe(plank.id)
  expect(copy!.fecha).toBe('5/3/2025')
  deleteOwnSheet(plank.id)
  expect(names()).toEqual(['Plancha (copia)'])
})

test('entries that are no sheets are kept and never in the way', () => {
  stored.set('velmar-fisico-lib', JSON.stringify([null, 'texto', { id: 'x' }]))
  expect(ownSheet('x')).toBeNull()
  putOwnSheet(sheet('Plancha'))
  deleteOwnSheet('nadie')
  expect(lib()).toHaveLength(4)
  stored.set('velmar-fisico-lib', '{"no":"una lista"}')
  expect(lib()).toEqual([])
})

test('a full device is told, and keeps what it has', () => {
  putOwnSheet(sheet('Plancha'))
  full = true
  expect([
    putOwnSheet(sheet('Otra')),
    duplicateOwnSheet(sheet('Otra')),
    deleteOwnSheet((lib()[0] as { id: string }).id),
  ]).toEqual([false, false, false])
  expect(names()).toEqual(['Plancha'])
})

test('days are written without leading zeros', () => {
  expect(dayText(new Date(2025, 2, 5))).toBe('5/3/2025')
})
