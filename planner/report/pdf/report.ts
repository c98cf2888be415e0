import type { ReportOptions } from '../../core/profile/report-options.ts'
import type { ReportPalette } from './palette.ts'
import type { Pen, ReportImage } from './pen.ts'

/** What everything on a report's pages is drawn with. */
export interface ReportTools {
  readonly pen: Pen
  readonly options: ReportOptions
  readonly palette: ReportPalette
  /** By their source; one that could not be read is missing. */
  readonly pictures: ReadonlyMap<string, ReportImage>
  /** For body texts; `barScale` is for bars and title strips. */
  readonly fontScale: number
  readonly barScale: number
}

/** Something that was measured, and can then be painted anywhere. */
export interface Piece {
  readonly height: number
  /** Some of its text had no room. */
  readonly isCut?: boolean
  paint(x: number, y: number): void
}

/** Upright or landscape. */
export type Orientation = ReportOptions['orient']

export const MARGIN = 14

/** A4, in millimetres: the sheet, and the width and lower limit of its content. */
export const SHEETS = {
  v: { width: 210, height: 297, contentWidth: 182, bottom: 282 },
  h: { width: 297, height: 210, contentWidth: 269, bottom: 195 },
} as const

/** Where the header, the first exercise and the summary were placed. */
export interface ReportLayout {
  readonly pages: readonly Orientation[]
  readonly hd: Span
  readonly ex?: Span
  readonly sm?: Span
}

/** On page `p`, counted from 1, from `y0` down to `y1`. */
export interface Span {
  readonly p: number
  readonly y0: number
  readonly y1: number
}
