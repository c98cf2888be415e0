import { stepGroupMembers } from '../../model/steps.ts'
import type { TokenItem } from '../../model/types.ts'

const HIGHEST_NUMBER = 99

/** The number that a token shows for its step. */
export function shownStep({ pn, ps }: TokenItem): number {
  return pn ?? ps ?? 1
}

/**
 * Gives a step another number. The numbers of the person's later steps change by as much, and those of earlier steps get
 * lower where necessary: numbers always rise, and none is lower than the step's place in the order.
 */
export function setStepNumber(token: TokenItem, wanted: number): void {
  if (!token.pg) {
    if (wanted < 1) delete token.pn
    else token.pn = Math.min(HIGHEST_NUMBER, wanted)
    return
  }
  const steps = stepGroupMembers(token.pg)
  const place = steps.indexOf(token)
  const shift = Math.min(
    Math.max(wanted, place + 1) - shownStep(token),
    HIGHEST_NUMBER - shownStep(steps.at(-1)!),
  )
  if (!shift) return
  for (const step of steps.slice(place)) step.pn = shownStep(step) + shift
  for (let i = place - 1; i >= 0; i--) {
    const next = shownStep(steps[i + 1]!)
    if (shownStep(steps[i]!) >= next) steps[i]!.pn = next - 1
  }
}
