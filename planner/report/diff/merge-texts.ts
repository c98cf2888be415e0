import { differsInSubject } from '../text/action-sentences.ts'
import { splitSentences } from '../text/sentences.ts'
import { alongPairs, bare, diffWords, markedText, type Stretch } from './diff-texts.ts'
import { equalPairs, lcsPairs, type Pair } from './lcs.ts'
import type { Decision, MarkedText } from './marked-text.ts'
import { contains, pairSentences } from './pair-sentences.ts'
import { joinWords, type SpacedWord, unitsOf, wordsOf } from './words.ts'

/**
 * `base` is what the boards told before, of which the coach has made `current`. What he has written himself is in no
 * mark, or in one that is rejected to begin with: no word of his goes unless he takes it out.
 */
export function mergeTexts(base: string, current: string, proposal: string, steps: boolean): MarkedText {
  const stretches = mergeStretches(base, inWordsOf(base, current, steps), proposal, steps)
  if (stretches.every(({ sep }) => sep === undefined)) return keptText(current)
  const merged = joinWords(stretches.flatMap(({ nw }) => nw))
  return markedText(stretches, merged, steps)
}

/** The same without marks. Where both have changed `base` it has the words of both. */
export function mergedText(base: string, current: string, proposal: string, steps: boolean): string {
  const stretches = mergeStretches(base, current, proposal, steps).filter(({ isRefused }) => !isRefused)
  return joinWords(stretches.flatMap(({ od, nw, v }) => (v ? [...od, ...nw] : nw)))
}

/** The text with each sentence as the boards told it, where it was turned from steps into running text or back. */
export function inWordsOf(told: string, text: string, steps: boolean): string {
  const [units, source] = [unitsOf(text, steps), toldUnits(told, steps)]
  const pairs = lcsPairs(units, source, ({ w: mine }, { w: theirs }) =>
    mine === theirs ? 2 : Number(differsInSubject(mine, theirs, told)),
  )
  const words = new Map(pairs.map(([from, to]) => [units[from], source[to]!.w]))
  if (units.every(unit => (words.get(unit) ?? unit.w) === unit.w)) return text
  return joinWords(units.map(unit => ({ ...unit, w: words.get(unit) ?? unit.w })))
}

/** It may have been running text. */
function toldUnits(told: string, steps: boolean): SpacedWord[] {
  return unitsOf(steps && !told.includes('\n') ? splitSentences(told) : told, steps)
}

/** A text to which nothing is proposed. */
export function keptText(text: string): MarkedText {
  return { txt: text, base: text, proposal: text, h: [], typed: false }
}

/** One text in place of another, as a single decision. */
export function replacedText(current: string, proposal: string, v?: Decision): MarkedText {
  const [od, nw] = [[{ sp: '', w: current }], [{ sp: '', w: proposal }]]
  return markedText([{ od, nw, sep: ' ', v }], proposal, false)
}

function mergeStretches(before: string, now: string, next: string, steps: boolean): Stretch[] {
  const sep = steps ? '\n' : ' '
  const [current, proposal] = [unitsOf(now, steps), unitsOf(next, steps)]
  const paired = pairSentences(toldUnits(before, steps), current, proposal)
  const { pairs, refused, own, origins, moved, said } = paired
  const opening = proposal.find(unit => !refused.has(unit))
  /** A new sentence stands right before the next pair, and has taken over its line break. */
  let isAfterNew = false

  return alongPairs(current, proposal, pairs, {
    paired(mine, theirs) {
      const told = isAfterNew ? theirs : { ...theirs, sp: mine.sp }
      if (!own.has(mine)) return diffWords(mine, told)
      return origins.has(mine) ? mergeWords(origins.get(mine)!, mine, told, sep) : besideOwn(mine, told, sep)
    },
    unpaired(od, nw, last) {
      const added = nw.filter(unit => !said.has(unit) && !refused.has(unit))
      const again = nw.filter(unit => !said.has(unit) && refused.has(unit))
      const stretches = od.map(unit => {
        if (!own.has(unit)) return [{ od: [unit], nw: added.splice(0, 1), sep }]
        const told = moved.get(unit)
        return told ? besideOwn(unit, { ...told, sp: unit.sp }, sep) : [same(unit)]
      })
      // The rest follows what the boards have told before it, and the words that the coach begins with.
      const isOpening = nw.find(unit => !refused.has(unit)) === opening
      const at = od.findLastIndex(unit => !own.has(unit)) + 1 || (isOpening ? od.length : 0)
      const previous = od[at - 1] ?? last
      const isApart = previous && own.has(previous) && (isOpening || !/[.!?]$/.test(previous.w))
      const rest = added.map((unit, n) => ({
        od: [],
        nw: [isApart && !n ? { ...unit, sp: '\n' } : unit],
        sep,
      }))
      isAfterNew = rest.length > 0 && at === od.length
      const refusal: Stretch[] =
        again.length > 0 ? [{ od: [], nw: again, sep, v: 'no', isRefused: true }] : []
      return stretches.toSpliced(at, 0, rest, refusal).flat()
    },
  })
}

/** The boards tell much the same as a sentence of the coach: they may add words to his, else theirs is a tap away. */
function besideOwn(own: SpacedWord, told: SpacedWord, sep: string): Stretch[] {
  if (contains(own, told)) return [same(own)]
  const words = diffWords(own, told)
  const isLonger = words.every(({ od, sep }) => sep === undefined || !od.length)
  return isLonger ? words : [{ od: [own], nw: [told], sep, v: 'no' }]
}

function mergeWords(
  baseUnit: SpacedWord,
  currentUnit: SpacedWord,
  newUnit: SpacedWord,
  sep: string,
): Stretch[] {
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
  // Half a sentence of his with half of theirs would say what neither does.
  return stretches.some(({ v }) => v) ? [{ od: [currentUnit], nw: [newUnit], sep, v: 'no' }] : stretches
}

/** What lies between two words that all three texts have. */
function mergeBetween(base: SpacedWord[], current: SpacedWord[], proposal: SpacedWord[]): Stretch[] {
  const [was, is, becomes] = [base, current, proposal].map(words => bare(words).join(' '))
  if (becomes === was || becomes === is) return current.map(same)
  if (is === was) return [{ od: current, nw: proposal, sep: ' ' }]
  return was || (is && becomes) ? [{ od: current, nw: proposal, sep: ' ', v: 'no' }] : current.map(same)
}

function same(word: SpacedWord): Stretch {
  return { od: [word], nw: [word] }
}
