import { arms, by, floorBy, inBoth, legs, type PredefinedExercise } from './exercise.ts'
import { HK, PH, Q, S, SF } from './postures.ts'

/** Hands on the hips, from the front. */
const AKIMBO = { aD: [130, 55], aI: [50, 125] } as const

export const MOBILITY: readonly PredefinedExercise[] = [
  {
    n: 'Círculos de brazos',
    v: 'frente',
    cl: ['mov', 'hom'],
    i: { ...SF, aD: [168, 168], aI: [12, 12] },
    f: { ...SF, aD: [-168, -168], aI: [-12, -12] },
  },
  {
    n: 'Apertura de cadera de pie',
    v: 'frente',
    cl: ['mov', 'cad'],
    i: { ...SF, ...AKIMBO, lD: [40, 105], lI: [97, 97], an: 'pieI' },
    f: { ...SF, ...AKIMBO, lD: [175, 85], lI: [97, 97], an: 'pieI' },
  },
  {
    n: 'Gato-camello',
    cl: ['mov', 'esp'],
    an: 'manoD',
    i: { ...Q, h: -70 },
    f: { ...Q, h: 40 },
    ar: ({ cadera: [x, y], cuello: [x2, y2] }) => [
      { x1: x - 6, y1: y - 20, x2: x2 - 6, y2: y2 - 24, xc: (x + x2) / 2 - 10, yc: y - 80 },
    ],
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
    i: { ...HK, to: { manoD: by('rodillaD', -8, -8), manoI: by('rodillaD', -4, -8) } },
    f: {
      ...HK,
      t: -82,
      lD: [4, 112],
      lI: [110, 197],
      at: start => ['rodillaI', ...start.rodillaI],
      keep: ['pieD'],
      to: { manoD: by('rodillaD', -8, -8), manoI: by('rodillaD', -4, -8) },
    },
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
    i: { ...SF, ...AKIMBO, lD: [60, 62], lI: [97, 97] },
    f: { ...SF, ...AKIMBO, t: -86, lD: [142, 142], lI: [97, 97] },
  },
  {
    n: 'Sentadilla profunda de movilidad',
    cl: ['mov', 'cad'],
    i: { ...S },
    f: { ...S, t: -58, h: -75, ...arms(60, -30), ...legs(-20, 106) },
  },
  {
    n: 'Zancada con giro y brazo arriba',
    cl: ['mov', 'cue'],
    i: {
      ...PH,
      t: -22,
      lD: [-30, 95],
      lI: [155, 160],
      to: { manoD: floorBy('cuello'), manoI: floorBy('cuello', 6) },
    },
    f: {
      ...PH,
      t: -22,
      h: -50,
      aD: [-92, -90],
      lD: [-30, 95],
      lI: [155, 160],
      to: { manoI: floorBy('cuello', 6) },
    },
  },
  {
    n: 'Pasos de hombro con pica',
    cl: ['mov', 'hom'],
    r: ['manoD'],
    i: { ...S, ...arms(68, 66) },
    f: { ...S, ...arms(-104, -104) },
    it: [inBoth('pica')],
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
    i: { ...SF, aD: [-110, -75], lD: [104, 100], lI: [76, 80] },
    f: { ...SF, t: -65, h: -55, aD: [-70, -30], aI: [95, 90], lD: [104, 100], lI: [76, 80] },
  },
]
