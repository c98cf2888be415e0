import { expect, test } from 'vitest'
import { topCategories } from './catalogues.ts'

test('top categories are distinct and in order', () => {
  expect(topCategories(['Juego aéreo › Centros', 'Bajo palos', 'Juego aéreo', ' › x'])).toEqual([
    'Juego aéreo',
    'Bajo palos',
  ])
})
