import { clamp } from '../../../common/clamp.ts'
import type { Block } from '../../core/blocks/block.ts'
import { type Description, stepOffset } from '../../editing/widgets/steps.ts'
import {
  fitPicture,
  materialLines,
  materialsBox,
  REPETITIONS,
  SETUP,
  SHRINKING,
  type Shrinking,
  sectionHeading,
  stepsOf,
  titleStrip,
} from './exercise-pieces.ts'
import { CUT_MARK } from './lines.ts'
import { BLACK, WHITE } from './palette.ts'
import { dryPen, type Font, type Frame, pitchOf, type ReportImage } from './pen.ts'
import type { Piece, ReportTools } from './report.ts'

const GAP = 6

/** A complex exercise fills its page: a column for the initial setup, and one for each phase. */
export function complexExercisePage(
  report: ReportTools,
  block: Block,
  number: number,
  width: number,
  height: number,
): Piece {
  const strip = titleStrip(report, block, number, width)
  const columns = columnsOf(report, block)
  const size = { width: (width + GAP) / columns.length - GAP, height: height - strip.height - 3 }

  /** Returns whether everything had room. */
  const paintColumns = (on: ReportTools, x: number, y: number, shrinking: Shrinking) =>
    columns
      .map((column, i) => paintColumn(on, column, { ...size, x: x + i * (size.width + GAP), y }, shrinking))
      .every(Boolean)

  const trial = { ...report, pen: dryPen(report.pen) }
  const fitting = SHRINKING.find(shrinking => paintColumns(trial, 0, 0, shrinking))
  return {
    height,
    isCut: !fitting,
    paint(x, y) {
      strip.paint(x, y)
      paintColumns(report, x, y + strip.height + 2, fitting ?? SHRINKING.at(-1)!)
    },
  }
}

interface Column extends Description {
  readonly label: string
  readonly picture?: ReportImage
  readonly firstStep: number
  readonly repetitions?: string
  readonly materials?: readonly string[]
}

function columnsOf(report: ReportTools, block: Block): Column[] {
  const { options, pictures } = report
  const setup: Column = {
    label: SETUP,
    picture: pictures.get(block.img),
    text: options.ex.setup ? block.setup : '',
    dmode: 'text',
    firstStep: 1,
    repetitions: options.ex.vars ? block.vars.trim() : '',
    materials: materialLines(report, block),
  }
  const phases = (block.ph ?? []).map(
    (phase, i): Column => ({
      ...phase,
      label: `Fase ${i + 1}`,
      picture: pictures.get(phase.img),
      firstStep: stepOffset(block, i) + 1,
    }),
  )
  return [setup, ...phases].filter(
    ({ picture, text, repetitions, materials }) => picture || text.trim() || repetitions || materials?.length,
  )
}

/** Returns whether everything had room. */
function paintColumn(report: ReportTools, column: Column, frame: Frame, shrinking: Shrinking): boolean {
  const { pen, palette } = report
  const scale = report.fontScale * shrinking.text
  const font: Font = { size: 9.5 * scale, colour: palette.txt }
  const [x, width, bottom] = [frame.x + 3, frame.width - 6, frame.y + frame.height]
  const stroke = palette.hasOutlines ? { colour: BLACK, width: 0.5 } : { colour: '#D2D8CE', width: 0.25 }
  pen.box(frame, { fill: WHITE, stroke })

  const { materials = [], picture } = column
  const look = {
    font,
    headingSize: 9 * scale,
    columns: materials.length > 7 ? 2 : 1,
    mostRows: Math.floor(frame.height / 2 / pitchOf(font)),
  }
  const box = materials.length ? materialsBox(report, materials, width, look) : undefined
  box?.paint(x, bottom - 2 - box.height)

  let y = frame.y + 3
  if (picture) {
    const maxHeight = box ? pictureRoom(report, column, font, frame, box) : frame.height / 2
    const placed = { x, y, ...fitPicture(picture, width, maxHeight * shrinking.picture) }
    pen.picture(picture, placed)
    pen.box(placed, { stroke: { colour: '#28372D', width: 0.25 } })
    y += placed.height + 3
  }
  sectionHeading(report, headingOf(column), x, y + 3, width, font.size)
  y += 7 * Math.max(1, 0.9 * scale)

  const limit = bottom - (box ? box.height + 4 : 2)
  const rows = rowsOf(report, column, { x, width, font, scale })
  return paintRows(rows, lineRow(report, CUT_MARK, x, font), y, limit) && !box?.isCut
}

