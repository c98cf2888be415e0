import { FLOOR, type FullPose, type Joint } from '../../engine/skeleton.ts'
import { arms, arrow, boxAt, held, inBothHands, legs, nextTo, type PredefinedExercise } from './exercise.ts'
import { BAR, CO, LF, ON_TOES, PH, S, SF, SQ, ZA } from './postures.ts'

/** Arms with both hands on the hips, and with both on a bar behind the neck. */
const ON_HIPS = arms(125, 50)
const ON_BAR = { ...arms(110, -60), to: { manoD: nextTo('cuello', -4, -2), manoI: nextTo('cuello', -4, -2) } }

/** Bent forwards, with the left hand on the left knee. */
const HINGE = {
  ...S,
  t: -8,
  h: -18,
  aI: [150, 80],
  ...legs(58, 86),
  to: { manoI: nextTo('rodillaI', 2, -6) },
} as const

/** How far a lying foot reaches below its ankle, with half the thickness of its line. */
const TOES = 21

const stays = (joint: Joint) => (start: FullPose) => [joint, ...start[joint]] as const

/** Strength of legs and hips. */
export const STRENGTH: readonly PredefinedExercise[] = [
  { n: 'Sentadilla', cl: ['fue', 'rod'], a: [['rodilla', 'D', 'mp']], i: S, f: SQ },
  {
    n: 'Sentadilla goblet',
    cl: ['fue', 'rod'],
    i: { ...S, ...arms(72, -62) },
    f: { ...SQ, t: -52, ...arms(86, -46) },
    it: [inBothHands('kettlebell')],
  },
  {
    n: 'Sentadilla con barra',
    cl: ['fue', 'rod'],
    i: { ...S, ...ON_BAR },
    f: { ...SQ, t: -45, ...ON_BAR },
    it: [held('barra', 'cuello', { ao: [-4, -2], z: 'back' })],
  },
  {
    n: 'Sentadilla sumo',
    v: 'frente',
    cl: ['fue', 'cad'],
    i: { ...SF, aD: [88, 66], aI: [92, 114], lD: [111, 110], lI: [69, 70] },
    f: { ...SF, aD: [88, 66], aI: [92, 114], lD: [148, 82], lI: [32, 98] },
    it: [inBothHands('kettlebell')],
  },
  {
    n: 'Sentadilla sin material de frente',
    v: 'frente',
    cl: ['fue', 'rod'],
    i: { ...SF, lD: [102, 102], lI: [78, 78] },
    f: {
      ...SF,
      aD: [110, -25],
      aI: [70, -155],
      lD: [158, 86],
      lI: [22, 94],
      bones: { rodillaD: 0.52, rodillaI: 0.52 },
    },
  },
  {
    n: 'Sentadilla isométrica en la pared',
    cl: ['fue', 'rod'],
    a: [['rodilla', 'D', 'mp']],
    t: [['30-45 s', 'cabeza', 0, -42]],
    i: { ...S, ...arms(75, 20), ...legs(0, 90) },
    it: ({ cadera }) => [{ t: 'e_pared', x: cadera[0] - 13 }],
  },
  {
    n: 'Peso muerto con barra',
    cl: ['fue', 'cad'],
    i: {
      ...S,
      t: -24,
      h: -35,
      ...legs(12, 98),
      to: { manoD: nextTo('pieD', 9, -20), manoI: nextTo('pieD', 9, -20) },
    },
    f: { ...S, to: { manoD: nextTo('cadera', 12, -3), manoI: nextTo('cadera', 12, -3) } },
    it: [inBothHands('barra', { z: 'back' })],
  },
  {
    n: 'Peso muerto rumano',
    cl: ['fue', 'cad'],
    a: [['cadera', 'D', 'tm']],
    i: { ...S, aD: [84, 80] },
    f: { ...S, t: -18, h: -25, ...arms(92, 90), ...legs(58, 86) },
    it: [held('mancuerna')],
  },
  {
    n: 'Peso muerto a una pierna',
    cl: ['equ', 'cad'],
    i: { ...S, ...arms(80, 80), lI: [93, 100] },
    f: { ...S, t: -8, h: -20, ...arms(90, 90), lD: [70, 93], lI: [176, 176] },
    it: [inBothHands('kettlebell')],
  },
  {
    n: 'Zancada atrás',
    cl: ['fue', 'rod'],
    a: [['rodilla', 'D', 'mp']],
    i: { ...S, ...ON_HIPS },
    f: { ...ZA, ...ON_HIPS, lD: [3, 93] },
  },
  {
    n: 'Zancada con mancuernas',
    cl: ['fue', 'rod'],
    i: { ...S, aD: [88, 86], aI: [96, 94] },
    f: { ...ZA, aD: [88, 86], aI: [96, 94] },
    it: [held('mancuerna'), held('mancuerna', 'manoI')],
  },
  {
    n: 'Zancada lateral',
    v: 'frente',
    cl: ['fue', 'cad'],
    an: 'pieI',
    i: SF,
    f: { ...LF, aD: [70, -40], aI: [110, -140] },
  },
  {
    n: 'Sentadilla búlgara',
    cl: ['fue', 'rod'],
    a: [['rodilla', 'D', 'mp']],
    i: { ...S, t: -85, ...ON_HIPS, lD: [78, 96], lI: [115, 170] },
    f: { ...S, t: -80, ...ON_HIPS, lD: [8, 98], lI: [90, 220], to: { pieI: nextTo('pieD', -81, -40) } },
    it: start => [boxAt(start, 'pieI', -22, TOES)],
  },
  {
    n: 'Subida al cajón',
    cl: ['fue', 'rod'],
    i: { ...S, t: -75, h: -80, aD: [110, 60], aI: [60, 10], lD: [-5, 92], lI: [100, 95] },
    f: { ...S, up: ({ pieD }) => FLOOR - pieD[1] - 7 },
    it: start => [boxAt(start, 'pieD', 8)],
  },
  {
    n: 'Hip thrust',
    cl: ['fue', 'cad'],
    t: [['Aprieta 2 s arriba', 'cuello', 10, -60]],
    i: { ...S, t: 215, h: 225, ...arms(60, 10), ...legs(-35, 65) },
    f: {
      ...S,
      t: 182,
      h: 200,
      ...arms(30, -10),
      ...legs(8, 90),
      at: stays('cuello'),
      keep: ['pieD', 'pieI'],
    },
    it: start => [boxAt(start, 'cuello', -18)],
  },
  {
    n: 'Elevación de talones',
    cl: ['fue', 'pie'],
    i: { ...S, ...ON_HIPS },
    f: { ...S, ...ON_HIPS, ...legs(91, 105), bones: { pieD: ON_TOES, pieI: ON_TOES }, up: 2 },
    ar: ({ pieD: [x, y] }) => [arrow([x - 26, y], [x - 26, y - 44])],
  },
  {
    n: 'Swing con kettlebell',
    cl: ['pot', 'cad'],
    r: ['manoD'],
    i: { ...S, t: -22, h: -30, ...arms(122, 106), ...legs(52, 90) },
    f: { ...S, t: -92, aD: [12, -10], aI: [12, -10] },
    it: [inBothHands('kettlebell')],
  },
]

