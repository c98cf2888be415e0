import { expect, test } from 'vitest'
import { readBoard } from './boards.ts'
import { PeopleIndex } from './people.ts'
import { placeWords } from './places.ts'
import { setupText } from './setup-text.ts'
import { line, material, token } from './test-boards.ts'

function setupOf(items: readonly unknown[], view = 'area'): string {
  const board = readBoard({ view, items })
  return setupText(board, PeopleIndex.of([board]))
}

test.each([
  [0, -0.5, 'goal', 'detrás de la portería'],
  [0.5, -0.4, 'goal', 'en el centro de la portería'],
  [-4, 1, 'goal', 'en la portería, junto al palo izquierdo'],
  [9.16, 5.5, 'goal', 'en el área pequeña, a la derecha'],
  [20.16, 16.5, 'goal', 'dentro del área, a la derecha'],
  [-21, 10, 'goal', 'fuera del área, a la izquierda'],
  [2, 26, 'goal', 'en la frontal del área, en el centro'],
  [21, 20, 'goal', 'lejos de la portería, a la derecha'],
  [0, 11, 'libre', 'en el centro'],
  [-30, -5, 'libre', 'en la parte de arriba, a la izquierda'],
  [0, 30, 'libre', 'en la parte de abajo'],
] as const)('names the place at %d, %d', (x, y, view, words) => {
  expect(placeWords({ x, y }, view)).toBe(words)
})

const keeper = token('gk', 'POR', 0, 1)
const KEEPER = 'El portero (POR) en el centro de la portería.'
const thrower = token('aux', 'LAN', 0, 11)
const THROWER = 'El lanzador (LAN) dentro del área, en el centro'
const rivals = [token('rv', '', -5, 12), token('rv', '', 5, 12)]
const RIVALS = 'Dos rivales dentro del área, uno a cada lado'
const cones = [material('cone', -8, 3), material('cone', -2.54, 3)] as const

test.each<[string, readonly unknown[], string]>([
  ['an empty board', [{ t: 'zone', x: 0, y: 3, name: ' ' }, material('goal', 0, 3)], ''],
  [
    'the goalkeeper first',
    [thrower, material('cone', 3.2, 11), keeper],
    `${KEEPER} ${THROWER}, a la izquierda de un cono.`,
  ],
  [
    'a material out of reach',
    [thrower, material('hurdle', 3.3, 11)],
    `${THROWER}. Una valla dentro del área, a la derecha.`,
  ],
  [
    'who has the ball',
    [token('pl', 'J1', 0, 11, { ball: true }), token('pl', '', 0, 20)],
    'El jugador con balón (J1) dentro del área, en el centro. El compañero en la frontal del área, en el centro.',
  ],
  [
    'two materials around',
    [thrower, material('cone', 1, 11), material('cone', -1, 11)],
    `${THROWER}, entre dos conos.`,
  ],
  [
    'three in a row',
    [thrower, ...[-1, 1, 2].map(x => material('ring', x, 11))],
    `${THROWER}, junto a tres aros.`,
  ],
  [
    'three around',
    [thrower, material('ring', -2, 10), material('ring', 2, 10), material('ring', 0, 13)],
    `${THROWER}, rodeado de tres aros.`,
  ],
  [
    'several kinds around',
    [token('co', '', -8, 12, { num: 'ep' }), material('balls', -7, 12), material('ring', -8, 14)],
    'El entrenador de porteros dentro del área, a la izquierda de una bolsa de balones y delante de un aro.',
  ],
  [
    'a row that the goalkeeper faces',
    [keeper, token('pl', '', -6, 12), token('pl', '', 0, 12.5), token('pl', '', 6, 12)],
    `${KEEPER} Tres compañeros colocados en fila, frente a POR.`,
  ],
  [
    'a column with one material',
    [token('pl', 'B', 8, 12), token('pl', 'A', 8, 8), material('ring', 8, 7)],
    'Dos compañeros (A y B) colocados en columna, dentro del área, a la derecha: A, detrás de un aro; B, sin material al lado.',
  ],
  [
    'someone between a pair',
    [...rivals, token('pl', '', 0, 8, { rot: -90 })],
    `${RIVALS}. Entre los dos está el compañero, dentro del área.`,
  ],
  [
    'someone facing a pair',
    [...rivals, token('pl', '', 0, 8, { rot: 90 })],
    `${RIVALS}. Frente a ellos está el compañero, dentro del área.`,
  ],
  ['a goalkeeper on his own, even between a pair', [...rivals, keeper], `${KEEPER} ${RIVALS}.`],
  [
    'a pair outside its cones',
    [...rivals, material('cone', -4, 12), material('cone', 4, 12)],
    `${RIVALS}, cada uno por fuera de un cono.`,
  ],
  [
    'a pair with one cone',
    [...rivals, material('cone', 5, 13)],
    `${RIVALS}. El rival 2, delante de un cono.`,
  ],
  [
    'a route',
    [
      token('gk', '', 6, 4, { pg: 'g', ps: 2 }),
      token('gk', '', 0, 1, { pg: 'g', ps: 1 }),
      material('hurdle', 5, 4),
    ],
    'El portero empieza en el centro de la portería. En el recorrido del portero hay una valla.',
  ],
  [
    'copies without the label that they share',
    [keeper, { ...thrower, x: -6 }, { ...thrower, id: 'copy', x: 6 }],
    `${KEEPER} Dos lanzadores dentro del área, uno a cada lado.`,
  ],
  [
    'a name that turns "y" into "e"',
    [keeper, token('aux', 'Unai', -6, 11), token('aux', 'Iker', 6, 11)],
    `${KEEPER} Dos lanzadores dentro del área, uno a cada lado (Unai a la izquierda e Iker a la derecha).`,
  ],
  [
    'loose materials',
    [cones[0], material('cone', 8, 3)],
    'Dos conos en el área pequeña, a la izquierda y a la derecha.',
  ],
  [
    'measures and zones',
    [
      keeper,
      ...cones,
      { t: 'zone', x: 0, y: 3, name: 'A' },
      line('dim', ...cones),
      line('dim', keeper, cones[0]),
      line('dim', keeper, keeper, { y2: 6 }),
    ],
    `${KEEPER} Dos conos en el área pequeña, a la izquierda. Separación entre conos: 5,5 m. Entre POR y el cono hay 8,2 m. ` +
      'Medida de 5 m en el área pequeña, en el centro. Zona «A» en el área pequeña, en el centro.',
  ],
])('describes %s', (_, items, text) => {
  expect(setupOf(items)).toBe(text)
})

test.each<[readonly unknown[], string]>([
  [[], 'en el centro del campo.'],
  [[material('cone', 6, 11)], 'a la izquierda de un cono.'],
  [[token('pl', 'J1', 0, 14)], 'frente al compañero (J1).'],
  [[token('pl', 'J1', 2, 8.1)], 'más abajo que el compañero (J1).'],
  [
    [token('pl', 'J1', 0, 14), token('pl', 'J2', 5, 14)],
    'frente a J1. Dos compañeros (J1 y J2, de izquierda a derecha) colocados en fila, frente a él.',
  ],
])('places a person in the middle of a free field by what else is there (%#)', (items, text) => {
  expect(setupOf([token('gk', 'POR', 0, 11), ...items], 'libre')).toBe(`El portero (POR) ${text}`)
})
