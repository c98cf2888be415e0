import { angleFrom, DEGREE, type Point, wrap } from './points.ts'
import type { ArcGroup, FigureArc, FigureSheet } from './sheet.ts'
import { type Joint, type Pose, type Side, sideOf, stemOf } from './skeleton.ts'

/**
 * One way to measure the angle at a joint: between the lines from there to `endA` and to `endC`. An end is another
 * joint ("?" stands for the arc's side) or a direction: ~u up, ~d down, ~h level.
 */
type AngleMode = readonly [key: string, label: string, endA: string, endC: string]

/** The ways to measure, by view (the back has those of the front) and by group. The first of a group is its default. */
const AMODES: Record<'lado' | 'frente', Record<ArcGroup, readonly AngleMode[]>> = {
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

/** Round angles: an arc that shows one is highlighted, and a joint that is dragged near one snaps to it. */
export const ANG_OK: readonly number[] = [30, 45, 60, 90, 120, 135, 150, 180]

/** The length of the dashed line from which an angle to the vertical or to the floor is measured. */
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

function aVertex(sheet: FigureSheet, arc: FigureArc, [key]: AngleMode): Joint {
  if (arc.g !== 'cadera') return `${arc.g}${arc.s}`
  return aView(sheet) === 'frente' && key === 'pv' ? `cadera${arc.s}` : 'cadera'
}

/** The joint that one taps to reach an arc. */
export function aTap(arc: FigureArc): Joint {
  if (arc.g === 'cadera') return 'cadera'
  return arc.g === 'hombro' ? 'cuello' : `${arc.g}${arc.s}`
}

/** The arc that a tap on a joint selects or, if the sheet lacks it, adds. */
export function aFromTap(joint: Joint): { g: ArcGroup; s: Side } | null {
  if (joint === 'cadera') return { g: 'cadera', s: 'D' }
  if (joint === 'cuello') return { g: 'hombro', s: 'D' }
  const g = stemOf(joint)
  return g === 'codo' || g === 'rodilla' ? { g, s: sideOf(joint)! } : null
}

interface ArcPoints {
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
    // An angle between trunk and floor opens to the side to which the trunk leans.
    if (end === '~h') return [J[0] + (other && other[0] < J[0] ? -REFERENCE : REFERENCE), J[1]]
    return real(end)
  }
  const [A, C] = [point(endA), point(endC)]
  return A && C ? { J, A, C, refA, refC, md } : null
}

/** The angle from the first end to the second, in (−π, π]. It is positive if it opens clockwise on the screen. */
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
