import { expect, test } from 'vitest'
import { groupsBy, searchCards } from './browse.ts'
import { preAll } from './predefined.ts'

const cards = preAll()

test('106 exercises, each in its type and zone', () => {
  const counts = (axis: 't' | 'z') => groupsBy(axis, cards).map(({ label, cards }) => [label, cards.length])
  expect(cards).toHaveLength(106)
  expect(counts('t')).toEqual([
    ['Movilidad', 12],
    ['Estiramientos', 13],
    ['Fuerza', 38],
    ['Potencia', 5],
    ['Pliometría', 14],
    ['Equilibrio', 24],
  ])
  expect(counts('z')).toEqual([
    ['Tren inferior', 62],
    ['Core', 14],
    ['Tren superior', 24],
    ['Cuerpo completo', 6],
  ])
})

test.each([
  ['plancha', 8],
  ['hombro', 13],
  ['sentadilla bulgara', 1],
])('"%s" finds %i', (text, found) => {
  expect(searchCards(text, cards)).toHaveLength(found)
})
