import { jsonOf, listOf, textOf, textsOf } from '../../core/base/stored.ts'
import type { Block } from '../../core/blocks/block.ts'

/** The texts that "Auto" proposed at the last review. They are stored in `rl`, after the counts of people and materials. */
export function lastProposal({ rl = '' }: Block) {
  const [setup, desc, , , vars] = listOf(jsonOf(rl.slice(rl.indexOf(']]|') + 3)))
  return { setup: [textOf(setup)], desc: textsOf(desc), vars: [textOf(vars)] }
}
