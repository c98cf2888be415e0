import { isDataImage, jpegOnWhite, loadImage, newCanvas, scaleToCanvas } from '../../../common/image.ts'
import type { ReportOptions } from '../../core/profile/report-options.ts'
import { clubServices, shownClub } from '../../core/teams/club-services.ts'
import { visibleTeams } from '../../core/teams/team-store.ts'
import { seasonAndMesocycle } from '../../core/time/seasons.ts'
import { headerLogoUrl } from '../../shell/pictures/header-logo.ts'
import { reportPalette } from './palette.ts'
import type { ReportImage } from './pen.ts'
import type { ReportInput } from './report-input.ts'
import type { ReportPdf } from './write-report.ts'

/** A report, with a picture of each page to show on the screen. */
export interface ShownReport extends ReportPdf {
  readonly pages: readonly string[]
}

const loadWriter = () => import('./write-report.ts')
const loadRenderer = () => import('./render-pages.ts')

/** Loads the code for reports ahead of time, so that they can be made offline, too. It is too large to load at the start. */
export async function fetchReportCode(): Promise<void> {
  await loadWriter()
  await loadRenderer()
}

export async function buildShownReport(input: ReportInput, options: ReportOptions): Promise<ShownReport> {
  const [pdf, { renderPdfPages }] = await Promise.all([buildReportPdf(input, options), loadRenderer()])
  return { ...pdf, pages: await renderPdfPages(pdf.file) }
}

/** Reads club and teams before it waits for the pictures: afterwards, another profile may be shown. */
async function buildReportPdf(input: ReportInput, options: ReportOptions): Promise<ReportPdf> {
  const { identity } = shownClub.getState()
  const club = identity && isDataImage(identity.logo) ? identity : undefined
  const { team = '', date = '', ses = '', mes = '' } = input
  const { s, m } = seasonAndMesocycle(
    visibleTeams(),
    team,
    date,
    ses,
    mes,
    clubServices.archivedSeasonsOf(team),
  )

  const logo = await loadReportImage(club?.logo ?? (await headerLogoUrl().catch(() => '')))
  const pictures = new Map<string, ReportImage>()
  const sources = input.blocks.flatMap(block => [block, ...(block.ph ?? [])]).map(({ img }) => img)
  for (const source of new Set(sources)) {
    const picture = await loadReportImage(source)
    if (picture) pictures.set(source, picture)
  }
  const look = { options, palette: reportPalette(options.style, club), pictures, club, logo }
  return (await loadWriter()).writeReport({ ...input, ses: s, mes: m }, look)
}

/** Returns nothing for a picture that can't be read: the report is then made without it. */
async function loadReportImage(source: string): Promise<ReportImage | undefined> {
  const image = source && (await loadImage(source).catch(() => undefined))
  if (!image) return undefined
  const vector = source.startsWith('data:image/svg') ? rastered(image) : undefined
  const canvas = scaleToCanvas(vector ?? image, 1000)
  if (vector) vector.width = 0
  const { width: w, height: h } = canvas
  return { d: jpegOnWhite(canvas, 0.88), w, h }
}

/** A vector picture is painted large, in its own proportions where it has any. */
function rastered(image: HTMLImageElement): HTMLCanvasElement {
  const aspect = image.naturalWidth / image.naturalHeight || 4 / 3
  const [canvas, pen] = newCanvas(1200 * Math.min(1, aspect), 1200 / Math.max(1, aspect))
  pen.drawImage(image, 0, 0, canvas.width, canvas.height)
  return canvas
}
