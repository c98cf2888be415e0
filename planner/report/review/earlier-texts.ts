import { textOf, textsOf } from '../../core/base/stored.ts'
import type { Block } from '../../core/blocks/block.ts'
import { textSimilarity } from '../diff/diff-texts.ts'
import { lcsPairs } from '../diff/lcs.ts'
import type { BoardProposal } from '../text/proposal.ts'
import { descriptionsOf } from './descriptions.ts'

/** What the boards proposed at the last review, by the text's key; nothing for an exercise that never had one. */
export type EarlierTexts = Readonly<Partial<Record<string, string>>>

export function earlierTexts(block: Block, proposal: BoardProposal): EarlierTexts {
  const { rl = '' } = block
  // The signature counts people and materials first.
  const texts = parsedList(rl.slice(rl.indexOf(']]|') + 3))
  if (!texts) return {}
  const [setup, desc, name, , vars] = texts
  const told = textsOf(desc)
  const all = descriptionsOf(block, proposal)
  const speaking = all.filter(({ prop }) => prop)
  const described = speaking.length === told.length ? speaking : all
  return {
    name: textOf(name),
    setup: textOf(setup),
    vars: textOf(vars),
    ...Object.fromEntries(matched(told, described).map(([text, { id }]) => [`d:${id}`, text])),
  }
}

/** The signature doesn't say whose each text was. One that can't be told apart counts as the coach's own work. */
function matched<T extends { cur: string }>(told: readonly string[], described: readonly T[]): [string, T][] {
  if (told.length === described.length) return described.map((description, at) => [told[at]!, description])
  const current = described.map(({ cur }) => cur)
  return lcsPairs(told, current, textSimilarity).map(([from, to]) => [told[from]!, described[to]!])
}

function parsedList(json: string): unknown[] | undefined {
  try {
    const list: unknown = JSON.parse(json)
    return Array.isArray(list) ? list : undefined
  } catch {
    return undefined
  }
}
