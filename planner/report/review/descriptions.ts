import type { Block, BlockPhase } from '../../core/blocks/block.ts'
import type { BoardProposal, ProposalText } from '../text/proposal.ts'
import { toldBefore } from './told-before.ts'

export interface ReviewedDescription extends ProposalText {
  /** Where its boards tell nothing: what they may have told at the last review. */
  readonly told?: readonly string[]
}

/** All descriptions of an exercise, also those of which its boards tell nothing, or nothing any more. */
export function descriptionsOf(block: Block, { desc }: BoardProposal): ReviewedDescription[] {
  const told = toldBefore(block).desc
  const described = (id: string, titulo: string, { dmode, text, note }: Block | BlockPhase, before = 0) =>
    desc.find(description => description.id === id) ?? {
      id,
      titulo,
      pasos: dmode === 'steps',
      l: [],
      seg: '',
      prop: '',
      cur: text,
      note,
      // The signature has the texts in order, but not their phases: the first and the last ones belong to other phases,
      // which still have theirs.
      told: told.filter((_, at) => at >= before && told.length - at > desc.length - before),
    }
  if (!block.cx) return [described('', 'Descripción del ejercicio', block)]
  const phases = block.ph ?? []
  return phases.map((phase, at) => {
    const before = phases.slice(0, at).filter(({ id }) => desc.some(text => text.id === id)).length
    return described(phase.id, `Fase ${at + 1} · Explicación`, phase, before)
  })
}
