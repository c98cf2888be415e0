import { diffTexts } from '../diff/diff-texts.ts'
import type { MarkedText } from '../diff/marked-text.ts'

/**
 * Merges a text with its proposal, for the review. Without a proposal there is nothing to review, except a text that the
 * boards may have proposed themselves at the last review (`proposedBefore`): the review proposes to remove it.
 */
export function textToReview(
  current: string,
  proposal: string,
  proposedBefore: readonly string[] = [],
  steps = false,
): MarkedText | undefined {
  const isFromBoards = current.trim() && proposedBefore.some(text => wordsOnly(text) === wordsOnly(current))
  return proposal || isFromBoards ? diffTexts(current, proposal, steps) : undefined
}

/** Without line breaks: the exercise may have been switched to steps since, or back. */
function wordsOnly(text: string): string {
  return text.trim().replace(/\s+/g, ' ')
}
