import { jsPDF } from 'jspdf'
import { type Block, shownBlock } from '../../core/blocks/block.ts'
import type { ReportOptions } from '../../core/profile/report-options.ts'
import { complexExercisePage } from './complex-exercise.ts'
import { exerciseName } from './exercise-pieces.ts'
import { type Letterhead, paintHeader } from './header.ts'
import { normalExerciseBlock } from './normal-exercise.ts'
import { FAINT } from './palette.ts'
import { paintPartBar, partBarHeight } from './part-bar.ts'
import { penOf } from './pen.ts'
import {
  MARGIN,
  type Orientation,
  type Piece,
  type ReportLayout,
  type ReportTools,
  SHEETS,
  type Span,
} from './report.ts'
import type { ReportInput } from './report-input.ts'
import { summaryOf } from './summary.ts'

export interface ReportPdf {
  readonly file: Blob
  readonly layout: ReportLayout
  /** The names of the exercises whose texts had no room on their sheet. */
  readonly cut: readonly string[]
}

export type ReportLook = Pick<ReportTools, 'options' | 'palette' | 'pictures'> & Letterhead

const FONT_SCALES: Record<ReportOptions['font'], number> = { n: 1, g: 1.2, x: 1.4 }

/** The columns of a landscape page. */
const COLUMN = { width: 129.5, lefts: [MARGIN, 153.5] } as const

/** Lays the exercises out over the pages. It needs no browser. */
export function writeReport(input: ReportInput, look: ReportLook): ReportPdf {
  // A complex exercise without phases is printed like a normal one, with its own description.
  const blocks = input.blocks.map(shownBlock).map(block => (block.ph ? block : { ...block, cx: undefined }))
  const { options } = look
  const orientation = options.cxh && blocks.some(block => block.cx) ? 'h' : options.orient
  const flow = new Flow(look, blocks[0]?.cx ? 'h' : orientation)

  const ruleY = paintHeader(flow.report, input, look, flow.sheet.contentWidth)
  flow.y = ruleY + 8

  const waiting = numbered(blocks)
  for (let exercise = waiting.shift(); exercise; exercise = waiting.shift()) {
    if (exercise.block.cx) flow.placeComplex(exercise)
    else if (orientation === 'v') flow.placeUpright(exercise)
    else flow.placePair(exercise, waiting[0]?.block.cx ? undefined : waiting.shift())
  }
  const sm = flow.placeSummary(blocks, orientation)
  const layout = { pages: flow.pages, hd: { p: 1, y0: 10, y1: ruleY + 3 }, ex: flow.firstExercise, sm }
  return { file: flow.finish(), layout, cut: flow.cut }
}

/** An exercise with its number within its part; the first of a part stands under the part's bar. */
interface Exercise {
  readonly block: Block
  readonly number: number
}

function numbered(blocks: readonly Block[]): Exercise[] {
  let number = 0
  return blocks.map((block, i) => {
    number = block.type === blocks[i - 1]?.type ? number + 1 : 1
    return { block, number }
  })
}

const FORMATS = { v: 'portrait', h: 'landscape' } as const

/** The document, and how far down its last page is filled. */
class Flow {
  readonly report: ReportTools
  readonly pages: Orientation[]
  readonly cut: string[] = []
  firstExercise: Span | undefined
  y = MARGIN
  private readonly pdf: jsPDF

  constructor({ options, palette, pictures }: ReportLook, first: Orientation) {
    this.pdf = new jsPDF({ unit: 'mm', format: 'a4', orientation: FORMATS[first] })
    this.pages = [first]
    const fontScale = FONT_SCALES[options.font]
    const barScale = 1 + (fontScale - 1) * 0.6
    this.report = { pen: penOf(this.pdf), options, palette, pictures, fontScale, barScale }
  }

  get sheet() {
    return SHEETS[this.pages.at(-1)!]
  }

  placeComplex(exercise: Exercise): void {
    const { contentWidth } = SHEETS.h
    const bar = this.barRoom(exercise)
    const [page] = this.onLandscape(bar, height => [
      complexExercisePage(this.report, exercise.block, exercise.number, contentWidth, height),
    ])
    this.paintBar(exercise, MARGIN, contentWidth)
    this.paint(exercise, page!, MARGIN, this.y + bar)
  }

