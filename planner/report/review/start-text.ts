import { diffTexts } from '../diff/diff-texts.ts'
import type { MarkedText } from '../diff/marked-text.ts'

/**
 * The text to review. If the boards tell nothing any more, only a text that is still theirs, word for word, is reviewed.
 * `told` is what they may have told of it at the last review.
 */
export function startText(
  current: string,
  proposal: string,
  told: readonly string[] = [],
  steps = false,
): MarkedText | undefined {
  const isTheirs = current.trim() && told.some(text => wordsOnly(text) === wordsOnly(current))
  return proposal || isTheirs ? diffTexts(current, proposal, steps) : undefined
}

/** Without line breaks: the exercise may have been switched to steps since, or back. */
function wordsOnly(text: string): string {
  return text.trim().replace(/\s+/g, ' ')
}
