import type { Block, BlockPhase } from '../../core/blocks/block.ts'
import type { BoardProposal, ProposalText } from '../text/proposal.ts'
import { lastProposal } from './last-proposal.ts'

export interface ReviewedDescription extends ProposalText {
  /** If the boards propose no text for it now: the texts that they may have proposed at the last review. */
  readonly proposedBefore?: readonly string[]
}

/** All descriptions of an exercise, including those for which its boards propose nothing. */
export function descriptionsOf(block: Block, { desc }: BoardProposal): ReviewedDescription[] {
  const proposed = lastProposal(block).desc
  const described = (
    id: string,
    titulo: string,
    { dmode, text, note }: Block | BlockPhase,
    textsBefore = 0,
  ) =>
    desc.find(description => description.id === id) ?? {
      id,
      titulo,
      pasos: dmode === 'steps',
      l: [],
      seg: '',
      prop: '',
      cur: text,
      note,
      // `proposed` has the last review's texts in the phases' order, without the phases' ids. The first ones belong to
      // earlier phases that still have a proposal, the last ones to later phases. Any of the others may be this phase's.
      proposedBefore: proposed.filter(
        (_, at) => at >= textsBefore && proposed.length - at > desc.length - textsBefore,
      ),
    }
  if (!block.cx) return [described('', 'Descripción del ejercicio', block)]
  const phases = block.ph ?? []
  return phases.map((phase, at) => {
    const textsBefore = phases.slice(0, at).filter(({ id }) => desc.some(text => text.id === id)).length
    return described(phase.id, `Fase ${at + 1} · Explicación`, phase, textsBefore)
  })
}
