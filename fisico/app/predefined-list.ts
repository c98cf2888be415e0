import { BALANCE } from './exercises/balance.ts'
import { CORE } from './exercises/core.ts'
import type { PredefinedExercise } from './exercises/exercise.ts'
import { MOBILITY } from './exercises/mobility.ts'
import { JUMPS, POWER } from './exercises/power.ts'
import { STRENGTH, UPPER } from './exercises/strength.ts'
import { STRETCHING } from './exercises/stretching.ts'

/** The exercises that come with the editor, in the library's order. */
export const PRE: readonly PredefinedExercise[] = [
  ...MOBILITY,
  ...STRETCHING,
  ...CORE,
  ...STRENGTH,
  ...UPPER,
  ...POWER,
  ...BALANCE,
  ...JUMPS,
]
