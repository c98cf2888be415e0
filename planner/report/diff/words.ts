/** A word, a sentence or a line, with the white space before it. */
export interface SpacedWord {
  readonly sp: string
  readonly w: string
}

/** Each punctuation mark or symbol is a word of its own. */
export function wordsOf(text: string): SpacedWord[] {
  return [...text.matchAll(/(\s*)([\p{L}\p{N}]+|\S)/gu)].map(([, sp, w]) => ({ sp: sp!, w: w! }))
}

/** The lines of numbered steps, or the sentences of running text. Any full stop ends one, also that of "1.5". */
export function unitsOf(text: string, steps: boolean): SpacedWord[] {
  if (steps) return text.split('\n').flatMap(line => (line.trim() ? { sp: '\n', w: line.trim() } : []))
  let end = 0
  return [...text.matchAll(/[^.!?\s][^.!?\n]*[.!?]*|[.!?]+/g)].map(({ 0: sentence, index }) => {
    const gap = text.slice(end, index)
    const w = sentence.trimEnd()
    const sp = end === 0 || gap.includes('\n') ? ' ' : gap
    end = index + w.length
    return { sp, w }
  })
}

export function joinWords(words: readonly SpacedWord[]): string {
  return words.map(({ sp, w }, index) => (index === 0 ? w : sp + w)).join('')
}

/** Of two gaps the one that separates more: a line break, a blank, nothing. */
export function widerGap(a: string, b: string): string {
  return !a || b === '\n' ? b : a
}

export function isLetterOrDigit(character: string | undefined): boolean {
  return /^[\p{L}\p{N}]/u.test(character ?? '')
}
