import { angleFrom, DEGREE, type Point, wrap } from './points.ts'
import type { ArcGroup, FigureArc, FigureSheet } from './sheet.ts'
import { type Joint, type Pose, type Side, sideOf, stemOf } from './skeleton.ts'

/**
 * What an angle measures at a joint. An end is a joint ("?" stands for the arc's side) or a line of reference
 * from the vertex: ~u up, ~d down, ~h level.
 */
export type AngleMode = readonly [key: string, label: string, endA: string, endC: string]

/** By view (the back shows the front's) and by group; the first of a group is its default. */
export const AMODES: Record<'lado' | 'frente', Record<ArcGroup, readonly AngleMode[]>> = {
  lado: {
    rodilla: [
      ['mp', 'Muslo y pierna', 'cadera', 'pie?'],
      ['pv', 'Pierna y vertical', '~d', 'pie?'],
    ],
    cadera: [
      ['tm', 'Tronco y muslo', 'cuello', 'rodilla?'],
      ['tv', 'Tronco y vertical', 'cuello', '~u'],
      ['ts', 'Tronco y suelo', 'cuello', '~h'],
    ],
    hombro: [
      ['tb', 'Tronco y brazo', 'cadera', 'codo?'],
      ['bv', 'Brazo y vertical', '~u', 'codo?'],
    ],
    codo: [
      ['ba', 'Brazo y antebrazo', 'hombro?', 'mano?'],
      ['av', 'Antebrazo y vertical', '~u', 'mano?'],
    ],
  },
  frente: {
    rodilla: [['mp', 'Muslo y pierna', 'cadera?', 'pie?']],
    cadera: [
      ['pv', 'Pierna y vertical', '~d', 'rodilla?'],
      ['ep', 'Entre las piernas', 'rodillaD', 'rodillaI'],
    ],
    hombro: [['tb', 'Tronco y brazo', '~d', 'codo?']],
    codo: [['ba', 'Brazo y antebrazo', 'hombro?', 'mano?']],
  },
}

/** How an angle's name ends, after "Ángulo ". */
export const ATIT: Record<ArcGroup, string> = {
  rodilla: 'de la rodilla',
  cadera: 'de la cadera',
  hombro: 'del hombro',
  codo: 'del codo',
}

/** Round angles light up, and hold a joint that is dragged near them. */
export const ANG_OK: readonly number[] = [30, 45, 60, 90, 120, 135, 150, 180]

const REFERENCE = 70

export function aView(sheet: FigureSheet): 'lado' | 'frente' {
  return sheet.vista === 'lado' ? 'lado' : 'frente'
}

export function aModes(sheet: FigureSheet, arc: FigureArc): readonly AngleMode[] {
  return AMODES[aView(sheet)][arc.g] ?? []
}

export function aMode(sheet: FigureSheet, arc: FigureArc): AngleMode | undefined {
  const modes = aModes(sheet, arc)
  return modes.find(([key]) => key === arc.m) ?? modes[0]
}

export function aVertex(sheet: FigureSheet, arc: FigureArc, [key]: AngleMode): Joint {
  if (arc.g !== 'cadera') return `${arc.g}${arc.s}`
  return aView(sheet) === 'frente' && key === 'pv' ? `cadera${arc.s}` : 'cadera'
}

/** The joint that one taps to reach an arc, and the arc that a tap on a joint makes. */
export function aTap(arc: FigureArc): Joint {
  if (arc.g === 'cadera') return 'cadera'
  return arc.g === 'hombro' ? 'cuello' : `${arc.g}${arc.s}`
}

export function aFromTap(joint: Joint): { g: ArcGroup; s: Side } | null {
  if (joint === 'cadera') return { g: 'cadera', s: 'D' }
  if (joint === 'cuello') return { g: 'hombro', s: 'D' }
  const g = stemOf(joint)
  return g === 'codo' || g === 'rodilla' ? { g, s: sideOf(joint)! } : null
}

export interface ArcPoints {
  /** The vertex and both ends. */
  J: Point
  A: Point
  C: Point
  /** Whether an end is a line of reference. */
  refA: boolean
  refC: boolean
  md: AngleMode
}

export function aPoints(sheet: FigureSheet, pose: Pose, arc: FigureArc): ArcPoints | null {
  const md = aMode(sheet, arc)
  const J = md && pose[aVertex(sheet, arc, md)]
  if (!md || !J) return null
  const [, , endA, endC] = md
  const [refA, refC] = [endA.startsWith('~'), endC.startsWith('~')]
  const real = (end: string) => pose[end.replace('?', arc.s) as Joint]
  const other = real(refA ? endC : endA)
  const point = (end: string): Point | undefined => {
    if (end === '~u') return [J[0], J[1] - REFERENCE]
    if (end === '~d') return [J[0], J[1] + REFERENCE]
    if (end === '~h') return [J[0] + (other && other[0] < J[0] ? -REFERENCE : REFERENCE), J[1]]
    return real(end)
  }
  const [A, C] = [point(endA), point(endC)]
  return A && C ? { J, A, C, refA, refC, md } : null
}

