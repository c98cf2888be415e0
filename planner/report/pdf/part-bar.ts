import { type BlockType, blockTypeLabels } from '../../core/blocks/catalogues.ts'
import { WHITE } from './palette.ts'
import type { Font } from './pen.ts'
import type { ReportTools } from './report.ts'

/** The room that the heading of a part takes, with the gap below it. */
export function partBarHeight({ options, barScale: s }: ReportTools): number {
  return { full: 9 * s + 4, line: 7 * s + 5, tag: 8 * s + 5 }[options.bar]
}

export function paintPartBar(
  report: ReportTools,
  type: BlockType,
  x: number,
  y: number,
  width: number,
): void {
  const { pen, options, palette, barScale: s } = report
  const label = blockTypeLabels[type]
  const colour = palette.part[type]
  const font: Font = { size: (options.bar === 'tag' ? 12 : 13) * s, bold: true, colour: WHITE }
  switch (options.bar) {
    case 'full':
      pen.box({ x, y, width, height: 9 * s }, { fill: colour })
      pen.text(label, x + 3, y + 6.3 * s, font)
      break
    case 'line':
      pen.text(label, x, y + 5.2 * s, { ...font, colour })
      pen.rule(x, y + 7 * s, width, { colour, width: 0.9 })
      break
    case 'tag':
      pen.box({ x, y, width: pen.widthOf(label, font) + 10, height: 8 * s }, { fill: colour, radius: 1.8 })
      pen.text(label, x + 5, y + 5.7 * s, font)
      pen.rule(x, y + 8 * s, width, { colour, width: 0.4 })
  }
}
