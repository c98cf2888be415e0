import { textOf, textsOf } from '../../core/base/stored.ts'
import type { Block } from '../../core/blocks/block.ts'
import { textSimilarity } from '../diff/diff-texts.ts'
import { lcsPairs } from '../diff/lcs.ts'
import { withoutConnector } from '../text/action-sentences.ts'
import { type BoardProposal, boardsChanged } from '../text/proposal.ts'
import { splitSentences } from '../text/sentences.ts'
import { descriptionsOf } from './descriptions.ts'

/**
 * What the boards proposed at the last review, by the text's key; nothing for an exercise that never had one. Once the
 * boards change, what he has kept of theirs against that proposal is up for decision again.
 */
export type EarlierTexts = Readonly<Partial<Record<string, string>>>

export function earlierTexts(block: Block, proposal: BoardProposal): EarlierTexts {
  const review = readReview(block.rl)
  if (!review) return {}
  const { setup, desc, name, vars } = review
  const [kept = [], left = []] = boardsChanged(block) ? [review.kept, review.left] : []
  const withKept = (told: string, current: string) => {
    const there = sentencesOf(current)
    const own = kept.filter(sentence => there.includes(sentence))
    const sentences = sentencesOf(told).filter(sentence => !left.includes(sentence))
    if (own.length === 0 && sentences.length === sentencesOf(told).length) return told
    for (const sentence of own) {
      const other = sentences.findIndex(unit => !there.includes(unit) && textSimilarity(unit, sentence) > 0)
      // He has kept it in the place of another, or where the boards tell nothing any more.
      sentences.splice(other < 0 ? sentences.length : other, 1, sentence)
    }
    return sentences.join(told.includes('\n') ? '\n' : ' ')
  }
  const all = descriptionsOf(block, proposal)
  const speaking = all.filter(({ prop }) => prop)
  const described = speaking.length === desc.length ? speaking : all
  return {
    name,
    setup: withKept(setup, block.setup),
    vars: withKept(vars, block.vars),
    ...Object.fromEntries(
      matched(desc, described).map(([text, { id, cur }]) => [`d:${id}`, withKept(text, cur)]),
    ),
  }
}

/**
 * The stamp of a review: the boards' signature, their sentences that `block` still has though they tell them no more, and
 * those that it never had.
 */
export function reviewStamp(signature: string, earlier: string | undefined, block: Block): string {
  const [before, now] = [readReview(earlier), readReview(signature)]
  const told = sentencesOf(...toldIn(now))
  const there = sentencesOf(block.setup, block.vars, block.text, ...(block.ph ?? []).map(({ text }) => text))
  const kept = [...sentencesOf(...toldIn(before)), ...(before?.kept ?? [])].filter(
    sentence => there.includes(sentence) && !told.includes(sentence),
  )
  const had = sentencesOf(...toldIn(before)).filter(sentence => !before?.left.includes(sentence))
  const left = told.filter(sentence => ![...there, ...had].some(other => saysSame(other, sentence)))
  const lists = [kept, left].map(sentences => JSON.stringify([...new Set(sentences)]))
  return kept.length + left.length > 0 ? [signature, ...lists].join('\n') : signature
}

const saysSame = (one: string, other: string) => withoutConnector(one) === withoutConnector(other)

function toldIn(review: ReturnType<typeof readReview>): string[] {
  return review ? [review.setup, ...review.desc, review.vars] : []
}

function sentencesOf(...texts: string[]): string[] {
  return texts.flatMap(text => splitSentences(text).split('\n')).filter(Boolean)
}

function readReview(stamp = '') {
  const [signature = '', kept = '', left = ''] = stamp.split('\n')
  // The signature counts people and materials first.
  const texts = parsedList(signature.slice(signature.indexOf(']]|') + 3))
  if (!texts) return undefined
  const [setup, desc, name, , vars] = texts
  return {
    setup: textOf(setup),
    desc: textsOf(desc),
    name: textOf(name),
    vars: textOf(vars),
    kept: textsOf(parsedList(kept)),
    left: textsOf(parsedList(left)),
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
