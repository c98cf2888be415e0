import { arms, arrow, boxAt, held, inBothHands, legs, nextTo, type PredefinedExercise } from './exercise.ts'
import { BF, PH, S, SF, SQ, ZA } from './postures.ts'

/** Crouched to jump, the arms behind. */
const CROUCH = { ...SQ, t: -48, h: -60, ...arms(150, 140), ...legs(32, 110) }

/** Mostly power and jumps. The type under which the library shows an exercise is in its `cl`. */
export const POWER: readonly PredefinedExercise[] = [
  {
    n: 'Lanzamiento de balón al suelo',
    cl: ['pot', 'cue'],
    r: ['manoD'],
    i: { ...S, ...arms(-80, -95) },
    f: { ...SQ, t: -35, h: -45, ...arms(72, 70), ...legs(25, 102) },
    it: [inBothHands('balon')],
  },
  {
    n: 'Pase de pecho con balón',
    cl: ['pot', 'hom'],
    i: { ...S, ...arms(100, -30), lD: [75, 95], lI: [105, 108] },
    f: { ...S, t: -84, ...arms(-2, -2), lD: [75, 95], lI: [105, 108] },
    it: [inBothHands('balon')],
    ar: ({ cuello: [x, y] }) => [arrow([x + 116, y], [x + 156, y])],
  },
  {
    n: 'Sentadilla con salto',
    cl: ['pli', 'rod'],
    i: { ...SQ, t: -42, ...arms(140, 130) },
    f: { ...S, ...arms(-78, -84), ...legs(92, 96), up: 40 },
  },
  {
    n: 'Salto al cajón',
    cl: ['pli', 'rod'],
    i: CROUCH,
    f: { ...SQ, dx: 100, up: 75 },
    it: ({ pieD }) => [{ t: 'e_cajon', x: pieD[0] + 95, p: { alt: 60 } }],
  },
  {
    n: 'Saltos de vallas',
    cl: ['pli', 'rod'],
    i: CROUCH,
    f: { ...SQ, t: -68, ...arms(20, -20), ...legs(-15, 85), dx: 84, up: 62 },
    it: ({ pieD }) => [{ t: 'e_vallas', x: pieD[0] + 70, p: { n: 3, alt: 40, sep: 90 } }],
    ar: ({ pieD: [x, y] }) =>
      [132, 244].map(at => arrow([x + at, y], [x + at + 100, y], [x + at + 50, y - 165])),
  },
  {
    n: 'Salto horizontal',
    cl: ['pli', 'rod'],
    i: CROUCH,
    f: { ...SQ, t: -65, ...arms(-25, -30), ...legs(25, 60), dx: 150, up: 24 },
  },
  {
    n: 'Zancadas con salto',
    cl: ['pli', 'rod'],
    an: null,
    i: { ...ZA, aD: [120, 60], aI: [60, 0] },
    f: { ...S, aD: [60, 0], aI: [120, 60], lD: [122, 150], lI: [30, 85], up: 34 },
  },
  {
    n: 'Salto lateral sobre cono',
    v: 'frente',
    cl: ['pli', 'rod'],
    i: BF,
    f: { ...BF, aD: [150, 100], aI: [30, 80], lD: [140, 50], lI: [40, 130], dx: 75, up: 42 },
    it: ({ cadera }) => [{ t: 'cono', x: cadera[0] + 75 }],
    ar: ({ cadera: [x] }) => [arrow([x + 118, 205], [x + 146, 258], [x + 146, 218])],
  },
  {
    n: 'Burpee',
    cl: ['pot', 'cue'],
    an: null,
    i: PH,
    f: { ...S, ...arms(-80, -86), ...legs(92, 96), dx: 45, up: 34 },
  },
  {
    n: 'Plancha de Copenhague',
    v: 'frente',
    cl: ['fue', 'cad'],
    t: [['20 s por lado', 'cadera', 0, -70]],
    i: { t: 195, h: 194, aD: [90, 180], aI: [15, 15], lD: [16, 8], lI: [-3, -3], bones: { pieD: 0.45 } },
    f: {
      t: 185,
      h: 185,
      aD: [90, 180],
      aI: [5, 5],
      lD: [12, 5],
      lI: [4, 4],
      bones: { pieD: 0.45 },
      at: ({ pieI }) => ['pieI', ...pieI],
      keep: ['manoD'],
    },
    it: start => [boxAt(start, 'pieI', 20)],
  },
  {
    n: 'Saltos de patinador',
    v: 'frente',
    cl: ['pli', 'cad'],
    an: null,
    i: { ...SF, t: -84, aD: [60, 100], aI: [40, 80], lD: [100, 66], lI: [100, 155], dx: -62 },
    f: { ...SF, t: -96, aD: [140, 100], aI: [120, 80], lD: [80, 25], lI: [80, 114], dx: 62 },
  },
  {
    n: 'Salto lateral al cajón',
    v: 'frente',
    cl: ['pli', 'cad'],
    i: BF,
    f: { ...BF, aD: [150, 100], aI: [30, 80], dx: 95, up: 50 },
    it: ({ cadera }) => [{ t: 'e_cajon', x: cadera[0] + 95, p: { alt: 40 } }],
  },
  {
    n: 'Rotación externa de hombro tumbado',
    v: 'frente',
    cl: ['fue', 'hom'],
    an: 'cadera',
    i: { t: 187, h: 180, aD: [180, 180], aI: [8, 70], lD: [2, 10], lI: [10, 10] },
    f: { t: 187, h: 180, aD: [180, 180], aI: [8, -75], lD: [2, 10], lI: [10, 10] },
    it: [held('mancuerna', 'manoI')],
  },
  {
    n: 'Lanzamiento de balón por encima de la cabeza',
    cl: ['pot', 'hom'],
    r: ['manoD'],
    i: { ...S, t: -98, ...arms(-95, -140), lD: [70, 90], lI: [105, 112] },
    f: { ...S, t: -78, ...arms(-35, -25), lD: [70, 90], lI: [105, 112] },
    it: [inBothHands('balon')],
  },
]