/** How high the picture may be above a box of materials: it leaves room for the texts, but has a minimum height. */
function pictureRoom({ pen }: ReportTools, column: Column, font: Font, { width, height }: Frame, box: Piece) {
  const heightOf = (text = '') =>
    text.trim() ? pen.wrap(text, font, width - 6).length * pitchOf(font) + 9 : 0
  const left = height - box.height - 10 - Math.max(7, heightOf(column.text)) - heightOf(column.repetitions)
  return clamp(left, 0.28 * height, height / 2)
}

function headingOf({ label, dmode, text, firstStep }: Column): string {
  const count = dmode === 'steps' ? stepsOf(text).length : 0
  if (!count) return label
  return count === 1
    ? `${label} · paso ${firstStep}`
    : `${label} · pasos ${firstStep}-${firstStep + count - 1}`
}

/** A line of text, a heading or a gap. */
interface Row {
  readonly height: number
  paint?(y: number): void
}

function rowsOf(
  report: ReportTools,
  { dmode, text, note = '', firstStep, repetitions }: Column,
  { x, width, font, scale }: { x: number; width: number; font: Font; scale: number },
): Row[] {
  const { pen, palette } = report
  const lines = (text: string) =>
    text.trim() ? pen.wrap(text.trimEnd(), font, width).map(line => lineRow(report, line, x, font)) : []
  const precededBy = (gap: Row, rows: Row[]) => (rows.length ? [gap, ...rows] : [])

  // Any larger, and two digits would stick out of their disc.
  const numberFont: Font = { size: Math.min(7.5 * scale, 9), bold: true, colour: WHITE }
  const step = (text: string, i: number): Row[] => {
    const [first, ...others] = pen.wrap(text, font, width - 8).map(line => lineRow(report, line, x + 7, font))
    const paint = (y: number) => {
      pen.disc(x + 2.6, y + 1, 2.5, palette.acc)
      pen.text(String(firstStep + i), x + 2.6, y + 2, numberFont, 'center')
      first!.paint!(y)
    }
    // Small type must not push the numbers' discs into each other.
    const gap = others.length ? 1 : Math.max(1, 5.3 - first!.height)
    return [{ ...first!, paint }, ...others, { height: gap }]
  }
  const heading: Row = {
    height: 2.6 + 4.6 * Math.max(1, scale),
    paint: y => sectionHeading(report, REPETITIONS, x, y + 5, width, 9 * scale),
  }

  const description =
    dmode === 'steps'
      ? [...stepsOf(text).flatMap(step), ...precededBy({ height: 1 }, lines(note))]
      : lines(text)
  return [...description, ...precededBy(heading, lines(repetitions ?? ''))]
}

function lineRow({ pen }: ReportTools, line: string, x: number, font: Font): Row {
  return { height: pitchOf(font), paint: y => pen.text(line, x, y + 2.4, font) }
}

/** Paints rows from `top` down, with `mark` in place of those that would pass `limit`. Returns whether all had room. */
function paintRows(rows: readonly Row[], mark: Row, top: number, limit: number): boolean {
  // A gap after the last line needs no room.
  const written = rows.slice(0, rows.findLastIndex(row => row.paint) + 1)
  const fits = written.reduce((y, row) => y + row.height, top) <= limit
  let y = top
  for (const row of written) {
    if (!fits && y + row.height + mark.height > limit) break
    row.paint?.(y)
    y += row.height
  }
  if (!fits) mark.paint!(y)
  return fits
}
