import { expect, test } from 'vitest'
import { topCategories } from './catalogues.ts'

test('top categories are listed once each, in the order of the entries', () => {
  expect(topCategories(['Juego aéreo › Centros', 'Bajo palos', 'Juego aéreo', ' › x'])).toEqual([
    'Juego aéreo',
    'Bajo palos',
  ])
})
