import type { Block } from '../../core/blocks/block.ts'
import { descriptionOf, withoutNote } from '../../editing/widgets/steps.ts'

/** All that applying a proposal may write, beside the descriptions. */
const reviewUndoFields = ['gk', 'aux', 'mats', 'cats', 'rl', 'rl2', 'cor', 'setup', 'vars', 'name'] as const

/** Takes back an applied proposal and keeps whatever else has changed since. */
export function undoAppliedProposal(current: Block, before: Block): Block {
  const ph = current.ph?.map(phase => {
    const earlier = before.ph?.find(({ id }) => id === phase.id)
    return earlier ? { ...withoutNote(phase), ...descriptionOf(earlier) } : phase
  })
  const undone = { ...withoutNote(current), ...descriptionOf(before), ...(ph && { ph }) }
  for (const field of reviewUndoFields) {
    if (before[field] === undefined) delete undone[field]
    else Object.assign(undone, { [field]: before[field] })
  }
  return undone
}
