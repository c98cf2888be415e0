import { U } from '../../engine/equipment.ts'
import { FLOOR } from '../../engine/skeleton.ts'
import { arms, arrow, boxAt, inBothHands, legs, nextTo, type PredefinedExercise } from './exercise.ts'
import { ON_TOES, PH, PL, S, SF, SQ } from './postures.ts'

/** Standing on the right foot, with the left knee lifted. */
const ON_ONE_LEG = { ...S, lD: [90, 91], lI: [15, 100] } as const
/** Arms spread for balance. */
const ARMS_OPEN = { aD: [35, 25], aI: [145, 155] } as const
const BOSU = { t: 'bosu' } as const

export const BALANCE: readonly PredefinedExercise[] = [
  {
    n: 'Sentadilla a una pierna en el cajón',
    cl: ['equ', 'rod'],
    a: [['rodilla', 'D', 'mp']],
    i: { ...S, ...arms(20, 10), lI: [70, 70] },
    f: { ...SQ, t: -42, lD: [2, 84], lI: [-8, -5] },
    it: ({ pieD }) => [{ t: 'e_cajon', x: pieD[0] - 80, p: { alt: 46 } }],
  },
  {
    n: 'A una pierna, ojos abiertos',
    cl: ['equ', 'pie'],
    t: [['30 s por pierna', 'cabeza', 0, -42]],
    i: { ...ON_ONE_LEG, ...ARMS_OPEN },
  },
  {
    n: 'A una pierna, ojos cerrados',
    cl: ['equ', 'pie'],
    t: [['Ojos cerrados · 30 s', 'cabeza', 0, -42]],
    i: { ...ON_ONE_LEG, ...arms(70, -70) },
  },
  {
    n: 'A una pierna sobre Bosu',
    cl: ['equ', 'pie'],
    t: [['30 s por pierna', 'cabeza', 0, -42]],
    i: { ...ON_ONE_LEG, ...ARMS_OPEN, up: 28 },
    it: ({ pieD }) => [{ ...BOSU, x: pieD[0] + 6 }],
  },
  {
    n: 'A dos pies sobre Bosu',
    cl: ['equ', 'pie'],
    i: { ...SQ, t: -62, ...legs(45, 104), up: 30, to: { pieI: nextTo('pieD', -18) } },
    it: ({ pieD }) => [{ ...BOSU, x: pieD[0] - 2 }],
  },
  {
    n: 'A una pierna de puntillas',
    cl: ['equ', 'pie'],
    i: { ...ON_ONE_LEG, ...ARMS_OPEN },
    f: { ...ON_ONE_LEG, ...ARMS_OPEN, t: -93, lD: [87, 103], bones: { pieD: ON_TOES }, up: 2 },
    ar: ({ pieD: [x, y] }) => [arrow([x - 26, y], [x - 26, y - 44])],
  },
  {
    n: 'Mini sentadilla a una pierna sobre Bosu',
    cl: ['equ', 'rod'],
    i: { ...ON_ONE_LEG, ...ARMS_OPEN, up: 28 },
    f: { ...SQ, t: -62, lD: [45, 104], lI: [60, 150], up: 30 },
    it: ({ pieD }) => [{ ...BOSU, x: pieD[0] + 6 }],
  },
  {
    n: 'Bajada del cajón con control',
    cl: ['equ', 'rod'],
    i: { ...SQ, t: -58, h: -66, lD: [16, 108], lI: [50, 54], up: 6 },
    ar: ({ pieI: [x, y] }) => [arrow([x + 34, y - 44], [x + 34, y + 4])],
    it: start => [boxAt(start, 'pieD', -19, 8)],
  },
  {
    n: 'Sentadilla a una pierna asistida',
    cl: ['equ', 'rod'],
    i: { ...S, aD: [40, -10], lI: [70, 70] },
    f: { ...SQ, aI: [60, 10], lI: [5, 50], keep: ['manoD'] },
    it: ({ manoD }) => [{ t: 'e_pared', fx: -1, x: manoD[0] + 7 }],
  },
  {
    n: 'Estrella a una pierna',
    cl: ['equ', 'cad'],
    t: [['Toca 3 direcciones', 'cabeza', 0, -42]],
    i: { ...ON_ONE_LEG, ...ARMS_OPEN },
    f: { ...SQ, ...arms(10, 0), lD: [35, 104], lI: [128, 150] },
  },
  {
    n: 'Avión a una pierna',
    cl: ['equ', 'cad'],
    i: { ...ON_ONE_LEG, ...ARMS_OPEN },
    f: { ...S, t: -6, h: -25, aD: [156, 158], aI: [194, 192], lD: [75, 92], lI: [178, 178] },
  },
  {
    n: 'Rodilla arriba parado',
    cl: ['equ', 'cad'],
    t: [['3 s arriba', 'cabeza', 0, -42]],
    i: { ...S, aD: [50, -40], aI: [120, 40], lD: [90, 91], lI: [-4, 92] },
  },
  {
    n: 'Patada atrás a una pierna',
    cl: ['equ', 'cad'],
    i: { ...ON_ONE_LEG, ...arms(125, 50) },
    f: { ...S, t: -78, ...arms(125, 50), lD: [88, 92], lI: [135, 138] },
  },
  {
    n: 'Caminar talón-punta',
    cl: ['equ', 'cad'],
    an: 'cadera',
    i: { ...S, ...ARMS_OPEN, lD: [88, 91], lI: [100, 128] },
    f: { ...S, ...ARMS_OPEN, lD: [97, 96], lI: [84, 83] },
    ar: ({ pieD: [x, y] }) => [arrow([x + 50, y], [x + 94, y])],
  },
  {
    n: 'Postura del árbol',
    v: 'frente',
    cl: ['equ', 'cad'],
    t: [['30 s por pierna', 'cabeza', 0, -42]],
    i: {
      ...SF,
      aD: [70, -40],
      aI: [110, -140],
      lD: [150, 30],
      lI: [95, 93],
      to: { pieD: nextTo('rodillaI', -7, -22) },
    },
  },
  {
    n: 'Plancha con elevación de brazo',
    cl: ['equ', 'core'],
    an: 'manoD',
    i: PH,
    f: { ...PH, aI: [-16, -16] },
  },
  {
    n: 'Plancha con elevación de pierna',
    cl: ['equ', 'core'],
    an: 'manoD',
    i: PL,
    f: { ...PL, lD: [192, 192] },
  },
  {
    n: 'Sentado en fitball con un pie en el aire',
    cl: ['equ', 'core'],
    t: [['20 s por pierna', 'cabeza', 0, -42]],
    i: { ...S, ...ARMS_OPEN, lD: [40, 100], lI: [18, 12], at: ['cadera', 200, FLOOR - 65 * U - 13] },
    it: [{ t: 'e_fitball', p: { diam: 65 } }],
  },
  {
    n: 'Plancha con toques de hombro',
    cl: ['equ', 'hom'],
    an: 'manoD',
    i: PH,
    f: { ...PH, aI: [125, -30], to: { manoI: nextTo('hombroD', 4, 14) } },
    ar: ({ manoI: [x, y] }) => [arrow([x + 24, y], [x + 30, y - 44], [x + 44, y - 20])],
  },
  {
    n: 'Plancha con manos sobre fitball',
    cl: ['equ', 'hom'],
    i: { ...PH, t: -39, h: -42, ...legs(141, 141), at: ['manoD', 250, FLOOR - 45 * U - 4] },
    it: ({ manoD }) => [{ t: 'e_fitball', x: manoD[0], p: { diam: 45 } }],
  },
  {
    n: 'A una pierna, lanzar y recibir balón',
    cl: ['equ', 'cue'],
    i: { ...ON_ONE_LEG, ...arms(95, -30) },
    f: { ...ON_ONE_LEG, ...arms(-4, -6) },
    it: [inBothHands('futbol')],
    ar: ({ cuello: [x, y] }) => [
      arrow([x + 102, y - 16], [x + 146, y - 16]),
      arrow([x + 146, y + 8], [x + 102, y + 8]),
    ],
  },
  {
    n: 'A una pierna, balón alrededor de la cintura',
    cl: ['equ', 'cue'],
    i: { ...ON_ONE_LEG, ...arms(70, 20) },
    f: { ...ON_ONE_LEG, ...arms(120, 130) },
    it: [inBothHands('balon')],
    ar: ({ manoD: [x, y], cadera }) => [
      arrow([x - 8, y + 28], [2 * cadera[0] - x + 10, y + 34], [cadera[0], y + 62]),
    ],
  },
  {
    n: 'A una pierna, tocar conos',
    cl: ['equ', 'cue'],
    t: [['Toca los conos', 'cabeza', 0, -42]],
    i: { ...S, t: -80, ...ARMS_OPEN, lD: [72, 100], lI: [40, 55] },
    f: { ...S, t: -62, ...ARMS_OPEN, lD: [60, 102], lI: [130, 140] },
    it: ({ pieI, cadera }) => [
      { t: 'cono', x: pieI[0] + 4 },
      { t: 'cono', x: 2 * cadera[0] - pieI[0] - 4 },
    ],
  },
]
