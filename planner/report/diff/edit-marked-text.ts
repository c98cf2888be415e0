import { type MarkedText, markParts, type Range, replaceRange, type TextMark } from './marked-text.ts'
import { isLetterOrDigit } from './words.ts'

/** A range of the text, and what comes in its place. */
interface Edit {
  readonly start: number
  readonly end: number
  readonly text: string
}

interface Edited {
  readonly st: MarkedText
  /** How many characters before the caret were removed besides the edit itself. */
  readonly antesDelCursor: number
}

/**
 * Takes over what the coach typed. A mark that he typed in becomes plain text: if he typed in its old words, the new ones
 * disappear, and the other way round.
 */
export function editMarkedText(st: MarkedText, text: string, caret: number): Edited {
  return text === st.txt ? { st, antesDelCursor: 0 } : applyEdit(st, editBetween(st.txt, text, caret))
}

/** Removes a line with one of its line breaks. */
export function removeLine(st: MarkedText, line: number): MarkedText {
  const start = lineStart(st.txt, line)
  const lineBreak = st.txt.indexOf('\n', start)
  const range =
    lineBreak < 0 ? { start: Math.max(0, start - 1), end: st.txt.length } : { start, end: lineBreak + 1 }
  return applyEdit(st, { ...range, text: '' }).st
}

export function lineStart(text: string, line: number): number {
  return text.split('\n', line).reduce((start, before) => start + before.length + 1, 0)
}

function editBetween(before: string, after: string, caret: number): Edit {
  const shorter = Math.min(before.length, after.length)
  // Of two neighbouring stretches that begin alike, only the caret tells which one was deleted.
  const tail = after.slice(caret)
  const latestStart = before.endsWith(tail) ? shorter - tail.length : shorter
  let start = 0
  while (start < latestStart && before[start] === after[start]) start++
  let kept = 0
  while (kept < shorter - start && before.at(-1 - kept) === after.at(-1 - kept)) kept++
  return { start, end: before.length - kept, text: after.slice(start, after.length - kept) }
}

function applyEdit(st: MarkedText, edit: Edit): Edited {
  const touched = st.h.filter(mark => touches(edit, mark.r, st.txt))
  const leftovers = touched.map(mark => leftoverOf(mark, edit, st.txt)).filter(range => range !== undefined)
  const h = st.h
    .filter(mark => !touched.includes(mark))
    .map(mark => (isBeside(edit, mark.r, st.txt) ? { ...mark, gaps: undefined } : mark))

  // From the last to the first, so that each range still holds at its turn.
  const removals = leftovers.map(([start, end]) => ({ start, end, text: '' }))
  const changes = [edit, ...removals].sort((a, b) => b.start - a.start || b.end - a.end)
  return {
    st: changes.reduce<MarkedText>(
      (text, change) => replaceRange(text, [change.start, change.end], change.text),
      { ...st, h, typed: true },
    ),
    antesDelCursor: removals.reduce((sum, { start, end }) => sum + (start < edit.start ? end - start : 0), 0),
  }
}

/** Also true when the coach types on at the end of the mark's last word, or after a mark that is only a full stop. */
function touches(edit: Edit, [start, end]: Range, txt: string): boolean {
  if (start === end) return false
  const isAtEnd = edit.start === end && edit.end === end
  const goesOn = isLetterOrDigit(edit.text) && isLetterOrDigit(txt[end - 1])
  return (isAtEnd && (goesOn || txt.slice(start, end) === '.')) || (edit.start < end && edit.end > start)
}

/** Whether nothing but white space lies between the edit and the range. */
function isBeside(edit: Edit, [start, end]: Range, txt: string): boolean {
  return !(edit.start >= end ? txt.slice(end, edit.start) : txt.slice(edit.end, start)).trim()
}

/** What disappears of a mark that the coach typed in: its placeholder, its old words or its new ones. */
function leftoverOf(mark: TextMark, edit: Edit, txt: string): Range | undefined {
  const { od, nw, sep, v } = mark
  const [start, end] = mark.r
  if (!od || !nw || v === 'no') return undefined
  const upTo = (limit: number): Range | undefined =>
    edit.start > start ? [start, Math.min(limit, edit.start)] : undefined
  // An accepted mark has a placeholder before its new words.
  if (v === 'si') return upTo(end - nw.length)

  const parts = markParts(mark)
  const [written, other] = [parts.od, parts.nw].filter(part => touches(edit, part, txt))
  // If the edit touches both the old and the new words, or neither, the rest of the mark stays.
  if (!written || other) return undefined
  // Deleting one side whole means keeping the other.
  if (!edit.text && edit.start <= written[0] && edit.end >= written[1]) return undefined
  return written === parts.nw ? upTo(start + od.length + sep.length) : [Math.max(parts.od[1], edit.end), end]
}