export const JUMPS: readonly PredefinedExercise[] = [
  {
    n: 'Aterrizaje a una pierna tras salto',
    cl: ['pli', 'rod'],
    i: { ...S, ...arms(-70, -80), ...legs(88, 98), up: 50 },
    f: { ...SQ, ...arms(20, 0), lD: [30, 108], lI: [48, 170], dx: 60 },
  },
  {
    n: 'Caída controlada desde el cajón',
    cl: ['pli', 'rod'],
    i: { ...S, up: 50 },
    f: { ...SQ, ...arms(15, 0), ...legs(25, 106), dx: 80 },
    it: ({ pieD }) => [{ t: 'e_cajon', x: pieD[0] - 12, p: { alt: 40 } }],
  },
  {
    n: 'Saltos a pata coja',
    cl: ['pli', 'rod'],
    i: { ...CROUCH, lI: [48, 170] },
    f: { ...S, t: -82, aD: [40, -20], aI: [130, 60], lD: [80, 110], lI: [20, 100], dx: 90, up: 32 },
  },
  {
    n: 'Salto lateral a una pierna',
    v: 'frente',
    cl: ['pli', 'cad'],
    i: { ...SF, aD: [130, 60], aI: [50, 120], lD: [98, 66], lI: [70, 140] },
    f: { ...SF, aD: [160, 150], aI: [20, 30], lD: [100, 85], lI: [60, 130], dx: 95, up: 30 },
  },
  {
    n: 'Salto con rodillas al pecho',
    cl: ['pli', 'rod'],
    i: CROUCH,
    f: {
      ...S,
      t: -75,
      ...arms(110, 10),
      ...legs(-38, 88),
      up: 60,
      to: { manoD: nextTo('rodillaD', -2, 8), manoI: nextTo('rodillaI', 2, 8) },
    },
  },
  {
    n: 'Salto horizontal y caída a una pierna',
    cl: ['pli', 'rod'],
    i: CROUCH,
    f: { ...SQ, ...arms(15, 0), lD: [25, 106], lI: [48, 170], dx: 130 },
  },
]
