import { expect, test } from 'vitest'
import { allMaterials, fieldMaterials, findMaterial, physicalMaterials } from './materials.ts'

test('every material has a picture; only the same thing under two names shares one', () => {
  expect([fieldMaterials.length, physicalMaterials.length, allMaterials.length]).toEqual([29, 30, 52])
  expect(new Set(allMaterials.map(material => material.icon)).size).toBe(47)
})

test.each([
  [' Picas verticales', 'Pica vertical'],
  ['CONOS', 'Conos'],
  ['Goma larga', 'Goma larga'],
  ['Cuerdas', 'Cuerda / comba'],
  ['Cuerda', undefined],
  ['constructor', undefined],
])('a block with "%s" uses the entry %s', (name, entry) => expect(findMaterial(name)?.name).toBe(entry))
