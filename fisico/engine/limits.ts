import { angleFrom, DEGREE, type Point, wrap } from './points.ts'
import type { FigureSheet } from './sheet.ts'
import { type Pose, SIDES } from './skeleton.ts'

const TOLERANCE = 2
/** How far joints can bend from straight, in degrees. Clockwise is positive, if the figure looks to the right. */
const ANGLIM = {
  lado: { knee: [-18, 160], hip: [-172, 68], head: [-80, 60] },
  frente: { knee: [-165, 165], hip: [-185, 185], head: [-65, 65] },
} as const

type Range = readonly [min: number, max: number]

/** Whether a knee, a hip or the neck is bent further than a body can bend. */
export function angBad(sheet: FigureSheet, pose: Pose): boolean {
  const { hip: hipRange, head: headRange } = limitsOf(sheet)
  const { cadera, cuello, cabeza } = pose
  const trunk = angleFrom(cuello, cadera)
  if (cabeza && beyond(sheet, angleFrom(cuello, cabeza) - angleFrom(cadera, cuello), headRange)) return true
  return SIDES.some(s => {
    const [hip, knee, foot] = [pose[`cadera${s}`], pose[`rodilla${s}`], pose[`pie${s}`]]
    if (!hip || !knee || !foot) return false
    return kneeBad(sheet, hip, knee, foot) || beyond(sheet, angleFrom(hip, knee) - trunk, hipRange)
  })
}

export function kneeBad(sheet: FigureSheet, hip: Point, knee: Point, foot: Point): boolean {
  return beyond(sheet, angleFrom(knee, foot) - angleFrom(hip, knee), limitsOf(sheet).knee)
}

function limitsOf({ vista }: FigureSheet) {
  return ANGLIM[vista === 'lado' ? 'lado' : 'frente']
}

function beyond({ vista, dir }: FigureSheet, angle: number, [min, max]: Range): boolean {
  const degrees = (wrap(angle) / DEGREE) * (vista === 'lado' ? dir : 1)
  return degrees < min - TOLERANCE || degrees > max + TOLERANCE
}
