import { formatDateDMY } from '../../core/time/dates.ts'
import { filledTexts, oneLine, wrapItems } from './lines.ts'
import type { Font, ReportImage } from './pen.ts'
import { MARGIN, type ReportTools } from './report.ts'
import type { ReportInput } from './report-input.ts'

/** Whose report it is: the club with its crest, or else the app with its logo. */
export interface Letterhead {
  readonly club?: { readonly name: string }
  readonly logo?: ReportImage
}

const SUBLINE: Font = { size: 12, colour: '#3C4B41' }

/** Paints the head of the first page, and returns the `y` of the line below it. */
export function paintHeader(
  report: ReportTools,
  input: ReportInput,
  letterhead: Letterhead,
  width: number,
): number {
  const { pen, palette, options } = report
  const logo = options.hd.crest ? paintLogo(report, letterhead) : undefined
  const x = MARGIN + (logo ? logo.width + 6 : 0)
  const room = MARGIN + width - x

  const titleFont: Font = { size: 18, bold: true, colour: palette.acc }
  const title = letterhead.club ? letterhead.club.name || 'Mi club' : 'Informe de entrenamiento'
  pen.text(oneLine(pen, title, titleFont, room), x, MARGIN + 8, titleFont)

  let y = MARGIN + 15
  for (const line of sublines(report, input).flatMap(text => pen.wrap(text, SUBLINE, room))) {
    pen.text(line, x, y, SUBLINE)
    y += 6
  }
  const factFont: Font = { size: 10, colour: palette.mut }
  for (const [row, line] of wrapItems(pen, facts(report, input), factFont, room).entries()) {
    if (row) y += 5
    pen.text(line, x, y, factFont)
  }

  const ruleY = Math.max(MARGIN + Math.max(options.hd.crest ? 34 : 26, (logo?.height ?? 0) + 8), y + 4)
  pen.rule(MARGIN, ruleY, width, { colour: palette.acc, width: 0.9 })
  pen.rule(MARGIN, ruleY + 1.4, width, { colour: palette.acc2, width: 0.5 })
  return ruleY
}

function paintLogo({ pen }: ReportTools, { club, logo }: Letterhead) {
  if (!logo) return undefined
  const aspect = logo.w / logo.h
  const width = club ? Math.min(26 * aspect, 44) : 57
  const frame = { x: MARGIN, y: MARGIN, width, height: width / aspect }
  pen.picture(logo, frame)
  return frame
}

function sublines({ options: { hd } }: ReportTools, { team, title, ses = '', mes }: ReportInput): string[] {
  const season = (ses || mes) && `Temporada ${ses}${mes ? `  ·  ${mes}` : ''}`
  return filledTexts(hd.team && team, hd.title && title, hd.season && season)
}

function facts({ options: { hd } }: ReportTools, { date, time, camp, blocks }: ReportInput): string[] {
  const total = blocks.reduce((minutes, block) => minutes + block.dur, 0)
  return filledTexts(
    hd.date && date && `Fecha: ${formatDateDMY(date)}`,
    hd.time && time && `Hora: ${time}`,
    hd.camp && camp && `Campo: ${camp}`,
    hd.total && total > 0 && `Duración total: ${total} min`,
  )
}
