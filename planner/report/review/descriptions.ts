import type { Block, BlockPhase } from '../../core/blocks/block.ts'
import type { BoardProposal, ProposalText } from '../text/proposal.ts'

/** All that an exercise has of descriptions, also those of which its boards tell nothing, or nothing any more. */
export function descriptionsOf(block: Block, { desc }: BoardProposal): ProposalText[] {
  const described = (id: string, titulo: string, { dmode, text, note }: Block | BlockPhase) =>
    desc.find(description => description.id === id) ?? {
      id,
      titulo,
      pasos: dmode === 'steps',
      l: [],
      seg: '',
      prop: '',
      cur: text,
      note,
    }
  if (!block.cx) return [described('', 'Descripción del ejercicio', block)]
  return (block.ph ?? []).map((phase, at) => described(phase.id, `Fase ${at + 1} · Explicación`, phase))
}
