import { decideMark, type MarkedText, resolveMarkedText } from '../diff/marked-text.ts'
import { inWordsOf, keptText, mergeTexts, replacedText } from '../diff/merge-texts.ts'
import type { ProposalText } from '../text/proposal.ts'
import { splitSentences } from '../text/sentences.ts'

/** What a review of a text starts from, all in one mode. */
interface Sources {
  /** The exercise's own text. */
  readonly current: string
  /** Empty where the boards tell nothing. */
  readonly proposal: string
  /** The proposal of the last review; empty before the first. */
  readonly earlier?: string
  readonly steps?: boolean
}

/** Only what the boards have told anew since the last review is up for decision: what the coach has made of it stays. */
export function startText({
  current,
  proposal,
  earlier = '',
  steps = false,
}: Sources): MarkedText | undefined {
  if (!current.trim()) return proposal ? keptText(proposal) : undefined
  const merged = mergeTexts(earlier, current, proposal, steps)
  // Of what is no longer drawn only the boards' own words are up for decision.
  return proposal || merged.h.length > 0 ? merged : undefined
}

/** A name is taken over whole or not at all. One that the coach has given stays until he accepts the other. */
export function startName({ current, proposal, earlier }: Sources): MarkedText | undefined {
  if (!proposal) return undefined
  if (!current.trim()) return keptText(proposal)
  if (current === proposal) return keptText(current)
  return replacedText(current, proposal, current === earlier ? undefined : 'no')
}

export function sourcesOf({ cur, pasos, l, seg }: ProposalText, steps: boolean, earlier = ''): Sources {
  const forms = [seg, l.join('\n')]
  // Running text leaves out who was told of just before: between the coach's own sentences that would be somebody else.
  const isMixed = splitSentences(cur) !== splitSentences(earlier || cur)
  const proposal = isMixed && !steps ? l.join(' ') : forms[Number(steps)]!
  const current = convertTextMode(cur, pasos, steps)
  return {
    current: steps === pasos ? current : inWordsOf(proposal, current, steps),
    proposal,
    // The exercise may have been switched since the last review.
    earlier: forms.includes(earlier) ? proposal : earlier,
    steps,
  }
}

/** Starts a text anew, against another proposal or in another mode, with what the coach has typed in it so far. */
export function restartText(
  typed: MarkedText | undefined,
  sources: Sources,
  wasSteps = false,
): MarkedText | undefined {
  const fresh = startText(sources)
  if (!typed?.typed) return fresh
  const { current, proposal, earlier = '', steps = false } = sources
  const undecided = typed.h.reduce((st, { v }, at) => (v ? decideMark(st, at, v) : st), typed)
  const text = convertTextMode(resolveMarkedText(undecided, false, false), wasSteps, steps)
  const carry = () => {
    if (current.trim()) return mergeTexts(earlier, text, proposal, steps)
    // He typed in the proposal itself.
    const before = convertTextMode(typed.proposal, wasSteps, steps)
    return keptText(resolveMarkedText(mergeTexts(before, text, proposal, steps), true, steps))
  }
  return { ...carry(), base: fresh?.base ?? current, proposal, typed: true }
}

export function convertTextMode(text: string, fromSteps: boolean, toSteps: boolean): string {
  if (fromSteps === toSteps) return text
  // What ends without a full stop would run into the next sentence.
  return toSteps ? splitSentences(text) : text.trim().replace(/(?<=[.!?])\s*\n(?!\s*\d+[.)]\s)\s*/g, ' ')
}
