import { type LegendPosition, normalizeLegendPosition } from './legend.ts'
import type { ExportOptions } from './types.ts'

/** How the parts of an exported picture share its room, in pixels. Everything grows with the field's width. */
export interface ExportLayout {
  width: number
  height: number
  /** Width and height of the field picture. */
  field: readonly [width: number, height: number]
  /** Around the field; a clean picture has none. */
  margin: number
  /** Heights; 0 = the part is left out. */
  header: number
  footer: number
  legend: LegendPosition
}

export function showsHeader({ header, clean, foto }: ExportOptions): boolean {
  return !!header && (!clean || !!foto)
}

export function showsFooter({ clean, foot }: ExportOptions): boolean {
  return !clean && foot !== false
}

export function exportWidth({ width }: ExportOptions): number {
  return width || 2800
}

export function legendPlace({ legPos, clean, foto }: ExportOptions): LegendPosition {
  const position = normalizeLegendPosition(legPos)
  // A clean picture has no room below the field, unless `foto` is set: the legend goes on the field.
  return position === 'below' && clean && !foto ? 'bl' : position
}

export function exportLayout(options: ExportOptions, fieldHeight: number, entryCount: number): ExportLayout {
  const width = exportWidth(options)
  const part = (share: number) => Math.round(share * width)
  const margin = options.clean ? 0 : part(0.03)
  const header = showsHeader(options) ? part(0.075) : 0
  const footer = showsFooter(options) ? part(0.085) : 0
  const legend = legendPlace(options)
  // Below the field, the legend has four entries in a row.
  const legendHeight =
    entryCount && legend === 'below' ? part(0.05) * Math.ceil(entryCount / 4) + part(0.012) : 0
  return {
    width: width + 2 * margin,
    height: margin + header + fieldHeight + legendHeight + (footer ? part(0.024) + footer : margin),
    field: [width, fieldHeight],
    margin,
    header,
    footer,
    legend,
  }
}
