import { clamp } from '../../../common/clamp.ts'

/** Where the bottom sheet rests, from low to high. */
const RESTS = ['bajo', 'medio', 'alto'] as const
export type Rest = (typeof RESTS)[number]

/** In pixels, in a view that is `view` high. The style sheet has the same three heights. */
export function restHeight(rest: Rest, view: number): number {
  return { bajo: 62, medio: 0.46 * view, alto: 0.86 * view }[rest]
}

export function heldHeight(height: number, view: number): number {
  return clamp(height, restHeight('bajo', view), restHeight('alto', view))
}

/** The resting place nearest to this height; of two equally near, the lower. */
export function nearestRest(height: number, view: number): Rest {
  const away = (rest: Rest) => Math.abs(restHeight(rest, view) - height)
  return RESTS.reduce((best, rest) => (away(rest) < away(best) ? rest : best))
}
