import { proposeFromBoards } from '../../planner/report/text/proposal.ts'

/** The writer of texts on a page of its own, to be timed. */
declare global {
  var propose: typeof proposeFromBoards
}
globalThis.propose = proposeFromBoards