/** From the first end to the second, in (−π, π]; positive is clockwise on the screen. */
export function arcTurn({ J, A, C }: ArcPoints): number {
  return wrap(angleFrom(J, C) - angleFrom(J, A))
}

/** The measured angle in degrees, 0 to 180. */
export function arcDegF(sheet: FigureSheet, pose: Pose, arc: FigureArc): number | null {
  const points = aPoints(sheet, pose, arc)
  return points && Math.abs(arcTurn(points)) / DEGREE
}

/** The ids of the arcs that show a round angle. */
export function litArcs(sheet: FigureSheet, pose: Pose): string[] {
  return sheet.arcs
    .filter(arc => {
      const degrees = arcDegF(sheet, pose, arc)
      return degrees !== null && ANG_OK.includes(Math.round(degrees))
    })
    .map(arc => arc.id)
}

type MiniPoint = keyof typeof SIDE_POINTS | keyof typeof FRONT_POINTS
type MiniBone = readonly [MiniPoint, MiniPoint]

const SIDE_POINTS = {
  head: [13, 4],
  neck: [11, 8],
  sh: [11, 9],
  hip: [6, 18],
  knee: [17, 20],
  foot: [15, 30],
  hand: [24, 12],
  elbow: [18, 13],
} as const

const FRONT_POINTS = {
  head: [16, 4],
  neck: [16, 8],
  shD: [11, 9],
  shI: [21, 9],
  elbowD: [7, 15],
  handD: [6, 22],
  elbowI: [25, 15],
  handI: [26, 22],
  hip: [16, 19],
  hipD: [13, 19],
  hipI: [19, 19],
  kneeD: [11, 26],
  footD: [10, 33],
  kneeI: [21, 26],
  footI: [22, 33],
} as const

/** The small mannequins of the selection menu, in a box of 32 × 35. */
export const MF: Record<
  'lado' | 'frente',
  { points: { readonly [P in MiniPoint]?: readonly [number, number] }; bones: readonly MiniBone[] }
> = {
  lado: {
    points: SIDE_POINTS,
    bones: [
      ['neck', 'hip'],
      ['hip', 'knee'],
      ['knee', 'foot'],
      ['sh', 'elbow'],
      ['elbow', 'hand'],
    ],
  },
  frente: {
    points: FRONT_POINTS,
    bones: [
      ['neck', 'hip'],
      ['shD', 'shI'],
      ['shD', 'elbowD'],
      ['elbowD', 'handD'],
      ['shI', 'elbowI'],
      ['elbowI', 'handI'],
      ['hipD', 'hipI'],
      ['hipD', 'kneeD'],
      ['kneeD', 'footD'],
      ['hipI', 'kneeI'],
      ['kneeI', 'footI'],
    ],
  },
}

/**
 * What each mode's icon shows in green, by "view:group:mode": measured bones and, besides, a vertical line
 * from a point (15 long, dashed 2 2) or the floor line (across the icon at y 33).
 */
export const MICON: ReadonlyMap<
  string,
  { bones: readonly MiniBone[]; up?: MiniPoint; down?: MiniPoint; floor?: true }
> = new Map([
  [
    'lado:rodilla:mp',
    {
      bones: [
        ['hip', 'knee'],
        ['knee', 'foot'],
      ],
    },
  ],
  ['lado:rodilla:pv', { bones: [['knee', 'foot']], down: 'knee' }],
  [
    'lado:cadera:tm',
    {
      bones: [
        ['neck', 'hip'],
        ['hip', 'knee'],
      ],
    },
  ],
  ['lado:cadera:tv', { bones: [['neck', 'hip']], up: 'hip' }],
  ['lado:cadera:ts', { bones: [['neck', 'hip']], floor: true }],
  [
    'lado:hombro:tb',
    {
      bones: [
        ['neck', 'hip'],
        ['sh', 'elbow'],
      ],
    },
  ],
  ['lado:hombro:bv', { bones: [['sh', 'elbow']], up: 'sh' }],
  [
    'lado:codo:ba',
    {
      bones: [
        ['sh', 'elbow'],
        ['elbow', 'hand'],
      ],
    },
  ],
  ['lado:codo:av', { bones: [['elbow', 'hand']], up: 'elbow' }],
  [
    'frente:rodilla:mp',
    {
      bones: [
        ['hipD', 'kneeD'],
        ['kneeD', 'footD'],
      ],
    },
  ],
  ['frente:cadera:pv', { bones: [['hipD', 'kneeD']], down: 'hipD' }],
  [
    'frente:cadera:ep',
    {
      bones: [
        ['hipD', 'kneeD'],
        ['hipI', 'kneeI'],
      ],
    },
  ],
  [
    'frente:hombro:tb',
    {
      bones: [
        ['neck', 'hip'],
        ['shD', 'elbowD'],
      ],
    },
  ],
  [
    'frente:codo:ba',
    {
      bones: [
        ['shD', 'elbowD'],
        ['elbowD', 'handD'],
      ],
    },
  ],
])
