import { endsSentence, widerGap } from './words.ts'

/** A current and a proposed text merged into one that can be edited, with a mark on each difference. */
export interface MarkedText {
  /** What the coach sees and types into. */
  readonly txt: string
  /** `txt` before the coach changed it: words that aren't in it were typed. */
  readonly base: string
  /** The marks in the order of the text; they never overlap. */
  readonly h: readonly TextMark[]
  /** The coach has typed in the text. */
  readonly typed: boolean
}

export interface TextMark {
  /** The old words and the new ones; one of them may be empty. */
  readonly od: string
  readonly nw: string
  /** What stands between the two while the mark is pending. */
  readonly sep: string
  /** The new words are a whole sentence. */
  readonly isSentence?: boolean
  /** Where it shows in `txt`. */
  readonly r: Range
  /** Absent while it is pending. */
  readonly v?: Decision
  /** The white space around the mark in each text; absent once the coach types beside the mark, as then his own counts. */
  readonly gaps?: { readonly od: Gaps; readonly nw: Gaps }
}

export type Decision = 'si' | 'no'
export type Range = readonly [start: number, end: number]
export type Gaps = readonly [before: string, after: string]

/** An em space, which stands where a decision has removed text: the coach can tap it to undo the decision. */
export const PLACEHOLDER = '\u2003'

export function markShownText({ od, nw, sep, v }: Omit<TextMark, 'r'>): string {
  if (v === 'no') return od || PLACEHOLDER
  if (v === 'si') return [od && PLACEHOLDER, nw].filter(Boolean).join(' ')
  return [od, nw].filter(Boolean).join(sep)
}

/** Where the old and the new words of a pending mark are; a part that it lacks is an empty range. */
export function markParts({ od, nw, r: [start, end] }: TextMark): { od: Range; nw: Range } {
  return { od: [start, start + od.length], nw: [end - nw.length, end] }
}

/** Taking the same decision again takes it back. */
export function decideMark(st: MarkedText, index: number, decision: Decision): MarkedText {
  const mark = st.h[index]!
  const v = mark.v === decision ? undefined : decision
  const shown = markShownText({ ...mark, v })
  const [start] = mark.r
  const { txt, h } = replaceRange(st, mark.r, shown)
  return { ...st, txt, h: h.with(index, { ...mark, v, r: [start, start + shown.length] }) }
}

/** Moves the marks after the range along; those that overlap it are the caller's business. */
export function replaceRange(st: MarkedText, [start, end]: Range, text: string): MarkedText {
  const shift = text.length - (end - start)
  return {
    ...st,
    txt: st.txt.slice(0, start) + text + st.txt.slice(end),
    h: st.h.map(mark => (mark.r[0] < end ? mark : { ...mark, r: [mark.r[0] + shift, mark.r[1] + shift] })),
  }
}

export function isAccepted({ v }: TextMark, acceptPending: boolean): boolean {
  return v ? v === 'si' : acceptPending
}

/** The plain text that results from the decisions. With `dropEmptied`, lines that they have emptied are removed. */
export function resolveMarkedText(st: MarkedText, acceptPending: boolean, dropEmptied: boolean): string {
  let text = ''
  /** The white space to write before the next words, instead of that in `txt`. */
  let owed: string | undefined
  const write = (words: string) => {
    // Where white space is owed, the text's own is left out.
    if (owed !== undefined && !words.trim()) return
    text += owed === undefined ? words : owed + words.trimStart()
    owed = undefined
  }

  let position = 0
  for (const mark of st.h) {
    write(st.txt.slice(position, mark.r[0]))
    position = mark.r[1]
    const side = isAccepted(mark, acceptPending) ? 'nw' : 'od'
    const [before, after] = mark.gaps?.[side] ?? []
    if (before !== undefined) {
      text = text.trimEnd()
      owed = widerGap(owed ?? '', before)
    }
    // After text without a full stop, a new sentence gets a line of its own: else the two would run together.
    if (mark.isSentence && owed === ' ' && !endsSentence(text)) owed = '\n'
    write(mark[side] || PLACEHOLDER)
    owed ??= after
  }
  write(st.txt.slice(position))
  return clearPlaceholders(text, dropEmptied)
}

/** Replaces placeholders and the blanks around them by a single blank, or by the punctuation mark that follows. */
function clearPlaceholders(text: string, dropEmptied: boolean): string {
  const lines = text.split('\n').flatMap(line => {
    if (!line.includes(PLACEHOLDER)) return line
    const cleared = line.replace(/[ \t]*\u2003[ \t\u2003]*([.,;:!?])?/g, (_, mark) => mark ?? ' ').trim()
    return cleared || !dropEmptied ? cleared : []
  })
  return lines.join('\n').trim()
}
