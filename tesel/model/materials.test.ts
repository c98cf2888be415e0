import { expect, test } from 'vitest'
import { MATERIALS, materialInfo } from './materials.ts'

test('draws thirty different pieces, all of which but the balls take a colour', () => {
  const kinds = Object.entries(MATERIALS)
  expect(kinds).toHaveLength(30)
  expect(new Set(kinds.map(([, { d }]) => String(d('#123456')))).size).toBe(30)
  const fixedColour = kinds.filter(([, { d }]) => String(d('#123456')) === String(d('#654321')))
  expect(fixedColour.map(([kind]) => kind)).toEqual(['ball', 'balls'])
})

test('a colour that contains markup is escaped', () => {
  for (const { d } of Object.values(MATERIALS)) expect(String(d('"/><script>'))).not.toContain('<script>')
})

test('knows no material by a name that every object has', () => {
  expect(materialInfo('constructor')).toBeUndefined()
})
