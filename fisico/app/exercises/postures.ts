import { U } from '../../engine/equipment.ts'
import { FLOOR, type PoseSpec } from '../../engine/skeleton.ts'

/** The `y` of a pull-up bar that hangs 230 cm above the floor. */
export const BAR = FLOOR - 230 * U

/** On tiptoe the foot continues the shin. The two are drawn as one bone, this many times as long as the shin. */
export const ON_TOES = 1.24

/**
 * The postures that most exercises start from, seen from the side unless said otherwise. Their angles let knees, backs and
 * toes touch the floor. A foot is drawn at a right angle to its shin: if the body lies face down, its tip is 17 units below
 * the ankle.
 */

/** Standing. */
export const S = {
  t: -90,
  h: -90,
  aD: [80, 96],
  aI: [96, 88],
  lD: [88, 91],
  lI: [93, 90],
} as const satisfies PoseSpec

/** Standing, from the front. */
export const SF = {
  t: -90,
  h: -90,
  aD: [100, 92],
  aI: [80, 88],
  lD: [93, 90],
  lI: [87, 90],
} as const satisfies PoseSpec

/** Squatting, the arms forwards. */
export const SQ = {
  t: -48,
  h: -58,
  aD: [0, 0],
  aI: [2, 2],
  lD: [14, 104],
  lI: [17, 103],
} as const satisfies PoseSpec

/** On the back with the knees bent, the head to the left. */
export const SUP = {
  t: 185,
  h: 190,
  aD: [2, 0],
  aI: [-2, 0],
  lD: [-67, 74],
  lI: [-70, 72],
} as const satisfies PoseSpec

/** Face down, the head to the right. */
export const PR = {
  t: 0,
  h: -35,
  aD: [2, 2],
  aI: [4, 4],
  lD: [187, 190],
  lI: [186, 191],
} as const satisfies PoseSpec

/** On hands and knees. */
export const Q = {
  t: -15,
  h: -25,
  aD: [90, 90],
  aI: [93, 90],
  lD: [90, 197],
  lI: [87, 197],
} as const satisfies PoseSpec

/** Forearm plank. */
export const PL = {
  t: -7,
  h: -10,
  aD: [90, 0],
  aI: [92, 2],
  lD: [173, 173],
  lI: [171, 173],
} as const satisfies PoseSpec

/** High plank. */
export const PH = {
  t: -19,
  h: -22,
  aD: [90, 90],
  aI: [92, 92],
  lD: [161, 161],
  lI: [159, 162],
} as const satisfies PoseSpec

/** A lunge, the left knee just above the floor. */
export const ZA = {
  t: -90,
  h: -90,
  aD: [90, 90],
  aI: [92, 90],
  lD: [5, 92],
  lI: [108, 190],
} as const satisfies PoseSpec

/** Kneeling on the left knee. */
export const HK = {
  t: -90,
  h: -90,
  aD: [60, 20],
  aI: [64, 24],
  lD: [-2, 90],
  lI: [90, 197],
} as const satisfies PoseSpec

/** Sitting with the legs straight. */
export const LS = {
  t: -88,
  h: -88,
  aD: [60, 60],
  aI: [62, 62],
  lD: [0, 0],
  lI: [-2, 1],
} as const satisfies PoseSpec

/** Hanging from a bar. */
export const CO = {
  t: -90,
  h: -90,
  aD: [-80, -88],
  aI: [-100, -92],
  lD: [92, 90],
  lI: [88, 92],
} as const satisfies PoseSpec

/** Crouching to jump to a side, from the front. */
export const BF = {
  t: -90,
  h: -90,
  aD: [125, 50],
  aI: [55, 130],
  lD: [118, 72],
  lI: [62, 108],
} as const satisfies PoseSpec

/** A lunge to the side on the right leg, from the front. */
export const LF = {
  t: -82,
  h: -88,
  aD: [95, 88],
  aI: [80, 92],
  lD: [135, 70],
  lI: [55, 55],
} as const satisfies PoseSpec

/** Arms with the hands on the hips, from the front. */
export const AKIMBO = { aD: [130, 55], aI: [50, 125] } as const
