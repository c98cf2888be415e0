import { equalPairs } from './lcs.ts'
import { type MarkedText, markParts, PLACEHOLDER, type Range } from './marked-text.ts'
import { isLetterOrDigit, wordsOf } from './words.ts'

/** How the characters of a text under review are painted, as CSS classes. A mark is a proposed change. */
type Paint =
  | 'y' // what a pending mark would add
  | 'r' // what it would remove
  | 'g' // accepted
  | 'k' // the old words of a rejected mark
  | 'm' // the placeholder for words that accepting a mark has removed
  | 'mg' // the placeholder for words that rejecting a mark has removed
  | 'b' // typed by the coach

/** Characters that are painted alike. */
export interface Run {
  readonly t: string
  readonly c: Paint | undefined
  /** The index of the mark that they belong to. */
  readonly markIndex: number | undefined
}

/** Splits a text into runs. The word at `typingCaret` is still being typed: it is painted once the caret has left it. */
export function markRuns(st: MarkedText, typingCaret = -1): Run[] {
  const { txt } = st
  const paints = new Array<Paint | undefined>(txt.length)
  const marks = new Array<number | undefined>(txt.length)
  const paint = (range: Range, c: Paint | undefined) => paints.fill(c, ...range)

  for (const range of st.typed ? typedRanges(st, typingCaret) : []) paint(range, 'b')
  for (const [index, mark] of st.h.entries()) {
    const [start] = mark.r
    marks.fill(index, ...mark.r)
    if (!mark.v) {
      const { od, nw } = markParts(mark)
      paint(mark.r, undefined)
      paint(od, 'r')
      paint(nw, 'y')
      continue
    }
    paint(mark.r, mark.v === 'si' ? 'g' : 'k')
    if (txt[start] !== PLACEHOLDER) continue
    paints[start] = mark.v === 'si' ? 'm' : 'mg'
    // The blank between the placeholder and the new words.
    if (mark.od && mark.nw) paints[start + 1] = undefined
  }

  const runs: Run[] = []
  for (let start = 0, end = 1; end <= txt.length; end++) {
    if (end < txt.length && paints[end] === paints[start] && marks[end] === marks[start]) continue
    runs.push({ t: txt.slice(start, end), c: paints[start], markIndex: marks[start] })
    start = end
  }
  return runs
}

/** The runs of each line, without the line breaks. */
export function runLines(runs: readonly Run[]): Run[][] {
  const lines: Run[][] = [[]]
  for (const run of runs) {
    for (const [index, t] of run.t.split('\n').entries()) {
      if (index > 0) lines.push([])
      if (t) lines.at(-1)!.push({ ...run, t })
    }
  }
  return lines
}

/** The words that weren't in the text when the review began, and the blanks between two of them. */
function typedRanges({ txt, base }: MarkedText, typingCaret: number): Range[] {
  const words = wordsOf(txt)
  const pairs = equalPairs(
    words.map(word => word.w),
    wordsOf(base).map(word => word.w),
  )
  const original = new Set(pairs.map(([index]) => index))

  const ranges: Range[] = []
  let end = 0
  for (const [index, { sp, w }] of words.entries()) {
    const followsTyped = ranges.at(-1)?.[1] === end && /^[ \t]*$/.test(sp)
    const start = end + sp.length
    end = start + w.length
    const isBeingTyped = typingCaret > start && typingCaret <= end && isLetterOrDigit(w)
    if (!original.has(index) && !isBeingTyped) ranges.push([followsTyped ? start - sp.length : start, end])
  }
  return ranges
}
