import type { Block } from '../../core/blocks/block.ts'
import { diffTexts } from '../diff/diff-texts.ts'
import type { MarkedText } from '../diff/marked-text.ts'

/** Where the boards tell nothing any more, only a text that is still theirs, word for word, goes under review. */
export function startText(
  { rl = '' }: Block,
  current: string,
  proposal: string,
  steps = false,
): MarkedText | undefined {
  // The signature has each text that they told at the last review, as JSON, maybe in steps.
  const told = JSON.stringify(current.trim().replace(/\s+/g, ' '))
  const isTheirs = current.trim() && rl.replaceAll('\\n', ' ').includes(told)
  return proposal || isTheirs ? diffTexts(current, proposal, steps) : undefined
}
