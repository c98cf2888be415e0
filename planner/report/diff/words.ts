import { FULL_STOP } from '../text/sentences.ts'

/** A word, a sentence or a line, with the white space before it. */
export interface SpacedWord {
  readonly sp: string
  readonly w: string
}

const WORD = new RegExp(
  String.raw`(\s*)((?:[\p{L}\p{N}]|(?!${FULL_STOP.source})\.(?!\.|$))+|\S)`,
  FULL_STOP.flags,
)

/** Each punctuation mark or symbol is a word of its own, but not what looks like a full stop in "1.5" or "máx. 3". */
export function wordsOf(text: string): SpacedWord[] {
  return [...text.matchAll(WORD)].map(([, sp, w]) => ({ sp: sp!, w: w! }))
}

const SENTENCE_END = new RegExp(String.raw`${FULL_STOP.source}|[!?][.!?]*(?!\S)|\n|$`, FULL_STOP.flags)

/** The lines of numbered steps, or the sentences of running text. */
export function unitsOf(text: string, steps: boolean): SpacedWord[] {
  if (steps) return text.split('\n').flatMap(line => (line.trim() ? { sp: '\n', w: line.trim() } : []))
  const units: SpacedWord[] = []
  let start = 0
  let end = 0
  for (const { 0: stop, index } of text.matchAll(SENTENCE_END)) {
    const sentence = text.slice(start, index + stop.length)
    start += sentence.length
    const w = sentence.trim()
    if (!w) continue
    const gap = text.slice(end, start - sentence.trimStart().length)
    // The first sentence gets a blank, in case a proposed one is put before it.
    units.push({ sp: end === 0 ? ' ' : gap, w })
    end = start - (sentence.length - sentence.trimEnd().length)
  }
  return units
}

export function joinWords(words: readonly SpacedWord[]): string {
  return words.map(({ sp, w }, index) => (index === 0 ? w : sp + w)).join('')
}

/** Of two gaps the one that separates more: a line break, a blank, nothing. */
export function widerGap(a: string, b: string): string {
  return !a || b.includes('\n') ? b : a
}

export function endsSentence(text = ''): boolean {
  return /[.!?]$/.test(text)
}

export function isLetterOrDigit(character: string | undefined): boolean {
  return /^[\p{L}\p{N}]/u.test(character ?? '')
}
