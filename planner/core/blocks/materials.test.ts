import { expect, test } from 'vitest'
import { allMaterials, findMaterial } from './materials.ts'

test('every material has a picture; only the same thing under two names shares one', () => {
  expect(new Set(allMaterials.map(material => material.icon)).size).toBe(allMaterials.length - SAME)
})

/** A ball, a cone, a pole, a rope and a long band have another name among the physical materials. */
const SAME = 5

test.each([
  [' Picas verticales', 'Pica vertical'],
  ['CONOS', 'Conos'],
  ['Goma larga', 'Goma larga'],
  ['Cuerdas', 'Cuerda / comba'],
  ['Cuerda', undefined],
  ['constructor', undefined],
])('a block with "%s" uses the entry %s', (name, entry) => expect(findMaterial(name)?.name).toBe(entry))
