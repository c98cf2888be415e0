import { type Font, fillRows, type Pen, pitchOf } from './pen.ts'

/** Replaces the rest of a text that doesn't fit. */
export const CUT_MARK = '[…]'

const ITEM_SEPARATOR = '   |   '

/** Joins the items into as few lines as possible, with the line breaks between items. */
export function wrapItems(pen: Pen, items: readonly string[], font: Font, width: number): string[] {
  const rows = fillRows(items, pen.widthOf(ITEM_SEPARATOR, font), width, item => pen.widthOf(item, font))
  return rows.flatMap(row => pen.wrap(row.join(ITEM_SEPARATOR), font, width))
}

/** The text on one line, cut off with "…" if it is longer. */
export function oneLine(pen: Pen, text: string, font: Font, width: number): string {
  const [line = '', ...rest] = pen.wrap(text, font, width)
  return rest.length ? `${pen.wrap(text, font, width - pen.widthOf('…', font))[0]}…` : line
}

/** At most `most` lines. If there were more, the last is `CUT_MARK`. */
export function cutLines(lines: readonly string[], most: number): readonly string[] {
  return lines.length > most ? [...lines.slice(0, most - 1), CUT_MARK] : lines
}

export function paintLines(pen: Pen, lines: readonly string[], x: number, y: number, font: Font): void {
  for (const [row, line] of lines.entries()) pen.text(line, x, y + row * pitchOf(font), font)
}

/** Leaves out empty texts, and the `false` of a condition that didn't hold. */
export function filledTexts(...texts: (string | false | undefined)[]): string[] {
  return texts.filter((text): text is string => !!text)
}
