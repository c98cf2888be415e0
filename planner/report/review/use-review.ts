import { useEffect, useMemo, useState } from 'react'
import type { Block } from '../../core/blocks/block.ts'
import { countExerciseBoards } from '../text/counts.ts'
import { proposalSignature, proposeFromBoards } from '../text/proposal.ts'
import type { Review } from './apply-review.ts'
import { reviewCache } from './review-cache.ts'
import { type ChangeReview, initialReview } from './review-state.ts'
import { reviewEntries } from './review-texts.ts'

/** What every section of the review screen works with. */
export interface ReviewProps {
  review: Review
  change: ChangeReview
}

/** The review of an exercise that has boards, going on where it was left as long as the exercise hasn't changed. */
export function useReview(exercise: Block): ReviewProps {
  // Keeps the exercise as it was: if a board is saved during the review, the proposal must not change.
  const [block] = useState(exercise)
  const [firma] = useState(() => reviewSignature(block))
  const [state, change] = useState(() => {
    const left = reviewCache.get(block.id)
    return left?.firma === firma
      ? left.s
      : initialReview(block, countExerciseBoards(block)!, proposeFromBoards(block))
  })
  useEffect(() => void reviewCache.set(block.id, { firma, s: state }), [block.id, firma, state])

  const proposal = useMemo(() => proposeFromBoards(block, state.dos || undefined), [block, state.dos])
  return { review: { block, state, entries: reviewEntries(state, block, proposal) }, change }
}

/** A text with everything that a review starts from. If any of it has changed, the review begins anew. */
function reviewSignature(block: Block): string {
  const { gk, aux, mats, setup, name, cats, vars, cor, rl, rl2, ph = [] } = block
  const descriptions = [block, ...ph].map(({ id, text, dmode, note }) => [id, text, dmode, note])
  return `${proposalSignature(block)}|${JSON.stringify([gk, aux, mats, setup, name, cats, vars, cor, rl, rl2, descriptions])}`
}
