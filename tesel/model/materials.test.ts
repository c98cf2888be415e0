import { expect, test } from 'vitest'
import { MATERIALS, materialInfo } from './materials.ts'

test('there are thirty different materials, and all but the footballs can be coloured', () => {
  const kinds = Object.entries(MATERIALS)
  expect(kinds).toHaveLength(30)
  expect(new Set(kinds.map(([, { d }]) => String(d('#123456')))).size).toBe(30)
  const fixedColour = kinds.filter(([, { d }]) => String(d('#123456')) === String(d('#654321')))
  expect(fixedColour.map(([kind]) => kind)).toEqual(['ball', 'balls'])
})

test('a colour that contains markup is escaped', () => {
  for (const { d } of Object.values(MATERIALS)) expect(String(d('"/><script>'))).not.toContain('<script>')
})

test('a name that every object has, such as "constructor", is no material', () => {
  expect(materialInfo('constructor')).toBeUndefined()
})
