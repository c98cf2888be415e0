import { equalPairs, lcsPairs, type Pair } from './lcs.ts'
import { type Gaps, type MarkedText, markShownText, type TextMark } from './marked-text.ts'
import { endsSentence, joinWords, type SpacedWord, unitsOf, widerGap, wordsOf } from './words.ts'

/** A stretch of the merged text, as the current text and the proposal have it. */
interface Stretch {
  readonly od: readonly SpacedWord[]
  readonly nw: readonly SpacedWord[]
  /** What to show between the two where they differ; absent where they are the same. */
  readonly sep?: string
  readonly isSentence?: boolean
}

/** Compares two texts: pairs the sentences (with `steps`, the lines) that resemble each other, then the words in them. */
export function diffTexts(current: string, proposal: string, steps: boolean): MarkedText {
  if (!current.trim()) return { txt: proposal, base: proposal, h: [], typed: false }
  const sep = steps ? '\n' : ' '
  const oldUnits = unitsOf(current, steps)
  const newUnits = unitsOf(proposal, steps)
  const stretches = alongPairs(oldUnits, newUnits, lcsPairs(oldUnits, newUnits, unitSimilarity), {
    // A sentence that resembles one of the coach's keeps the line break that he put before it.
    paired: (od, nw) => diffWords(od, { ...nw, sp: od.sp }),
    // Where none are alike, the first new sentence replaces the first old one, and so on.
    unpaired: (od, nw) =>
      Array.from({ length: Math.max(od.length, nw.length) }, (_, at) => ({
        od: od.slice(at, at + 1),
        nw: nw.slice(at, at + 1),
        sep,
        isSentence: endsSentence(nw[at]?.w),
      })),
  })
  const { txt, h } = merge(stretches, sep)
  return { txt, base: txt, h, typed: false }
}

/** 2 for the same text, else the share of words that they have in common, or 0 if that is below a half. */
function unitSimilarity(x: SpacedWord, y: SpacedWord): number {
  if (x.w === y.w) return 2
  const a = bare(wordsOf(x.w.toLowerCase()))
  const b = bare(wordsOf(y.w.toLowerCase()))
  const share = (2 * equalPairs(a, b).length) / (a.length + b.length)
  return share < 0.5 ? 0 : share
}

function diffWords(oldUnit: SpacedWord, newUnit: SpacedWord): Stretch[] {
  const oldWords = wordsOf(oldUnit.sp + oldUnit.w)
  const newWords = wordsOf(newUnit.sp + newUnit.w)
  // If only a "y" or "el" stayed the same between two changes, it counts as changed, too: the two become one.
  const pairs = equalPairs(bare(oldWords), bare(newWords)).filter((pair, at, all) => {
    const before = all[at - 1]
    const after = all[at + 1]
    return !before || !after || oldWords[pair[0]]!.w.length > 2 || adjoin(before, pair) || adjoin(pair, after)
  })
  return alongPairs(oldWords, newWords, pairs, {
    paired: (od, nw) => [{ od: [od], nw: [nw] }],
    unpaired: (od, nw) => (od.length + nw.length > 0 ? [{ od, nw, sep: ' ' }] : []),
  })
}

function bare(words: readonly SpacedWord[]): string[] {
  return words.map(word => word.w)
}

function adjoin(first: Pair, second: Pair): boolean {
  return second[0] === first[0] + 1 && second[1] === first[1] + 1
}

interface StretchMakers {
  paired(od: SpacedWord, nw: SpacedWord): Stretch[]
  /** All that lies between two pairs. */
  unpaired(od: SpacedWord[], nw: SpacedWord[]): Stretch[]
}

function alongPairs(
  od: SpacedWord[],
  nw: SpacedWord[],
  pairs: readonly Pair[],
  make: StretchMakers,
): Stretch[] {
  const stretches: Stretch[] = []
  let [nextOld, nextNew] = [0, 0]
  for (const [i, j] of pairs) {
    stretches.push(
      ...make.unpaired(od.slice(nextOld, i), nw.slice(nextNew, j)),
      ...make.paired(od[i]!, nw[j]!),
    )
    nextOld = i + 1
    nextNew = j + 1
  }
  return [...stretches, ...make.unpaired(od.slice(nextOld), nw.slice(nextNew))]
}

function merge(stretches: readonly Stretch[], unitGap: string): Pick<MarkedText, 'txt' | 'h'> {
  const oldGaps = gapsAround(stretches, 'od', unitGap)
  const newGaps = gapsAround(stretches, 'nw', unitGap)
  const h: TextMark[] = []
  let txt = ''
  /** The gap that the mark just written wants after it. */
  let owed: string | undefined
  for (const [at, { od, nw, sep, isSentence }] of stretches.entries()) {
    if (sep === undefined) {
      txt += (txt && (owed ?? od[0]!.sp)) + joinWords(od)
      owed = undefined
      continue
    }
    const mark = {
      od: joinWords(od),
      nw: joinWords(nw),
      sep,
      isSentence,
      gaps: { od: oldGaps[at]!, nw: newGaps[at]! },
    }
    const shownGap = (edge: 0 | 1) => widerGap(mark.od && mark.gaps.od[edge], mark.nw && mark.gaps.nw[edge])
    if (txt) txt += widerGap(owed ?? '', shownGap(0))
    const start = txt.length
    txt += markShownText(mark)
    h.push({ ...mark, r: [start, txt.length] })
    owed = shownGap(1)
  }
  return { txt, h }
}

/** The gaps before and after each stretch in one of the two texts. Where that text has no words, both are the same gap. */
function gapsAround(stretches: readonly Stretch[], side: 'od' | 'nw', atEnd: string): Gaps[] {
  const gaps: Gaps[] = []
  let after = atEnd
  for (const stretch of stretches.toReversed()) {
    const before = stretch[side][0]?.sp ?? after
    gaps.push([before, after])
    after = before
  }
  return gaps.reverse()
}
