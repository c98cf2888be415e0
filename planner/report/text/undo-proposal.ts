import type { Block } from '../../core/blocks/block.ts'

const descriptionFields = ['text', 'dmode', 'note'] as const

/** All that applying a proposal may write, beside the phases' descriptions. */
const reviewUndoFields = [
  'gk',
  'aux',
  'mats',
  'cats',
  'rl',
  'rl2',
  'cor',
  'setup',
  'vars',
  'name',
  ...descriptionFields,
] as const

/** Takes back an applied proposal and keeps whatever else has changed since. */
export function undoAppliedProposal(current: Block, before: Block): Block {
  const ph = current.ph?.map(phase => {
    const earlier = before.ph?.find(({ id }) => id === phase.id)
    return earlier ? restored(phase, earlier, descriptionFields) : phase
  })
  return { ...restored(current, before, reviewUndoFields), ...(ph && { ph }) }
}

function restored<T extends object>(current: T, before: T, fields: readonly (keyof T)[]): T {
  const copy = { ...current }
  for (const field of fields) {
    if (before[field] === undefined) delete copy[field]
    else copy[field] = before[field]
  }
  return copy
}
