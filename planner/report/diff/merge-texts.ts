import { withoutConnector } from '../text/action-sentences.ts'
import { splitSentences } from '../text/sentences.ts'
import { bare, diffWords, markedText, type Stretch, unitSimilarity } from './diff-texts.ts'
import { equalPairs, lcsPairs, type Pair } from './lcs.ts'
import type { MarkedText } from './marked-text.ts'
import { joinWords, type SpacedWord, unitsOf, wordsOf } from './words.ts'

/**
 * `current` and `proposal` were both made of `base`. Marks stand only where the proposal has changed something that the
 * coach has not: his own words are in none of them, so no decision can take them away.
 */
export function mergeTexts(base: string, current: string, proposal: string, steps: boolean): MarkedText {
  const stretches = mergeUnits(
    // It may have been running text.
    unitsOf(steps && !base.includes('\n') ? splitSentences(base) : base, steps),
    unitsOf(current, steps),
    unitsOf(proposal, steps),
    steps ? '\n' : ' ',
  )
  if (stretches.every(({ sep }) => sep === undefined)) return keptText(current)
  const merged = joinWords(stretches.flatMap(({ nw }) => nw))
  return markedText(stretches, merged, steps)
}

/** A text to which nothing is proposed. */
export function keptText(text: string): MarkedText {
  return { txt: text, base: text, proposal: text, h: [], typed: false }
}

function mergeUnits(
  base: SpacedWord[],
  current: SpacedWord[],
  proposal: SpacedWord[],
  sep: string,
): Stretch[] {
  const kept = new Map(lcsPairs(base, current, unitSimilarity))
  const told = new Map(lcsPairs(base, proposal, unitSimilarity))
  const own = current.filter(({ w }) => !base.some(unit => unit.w === w))
  const stretches: Stretch[] = []
  let [nextOwn, nextNew] = [0, 0]

  const tellNew = (end: number) => {
    for (const unit of proposal.slice(nextNew, end))
      if (!own.some(written => contains(written, unit))) stretches.push({ od: [], nw: [unit], sep })
    nextNew = end + 1
  }
  const keepOwn = (end: number) => {
    stretches.push(...current.slice(nextOwn, end).map(same))
    nextOwn = end + 1
  }

  for (const [at, unit] of base.entries()) {
    const [mine, theirs] = [kept.get(at), told.get(at)]
    if (theirs !== undefined) tellNew(theirs)
    if (mine === undefined) continue
    keepOwn(mine)
    const written = current[mine]!
    if (theirs !== undefined) stretches.push(...mergeWords(unit, written, proposal[theirs]!))
    else stretches.push(written.w === unit.w ? { od: [written], nw: [], sep } : same(written))
  }
  tellNew(proposal.length)
  keepOwn(current.length)
  return stretches
}

/** The coach says it already, and more. */
function contains(written: SpacedWord, unit: SpacedWord): boolean {
  const words = bare(wordsOf(withoutConnector(unit.w)))
  return equalPairs(bare(wordsOf(written.w)), words).length === words.length
}

function mergeWords(baseUnit: SpacedWord, currentUnit: SpacedWord, newUnit: SpacedWord): Stretch[] {
  if (currentUnit.w === baseUnit.w) return diffWords(currentUnit, newUnit)
  const [base, current, proposal] = [baseUnit, currentUnit, newUnit].map(({ sp, w }) => wordsOf(sp + w)) as [
    SpacedWord[],
    SpacedWord[],
    SpacedWord[],
  ]
  const told = new Map(equalPairs(bare(base), bare(proposal)))
  const common = equalPairs(bare(base), bare(current)).filter(([at]) => told.has(at))
  const end: Pair = [base.length, current.length]
  const stretches: Stretch[] = []
  let [i, j, k] = [0, 0, 0]
  for (const [at, mine] of [...common, end]) {
    const theirs = told.get(at) ?? proposal.length
    stretches.push(...mergeBetween(base.slice(i, at), current.slice(j, mine), proposal.slice(k, theirs)))
    if (current[mine]) stretches.push(same(current[mine]))
    ;[i, j, k] = [at + 1, mine + 1, theirs + 1]
  }
  return stretches
}

/** What lies between two words that all three texts have. */
function mergeBetween(base: SpacedWord[], current: SpacedWord[], proposal: SpacedWord[]): Stretch[] {
  const [was, is, becomes] = [base, current, proposal].map(words => bare(words).join(' '))
  const written = current.map(same)
  if (becomes === was || becomes === is) return written
  if (is === was) return [{ od: current, nw: proposal, sep: ' ' }]
  // Both have changed the same words: the coach's stay. Where there were none, there is room for both.
  return was ? written : [{ od: [], nw: proposal, sep: ' ' }, ...written]
}

function same(word: SpacedWord): Stretch {
  return { od: [word], nw: [word] }
}
