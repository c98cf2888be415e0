import type { jsPDF } from 'jspdf'
import { latin1Only } from './printable.ts'

/** Measures and draws on the document's current page. Lengths are millimetres; a text's `y` is its baseline. */
export interface Pen {
  widthOf(text: string, font: Font): number
  /** A text's lines, none wider than `width`. */
  wrap(text: string, font: Font, width: number): readonly string[]
  text(text: string, x: number, y: number, font: Font, align?: 'center'): void
  rule(x: number, y: number, width: number, stroke: Stroke): void
  box(frame: Frame, look: { fill?: string; stroke?: Stroke; radius?: number }): void
  disc(x: number, y: number, radius: number, colour: string): void
  picture(picture: ReportImage, frame: Frame): void
}

export interface Font {
  /** In points. */
  readonly size: number
  readonly bold?: true
  readonly colour: string
}

export interface Frame {
  readonly x: number
  readonly y: number
  readonly width: number
  readonly height: number
}

interface Stroke {
  readonly colour: string
  readonly width: number
}

/** A JPEG as a data URL, with its size in pixels. */
export interface ReportImage {
  readonly d: string
  readonly w: number
  readonly h: number
}

/** Millimetres from one baseline to the next. */
export const pitchOf = ({ size }: Font) => size * 0.46

const MM_PER_POINT = 25.4 / 72

export function penOf(pdf: jsPDF): Pen {
  const pictureNames = new Map<ReportImage, string>()
  // A layout is tried at several sizes: each word is measured once.
  const knownWidths = new Map<string, number>()

  const chooseFont = (font: Font) => pdf.setFont('helvetica', font.bold ? 'bold' : 'normal')

  function widthOf(text: string, font: Font): number {
    const key = `${font.bold ? 'b' : 'n'}${text}`
    // By default jsPDF measures with kerning, though it prints without.
    const units =
      knownWidths.get(key) ?? chooseFont(font).getStringUnitWidth(latin1Only(text), { doKerning: false })
    knownWidths.set(key, units)
    return units * font.size * MM_PER_POINT
  }

  function chooseStroke({ colour, width }: Stroke): void {
    pdf.setDrawColor(colour).setLineWidth(width)
  }

  return {
    widthOf,
    wrap: (text, font, width) =>
      latin1Only(text)
        .split('\n')
        .flatMap(paragraph => wrapParagraph(paragraph, width, word => widthOf(word, font))),
    text(text, x, y, font, align) {
      chooseFont(font).setFontSize(font.size).setTextColor(font.colour)
      pdf.text(latin1Only(text), align ? x - widthOf(text, font) / 2 : x, y)
    },
    rule(x, y, width, stroke) {
      chooseStroke(stroke)
      pdf.line(x, y, x + width, y)
    },
    box({ x, y, width, height }, { fill, stroke, radius }) {
      if (fill) pdf.setFillColor(fill)
      if (stroke) chooseStroke(stroke)
      const style = fill ? (stroke ? 'FD' : 'F') : 'S'
      if (radius) pdf.roundedRect(x, y, width, height, radius, radius, style)
      else pdf.rect(x, y, width, height, style)
    },
    disc: (x, y, radius, colour) => void pdf.setFillColor(colour).circle(x, y, radius, 'F'),
    picture(picture, { x, y, width, height }) {
      // Under one name a picture is stored once, however often it is placed.
      const name = pictureNames.get(picture) ?? `picture-${pictureNames.size}`
      pictureNames.set(picture, name)
      pdf.addImage(picture.d, 'JPEG', x, y, width, height, name)
    },
  }
}

/** Measures as the pen does and draws nothing: to try whether something fits. */
export function dryPen(pen: Pen): Pen {
  const nothing = () => {}
  return { ...pen, text: nothing, rule: nothing, box: nothing, disc: nothing, picture: nothing }
}

function wrapParagraph(paragraph: string, width: number, widthOf: (text: string) => number): string[] {
  const space = widthOf(' ')
  const words = paragraph
    .split(' ')
    .flatMap(word =>
      widthOf(word) > width ? fillRows([...word], 0, width, widthOf).map(row => row.join('')) : word,
    )
  return fillRows(words, space, width, widthOf).map(row => row.join(' ').trimEnd())
}

/** Deals pieces into rows no wider than `width`, with `gap` between two pieces of a row. */
export function fillRows(
  pieces: readonly string[],
  gap: number,
  width: number,
  widthOf: (piece: string) => number,
): string[][] {
  const rows: string[][] = []
  let used = 0
  for (const piece of pieces) {
    const row = rows.at(-1)
    const needed = used + gap + widthOf(piece)
    // Runs of blanks give empty pieces, which must not begin a row.
    if (row && (needed <= width || !piece)) {
      row.push(piece)
      used = needed
    } else {
      rows.push([piece])
      used = widthOf(piece)
    }
  }
  return rows
}
