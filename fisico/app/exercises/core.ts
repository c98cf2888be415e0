import { arms, legs, nextTo, type PredefinedExercise } from './exercise.ts'
import { PH, PL, PR, Q, SUP } from './postures.ts'

/** Strength without equipment, on the floor. */
export const CORE: readonly PredefinedExercise[] = [
  { n: 'Plancha', cl: ['fue', 'core'], t: [['30-45 s', 'cadera', 0, -60]], i: PL },
  { n: 'Plancha alta', cl: ['fue', 'core'], i: PH },
  {
    n: 'Plancha lateral',
    v: 'frente',
    cl: ['fue', 'core'],
    t: [['30 s por lado', 'cadera', 0, -70]],
    i: {
      t: -15,
      h: -15,
      aD: [150, 120],
      aI: [90, 0],
      lD: [161, 161],
      lI: [166, 166],
      to: { manoD: nextTo('caderaD', 4, -4) },
    },
  },
  {
    n: 'Puente de glúteo',
    cl: ['fue', 'cad'],
    i: SUP,
    f: { ...SUP, t: 148, h: 188, ...arms(6, 4), ...legs(-8, 98), keep: ['pieD', 'pieI'] },
  },
  {
    n: 'Puente de glúteo a una pierna',
    cl: ['fue', 'cad'],
    i: { ...SUP, lI: [-67, -50] },
    f: { ...SUP, t: 148, h: 188, ...arms(6, 4), lD: [-8, 98], lI: [-34, -34], keep: ['pieD'] },
  },
  {
    n: 'Bicho muerto',
    cl: ['fue', 'core'],
    an: 'cadera',
    i: { ...SUP, ...arms(-90, -90), ...legs(-92, 0) },
    f: { ...SUP, aD: [182, 180], aI: [-88, -88], lD: [-92, 0], lI: [-10, -8] },
  },
  {
    n: 'Pájaro-perro',
    cl: ['fue', 'core'],
    an: 'manoD',
    i: Q,
    f: { ...Q, aI: [-12, -12], lD: [178, 178] },
  },
  {
    n: 'Superman',
    cl: ['fue', 'esp'],
    an: 'cadera',
    i: PR,
    f: { ...PR, t: -16, h: -34, ...arms(-18, -18), ...legs(198, 198) },
  },
  {
    n: 'Encogimiento abdominal',
    cl: ['fue', 'core'],
    i: { ...SUP, ...arms(-20, -35) },
    f: { ...SUP, t: 214, h: 226, ...arms(4, -14) },
  },
  {
    n: 'Elevación de piernas',
    cl: ['fue', 'core'],
    an: 'cadera',
    i: { ...SUP, ...legs(-5, -5) },
    f: { ...SUP, ...legs(-86, -88) },
  },
  {
    n: 'Escaladores',
    cl: ['fue', 'core'],
    an: 'manoD',
    // The right knee passes beneath the hips. So the hips are high, and the right foot is off the floor from the start.
    i: { ...PH, t: -5, h: -10, lD: [140, 172], lI: [150, 150] },
    f: { ...PH, t: -5, h: -10, lD: [28, 180], lI: [150, 150] },
  },
  {
    n: 'Abdominal en V',
    cl: ['fue', 'core'],
    an: 'cadera',
    i: { ...SUP, ...arms(182, 181), ...legs(-4, -4) },
    f: { ...SUP, t: 228, h: 236, ...arms(-8, -14), ...legs(-44, -46) },
  },
]
