import type { Block } from '../../core/blocks/block.ts'
import { type Description, describedAs, descriptionOf, withoutNote } from '../../editing/widgets/steps.ts'
import { mergedText } from '../diff/merge-texts.ts'
import { convertTextMode } from './start-text.ts'

/** All that applying a proposal may write, beside the texts. */
const reviewUndoFields = ['gk', 'aux', 'mats', 'cats', 'rl', 'rl2', 'cor'] as const

/** Takes back what made `applied` of `before`, and keeps whatever has been written since. */
export function undoAppliedProposal(current: Block, before: Block, applied = current): Block {
  const ph = current.ph?.map(phase => {
    const [earlier, written] = [before, applied].map(block => block.ph?.find(({ id }) => id === phase.id))
    return earlier ? restoredDescription(phase, earlier, written ?? phase) : phase
  })
  const undone = restoredDescription(current, before, applied)
  for (const field of reviewUndoFields) {
    if (before[field] === undefined) delete undone[field]
    else Object.assign(undone, { [field]: before[field] })
  }
  return {
    ...undone,
    name: current.name === applied.name ? before.name : current.name,
    setup: restoredText(current.setup, before.setup, applied.setup),
    vars: restoredText(current.vars, before.vars, applied.vars),
    ...(ph && { ph }),
  }
}

function restoredDescription<T extends Description>(
  current: T,
  before: Description,
  applied: Description,
): T {
  if (current.text === applied.text && current.note === applied.note)
    return { ...withoutNote(current), ...descriptionOf(before) }
  const steps = before.dmode === 'steps'
  const textOf = ({ text, dmode }: Description) => convertTextMode(text, dmode === 'steps', steps)
  const text = restoredText(textOf(current), before.text, textOf(applied), steps)
  return describedAs(current, text, restoredText(current.note, before.note, applied.note) || undefined, steps)
}

function restoredText(current = '', before = '', applied = '', steps = false): string {
  return current === applied ? before : mergedText(applied, current, before, steps)
}
