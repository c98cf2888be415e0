import { diffTexts } from '../diff/diff-texts.ts'
import { decideMark, type MarkedText, resolveMarkedText } from '../diff/marked-text.ts'
import { keptText, mergeTexts } from '../diff/merge-texts.ts'
import type { ProposalText } from '../text/proposal.ts'
import { splitSentences } from '../text/sentences.ts'

/** What a review of a text starts from, all in one mode. */
interface Sources {
  /** The exercise's own text. */
  readonly current: string
  /** Empty where the boards tell nothing. */
  readonly proposal: string
  /** The proposal of the last review, if there ever was one. */
  readonly earlier: string | undefined
  readonly steps?: boolean
}

/** Only what the boards have told anew since the last review is up for decision: what the coach has made of it stays. */
export function startText({ current, proposal, earlier, steps = false }: Sources): MarkedText | undefined {
  if (!proposal) return undefined
  if (earlier === undefined || !current.trim()) return diffTexts(current, proposal, steps)
  return mergeTexts(earlier, current, proposal, steps)
}

/** A name is taken over whole or not at all. */
export function startName({ current, proposal, earlier }: Sources): MarkedText | undefined {
  const isOwn = proposal && earlier !== undefined && current.trim() && current !== earlier
  return isOwn ? keptText(current) : startText({ current, proposal, earlier: undefined })
}

export function sourcesOf({ cur, pasos, l, seg }: ProposalText, steps: boolean, earlier?: string): Sources {
  const forms = [seg, l.join('\n')]
  const proposal = forms[Number(steps)]!
  // The exercise may have been switched since the last review.
  const isKnown = earlier !== undefined && forms.includes(earlier)
  return {
    current: convertTextMode(cur, pasos, steps),
    proposal,
    earlier: isKnown ? proposal : earlier,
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
  const { current, proposal, earlier = current, steps = false } = sources
  const undecided = typed.h.reduce((st, { v }, at) => (v ? decideMark(st, at, v) : st), typed)
  const text = convertTextMode(resolveMarkedText(undecided, false, false), wasSteps, steps)
  const carry = () => {
    if (current.trim()) return proposal ? mergeTexts(earlier, text, proposal, steps) : keptText(text)
    // He typed in the proposal itself.
    const before = convertTextMode(typed.proposal, wasSteps, steps)
    return keptText(mergeTexts(before, text, proposal, steps).proposal)
  }
  return { ...carry(), base: fresh?.base ?? current, proposal, typed: true }
}

export function convertTextMode(text: string, fromSteps: boolean, toSteps: boolean): string {
  if (fromSteps === toSteps) return text
  return toSteps ? splitSentences(text) : text.trim().replace(/\s*\n\s*/g, ' ')
}