  placeUpright(exercise: Exercise): void {
    const { contentWidth, bottom } = SHEETS.v
    const bar = this.barRoom(exercise)
    // The first exercise shrinks rather than leave the header alone on its sheet.
    const underHeader = this.firstExercise
      ? undefined
      : this.normal(exercise, contentWidth, bottom - this.y - bar)
    const stays = underHeader && !underHeader.isCut
    const piece = stays ? underHeader : this.normal(exercise, contentWidth, bottom - MARGIN - bar)
    const isFull = !stays && this.y + bar + piece.height + 6 > bottom
    if (isFull || this.sheet !== SHEETS.v) this.newPage('v')
    this.paintBar(exercise, MARGIN, contentWidth)
    this.paint(exercise, piece, MARGIN, this.y + bar)
    this.y += bar + piece.height + 6
  }

  placePair(left: Exercise, right: Exercise | undefined): void {
    const pair = right ? [left, right] : [left]
    const barWidth = right?.block.type === left.block.type ? SHEETS.h.contentWidth : COLUMN.width
    // Both exercises begin at the same height, even if only one stands under a part's bar.
    const bar = Math.max(...pair.map(exercise => this.barRoom(exercise)))
    const pieces = this.onLandscape(bar, height =>
      pair.map(exercise => this.normal(exercise, COLUMN.width, height)),
    )
    for (const [i, exercise] of pair.entries()) {
      this.paintBar(exercise, COLUMN.lefts[i]!, barWidth)
      this.paint(exercise, pieces[i]!, COLUMN.lefts[i]!, this.y + bar)
    }
  }

  /** Lays out one landscape sheet: the first one, if all text fits under its header, or else a new one. */
  private onLandscape(bar: number, layOut: (height: number) => Piece[]): Piece[] {
    const pieces = () => layOut(SHEETS.h.bottom - this.y - bar)
    const underHeader = this.firstExercise ? undefined : pieces()
    if (underHeader?.every(piece => !piece.isCut)) return underHeader
    this.newPage('h')
    return pieces()
  }

  placeSummary(blocks: readonly Block[], orientation: Orientation): Span | undefined {
    const summary = summaryOf(this.report, blocks)
    if (!summary) return undefined
    const sheet = SHEETS[orientation]
    const isTaken = this.sheet === SHEETS.h && blocks.length > 0
    if (isTaken || this.y + summary.height > sheet.bottom) this.newPage(orientation)
    const end = summary.paint(MARGIN, this.y, sheet.contentWidth)
    return { p: this.pages.length, y0: this.y - 4, y1: Math.min(sheet.height, end + 6) }
  }

  /** Puts the footer on every page, now that their number is known. */
  finish(): Blob {
    const { pen, palette } = this.report
    for (const [i, orientation] of this.pages.entries()) {
      const { width, height } = SHEETS[orientation]
      this.pdf.setPage(i + 1)
      pen.box({ x: 0, y: height - 3, width, height: 3 }, { fill: palette.acc2 })
      const text = `Página ${i + 1} de ${this.pages.length}`
      pen.text(text, width / 2, height - 6, { size: 8, colour: FAINT }, 'center')
    }
    return this.pdf.output('blob')
  }

  private newPage(orientation: Orientation): void {
    this.pdf.addPage('a4', FORMATS[orientation])
    this.pages.push(orientation)
    this.y = MARGIN
  }

  private normal({ block, number }: Exercise, width: number, maxHeight: number): Piece {
    return normalExerciseBlock(this.report, block, number, width, maxHeight)
  }

  private barRoom({ number }: Exercise): number {
    return number === 1 ? partBarHeight(this.report) : 0
  }

  private paintBar({ block, number }: Exercise, x: number, width: number): void {
    if (number === 1) paintPartBar(this.report, block.type, x, this.y, width)
  }

  private paint({ block, number }: Exercise, piece: Piece, x: number, top: number): void {
    piece.paint(x, top)
    if (piece.isCut) this.cut.push(exerciseName(block, number))
    const y1 = Math.min(this.sheet.bottom, top + piece.height + 2)
    this.firstExercise ??= { p: this.pages.length, y0: this.y - 2, y1 }
  }
}
