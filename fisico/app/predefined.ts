import type { Markup } from '../../common/markup.ts'
import { blank, type FigureSheet } from '../engine/sheet.ts'
import type { FineZoneKey, TypeKey, ZoneKey } from './classification.ts'

/** A predefined exercise as the library shows it. */
export interface PredefinedCard {
  /** Its place in the list. */
  i: number
  P: PredefinedExercise
  /** The sheet that the picture was made from. */
  e: FigureSheet
  t: TypeKey
  zf: FineZoneKey
  z: ZoneKey
  /** The picture, a complete `<svg>`. */
  svg: Markup
  /** The small line under the name. */
  tag: string
}

export interface PredefinedExercise {
  /** Its name, which no other exercise has. */
  n: string
}

/** All cards, built on first use and kept. The list of exercises is still to come. */
export function preAll(): readonly PredefinedCard[] {
  return []
}

/** A new sheet of an exercise, with ids of its own. */
export function mkPre(exercise: PredefinedExercise): FigureSheet {
  return { ...blank(), nombre: exercise.n }
}