/** Strength of chest, back and arms. */
export const UPPER: readonly PredefinedExercise[] = [
  {
    n: 'Flexiones',
    cl: ['fue', 'hom'],
    i: PH,
    f: {
      ...PH,
      t: -3,
      h: -12,
      ...arms(180, 60),
      ...legs(177, 177),
      at: stays('pieD'),
      keep: ['manoD', 'manoI'],
    },
  },
  {
    n: 'Flexiones con rodillas',
    cl: ['fue', 'hom'],
    i: { ...PH, t: -35, h: -38, ...legs(145, 205) },
    f: {
      ...PH,
      t: -11,
      h: -18,
      ...arms(180, 60),
      ...legs(169, 205),
      at: stays('rodillaD'),
      keep: ['manoD', 'manoI'],
    },
  },
  {
    n: 'Press de banca con mancuernas',
    cl: ['fue', 'hom'],
    i: { t: 180, h: 180, ...arms(50, -88), ...legs(5, 85), at: ['cadera', 225, FLOOR - 64] },
    f: { t: 180, h: 180, ...arms(-92, -90), ...legs(5, 85), at: ['cadera', 225, FLOOR - 64] },
    it: [{ t: 'e_banco' }, held('mancuerna')],
  },
  {
    n: 'Press militar con mancuernas',
    v: 'frente',
    cl: ['fue', 'hom'],
    i: { ...SF, aD: [130, -100], aI: [50, -80] },
    f: { ...SF, aD: [-108, -88], aI: [-72, -92] },
    it: [held('mancuerna'), held('mancuerna', 'manoI')],
  },
  {
    n: 'Elevaciones laterales',
    v: 'frente',
    cl: ['fue', 'hom'],
    a: [['hombro', 'D', 'tb']],
    i: SF,
    f: { ...SF, aD: [180, 180], aI: [0, 0] },
    it: [held('mancuerna'), held('mancuerna', 'manoI')],
  },
  {
    n: 'Remo con mancuerna',
    cl: ['fue', 'esp'],
    i: { ...HINGE, aD: [90, 90] },
    f: { ...HINGE, aD: [186, 84] },
    it: [held('mancuerna')],
  },
  {
    n: 'Remo con goma',
    cl: ['fue', 'esp'],
    i: { ...S, t: -86, ...arms(20, 8), ...legs(66, 98) },
    f: { ...S, ...arms(130, 5), ...legs(66, 98) },
    it: ({ manoD }) => [{ t: 'e_goma', fx: -1, x: manoD[0] + 70, p: { alt: 110 } }],
  },
  {
    n: 'Curl de bíceps',
    cl: ['fue', 'bra'],
    i: { ...S, aD: [88, 84] },
    f: { ...S, aD: [92, -58] },
    it: [held('mancuerna')],
  },
  {
    n: 'Dominadas',
    cl: ['fue', 'esp'],
    i: { ...CO, at: ['manoD', 200, BAR] },
    f: { ...CO, h: -98, aD: [20, -135], aI: [24, -138], ...legs(88, 112), at: ['manoD', 200, BAR] },
    it: [{ t: 'e_dominadas', fx: -1 }],
  },
]
