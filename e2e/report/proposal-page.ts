import { proposeFromBoards } from '../../planner/report/text/proposal.ts'

/** Puts the function that writes texts from boards on a page of its own, where `review.speed.spec.ts` times it. */
declare global {
  var propose: typeof proposeFromBoards
}
globalThis.propose = proposeFromBoards
