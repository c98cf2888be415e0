import { clamp } from '../../../common/clamp.ts'
import { batchesOf } from '../../core/base/pace.ts'
import type { Block } from '../../core/blocks/block.ts'
import { topCategories } from '../../core/blocks/catalogues.ts'
import { CUT_MARK, cutLines, filledTexts, oneLine, paintLines, wrapItems } from './lines.ts'
import { BLACK, WHITE } from './palette.ts'
import { type Font, pitchOf, type ReportImage } from './pen.ts'
import type { Piece, ReportTools } from './report.ts'

/** What normal and complex exercises are both made of. */

/** How far pictures and texts are scaled down. */
export interface Shrinking {
  readonly picture: number
  readonly text: number
}

/** Tried in this order until an exercise fits: pictures go down to half before any text gets smaller. */
export const SHRINKING: readonly Shrinking[] = [
  ...[1, 0.9, 0.8, 0.7, 0.6, 0.5].map(picture => ({ picture, text: 1 })),
  ...[0.9, 0.8].map(text => ({ picture: 0.5, text })),
]

export const REPETITIONS = 'Repeticiones/Variantes'
export const SETUP = 'Disposición inicial'

const HEADING_COLOUR = '#14181A'

export function exerciseName(block: Block, number: number): string {
  return block.name.trim() || `Ejercicio ${number}`
}

/** The strip with the exercise's name, and below it the categories, minutes, series and participants. */
export function titleStrip(report: ReportTools, block: Block, number: number, width: number): Piece {
  const { pen, palette, fontScale, barScale: s } = report
  const nameFont: Font = { size: 11 * s, bold: true, colour: palette.txt }
  const metaFont: Font = { size: 9 * fontScale, colour: palette.mut }
  const meta = wrapItems(pen, metaItems(report, block), metaFont, width - 2)
  const stripHeight = 7.5 * s
  return {
    height:
      stripHeight + (meta.length ? 4.6 * s + 2.4 * fontScale + (meta.length - 1) * pitchOf(metaFont) : 2),
    paint(x, y) {
      const stroke = palette.hasOutlines ? { colour: BLACK, width: 0.5 } : undefined
      pen.box({ x, y, width, height: stripHeight }, { fill: palette.box, stroke })
      pen.box(
        { x, y, width: palette.hasOutlines ? 3 : 2, height: stripHeight },
        { fill: palette.part[block.type] },
      )
      pen.text(oneLine(pen, exerciseName(block, number), nameFont, width - 8), x + 5, y + 5.2 * s, nameFont)
      paintLines(pen, meta, x + 1, y + stripHeight + 4.6 * s, metaFont)
    },
  }
}

function metaItems({ options: { ex } }: ReportTools, block: Block): string[] {
  const { type, cats, dur, ser = 0, rep = 0, por, gk, aux } = block
  return filledTexts(
    ex.cats && topCategories(cats).join(', '),
    ex.min && dur > 0 && `${dur} min`,
    type === 'fisico' && ser + rep > 0 && `Series: ${ser}  Reps: ${rep}${por ? ` por ${por}` : ''}`,
    ex.part && gk + aux > 0 && `Porteros: ${gk}  Auxiliares: ${aux}`,
  )
}

/** A heading, and a line from its end to the right edge. A long heading is made smaller before it is cut off. */
export function sectionHeading(
  report: ReportTools,
  text: string,
  x: number,
  y: number,
  width: number,
  size: number,
) {
  const { pen, palette } = report
  const full: Font = { size: size * 1.08, bold: true, colour: HEADING_COLOUR }
  // Slightly smaller than would just fit, so that rounding doesn't wrap it.
  const font = { ...full, size: full.size * clamp((0.999 * width) / pen.widthOf(text, full), 0.75, 1) }
  const line = oneLine(pen, text, font, width)
  pen.text(line, x, y, font)
  const start = pen.widthOf(line, font) + 2.5
  const colour = palette.hasOutlines ? BLACK : '#CFD6D1'
  if (width - start >= 3) pen.rule(x + start, y - size * 0.12, width - start, { colour, width: 0.25 })
}

export function materialLines({ options }: ReportTools, { mats }: Block): string[] {
  return options.ex.mats ? mats.map(({ name, n }) => `${n || 1} x ${name}`) : []
}

interface BoxLook {
  readonly font: Font
  readonly headingSize: number
  readonly columns?: number
  readonly mostRows: number
}

export function materialsBox(
  report: ReportTools,
  lines: readonly string[],
  width: number,
  look: BoxLook,
): Piece {
  const { pen, palette } = report
  const { font, headingSize, columns: count = 1, mostRows } = look
  const columnWidth = (width - 6 - (count - 1) * 3) / count
  const columns = batchesOf(lines, Math.ceil(lines.length / count)).map(column =>
    cutLines(pen.wrap(column.join('\n'), font, columnWidth), mostRows),
  )
  const height = 5.5 + Math.max(...columns.map(column => column.length)) * pitchOf(font) + 1.8
  const firstBaseline = 5.2 * Math.max(1, font.size / 10)
  return {
    height,
    isCut: columns.some(column => column.at(-1) === CUT_MARK),
    paint(x, y) {
      const top = y + 1.5
      const stroke = { colour: palette.hasOutlines ? BLACK : '#9AA79F', width: 0.3 }
      pen.box({ x, y: top, width, height: height - 1.5 }, { stroke, radius: 1.8 })
      const label: Font = { size: headingSize * 1.08, bold: true, colour: HEADING_COLOUR }
      const patch = { x: x + 2.4, y: top - 1.7, width: pen.widthOf('Materiales', label) + 3, height: 3.4 }
      pen.box(patch, { fill: WHITE })
      pen.text('Materiales', x + 3.9, top + 1.1, label)
      for (const [i, column] of columns.entries())
        paintLines(pen, column, x + 3 + i * (columnWidth + 3), top + firstBaseline, font)
    },
  }
}

/** The largest size of a picture within these bounds. */
export function fitPicture({ w, h }: ReportImage, width: number, height: number) {
  const scale = Math.min(width / w, height / h)
  return { width: w * scale, height: h * scale }
}

export function stepsOf(text: string): string[] {
  return filledTexts(...text.split('\n').map(line => line.trim()))
}
