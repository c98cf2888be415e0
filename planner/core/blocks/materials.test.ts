import { expect, test } from 'vitest'
import { allMaterials, fieldMaterials, findMaterial, physicalMaterials } from './materials.ts'

test('every material has an icon; two share one only if they are the same thing under two names', () => {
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
])('material "%s" has the catalogue entry %s', (name, entry) => expect(findMaterial(name)?.name).toBe(entry))
