import { jsonOf, listOf, textOf, textsOf } from '../../core/base/stored.ts'
import type { Block } from '../../core/blocks/block.ts'

/** The boards' texts at the last review, from its signature, which counts people and materials first. */
export function toldBefore({ rl = '' }: Block) {
  const [setup, desc, , , vars] = listOf(jsonOf(rl.slice(rl.indexOf(']]|') + 3)))
  return { setup: [textOf(setup)], desc: textsOf(desc), vars: [textOf(vars)] }
}
