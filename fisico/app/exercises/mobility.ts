import { middle } from '../../engine/points.ts'
import { arms, arrow, inBothHands, legs, nextTo, type PredefinedExercise } from './exercise.ts'
import { AKIMBO, HK, PH, Q, S, SF } from './postures.ts'

/** Both hands rest on the front knee. */
const ON_KNEE = { manoD: nextTo('rodillaD', -14, -8), manoI: nextTo('rodillaD', -12, -8) }

/** Two arrows that go round a point: clockwise if `turn` is 1, else anticlockwise. */
function circle(x: number, y: number, turn: 1 | -1) {
  const half = (side: 1 | -1) =>
    arrow(
      [x - 22 * side, y - 6 * side * turn],
      [x + 22 * side, y - 6 * side * turn],
      [x, y - 54 * side * turn],
    )
  return [half(1), half(-1)]
}

export const MOBILITY: readonly PredefinedExercise[] = [
  {
    n: 'Círculos de brazos',
    v: 'frente',
    cl: ['mov', 'hom'],
    i: { ...SF, aD: [168, 168], aI: [12, 12] },
    f: { ...SF, aD: [-168, -168], aI: [-12, -12] },
    ar: ({ manoD, manoI, cuello: [, y] }) => [circle(manoD[0], y, -1), circle(manoI[0], y, 1)].flat(),
  },
  {
    n: 'Apertura de cadera de pie',
    v: 'frente',
    cl: ['mov', 'cad'],
    i: { ...SF, ...AKIMBO, lD: [40, 105], lI: [94, 94], an: 'pieI' },
    f: { ...SF, ...AKIMBO, lD: [175, 85], lI: [97, 97], an: 'pieI' },
  },
  {
    n: 'Gato-camello',
    cl: ['mov', 'esp'],
    an: 'manoD',
    i: { ...Q, h: -70 },
    f: { ...Q, h: 40 },
    ar: ({ cadera, cuello }) => {
      const [x, y] = middle(cadera, cuello)
      return [arrow([x, y - 16], [x, y - 56])]
    },
  },
  {
    n: 'Apertura torácica a gatas',
    cl: ['mov', 'esp'],
    an: 'manoD',
    i: { ...Q },
    f: { ...Q, h: -60, aI: [-82, -86] },
  },
  {
    n: 'Movilidad de tobillo',
    cl: ['mov', 'pie'],
    i: { ...HK, t: -84, lD: [0, 90], to: ON_KNEE },
    f: {
      ...HK,
      t: -76,
      lD: [8, 116],
      lI: [113, 197],
      at: start => ['rodillaI', ...start.rodillaI],
      keep: ['pieD'],
      to: ON_KNEE,
    },
    ar: ({ rodillaD: [x, y] }) => [arrow([x + 32, y + 2], [x + 68, y + 2])],
  },
  {
    n: 'Balanceo de pierna adelante y atrás',
    cl: ['mov', 'cad'],
    an: 'pieI',
    r: ['pieD'],
    i: { ...S, aD: [40, 20], aI: [120, 100], lD: [125, 135], lI: [91, 90] },
    f: { ...S, t: -94, aD: [125, 110], aI: [50, 20], lD: [28, 22], lI: [91, 90] },
  },
  {
    n: 'Balanceo lateral de pierna',
    v: 'frente',
    cl: ['mov', 'cad'],
    an: 'pieI',
    i: { ...SF, ...AKIMBO, lD: [60, 62], lI: [94, 94] },
    f: { ...SF, ...AKIMBO, t: -86, lD: [142, 142], lI: [94, 94] },
  },
  {
    n: 'Sentadilla profunda de movilidad',
    cl: ['mov', 'cad'],
    i: { ...S },
    f: { ...S, t: -52, h: -70, ...arms(52, -24), ...legs(-20, 106) },
  },
  {
    n: 'Zancada con giro y brazo arriba',
    cl: ['mov', 'cue'],
    i: {
      ...PH,
      t: -22,
      lD: [-11, 96],
      lI: [162, 165],
      to: { manoD: nextTo('pieD', 14, 1), manoI: nextTo('pieD', 22, 1) },
    },
    f: {
      ...PH,
      t: -22,
      h: -50,
      aD: [-92, -90],
      lD: [-11, 96],
      lI: [162, 165],
      to: { manoI: nextTo('pieD', 22, 1) },
    },
  },
  {
    n: 'Pasos de hombro con pica',
    cl: ['mov', 'hom'],
    r: ['manoD'],
    i: { ...S, ...arms(34, 32) },
    f: { ...S, ...arms(-138, -140) },
    it: [inBothHands('pica')],
  },
  {
    n: 'Perro boca abajo a cobra',
    cl: ['mov', 'esp'],
    an: 'manoD',
    i: { t: 40, h: 50, ...arms(46, 46), ...legs(118, 118) },
    f: { t: -55, h: -75, ...arms(90, 90), ...legs(181, 182) },
  },
  {
    n: 'Inclinación lateral de tronco',
    v: 'frente',
    cl: ['mov', 'core'],
    i: { ...SF, aD: [-110, -75], lD: [100, 100], lI: [80, 80] },
    f: { ...SF, t: -72, h: -58, aD: [-76, -32], aI: [95, 90], lD: [90, 90], lI: [69, 69] },
  },
]
