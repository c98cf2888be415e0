import type { Block } from '../../core/blocks/block.ts'
import { blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import { largestCounts, minutesByPart } from '../../core/sessions/session-summary.ts'
import { minutesText } from '../../shell/display/session-texts.ts'
import { oneLine } from './lines.ts'
import { FAINT } from './palette.ts'
import type { Font } from './pen.ts'
import type { ReportTools } from './report.ts'

const MATERIAL_ROW = 5.2

/** The session's totals; nothing if the options leave none. `paint` returns the `y` at their end. */
export function summaryOf(report: ReportTools, blocks: readonly Block[]) {
  const { pen, palette, options } = report
  const { sm } = options
  const materials = sm.mats ? [...largestCounts(blocks)].sort(([a], [b]) => a.localeCompare(b, 'es')) : []
  // Minutes are optional: without any, there is no total to show.
  const total = blocks.reduce((sum, block) => sum + block.dur, 0)
  if (!sm.on || !((total && (sm.total || sm.types)) || materials.length)) return undefined

  const minutes = minutesByPart(blocks)
  const parts = sm.types ? blockTypes.filter(type => minutes[type]) : []
  const rows = Math.ceil(materials.length / 2)
  const font: Font = { size: 10, colour: palette.txt }

  function paint(x: number, top: number, width: number): number {
    pen.box({ x, y: top, width, height: 9 }, { fill: palette.summary.ground })
    pen.text('Resumen del entrenamiento', x + 3, top + 6.3, {
      size: 13,
      bold: true,
      colour: palette.summary.ink,
    })
    let y = top + 16
    const write = (text: string, look: Font, down: number) => {
      pen.text(text, x, y, look)
      y += down
    }
    if (sm.total && total)
      write(`Duración total: ${minutesText(total)}`, { ...font, size: 12, bold: true }, 6.5)
    for (const type of parts)
      write(`${blockTypeLabels[type]}: ${minutes[type]} min`, { ...font, colour: palette.mut }, 5)
    if (!materials.length) return y

    y += 3
    write('Materiales utilizados', { size: 9, bold: true, colour: palette.mut }, 5.5)
    for (const [i, [name, count]] of materials.entries()) {
      const line = oneLine(pen, `${count || 1} x ${name}`, font, width / 2 - 4)
      pen.text(line, i < rows ? x : x + width / 2, y + (i % rows) * MATERIAL_ROW, font)
    }
    y += rows * MATERIAL_ROW + 1
    write('Cantidad máxima necesaria en un mismo ejercicio.', { size: 8.5, colour: FAINT }, 0)
    return y
  }

  // 33 mm are enough for the bar, the total and two parts.
  const figuresHeight = 33 + 5 * Math.max(0, parts.length - 2)
  return { height: figuresHeight + (sm.mats ? rows * MATERIAL_ROW + 12 : 0), paint }
}
