import { WEB_ADDRESS } from '../../common/brand.ts'
import { newCanvas } from '../../common/image.ts'
import type { ExportLayout } from './export-layout.ts'
import { BOARD_FONT, type Shape, shapesToCanvas } from './shapes.ts'
import type { BoardProfile, ThemeKey } from './types.ts'

export interface ExportContent {
  layout: ExportLayout
  bg: ThemeKey
  title: string
  coach: Pick<BoardProfile, 'club' | 'name'>
  legend: readonly { n: string; shapes: Shape[] }[]
  field: HTMLImageElement
  crest?: HTMLImageElement
  logo?: HTMLImageElement
}

export function paintExport(content: ExportContent): HTMLCanvasElement {
  const { layout, bg, legend } = content
  const [canvas, pen] = newCanvas(layout.width, layout.height)
  const paper: Paper = { ...content, pen, colours: COLOURS[bg], unit: layout.field[0] }
  pen.fillStyle = paper.colours.ground
  pen.fillRect(0, 0, layout.width, layout.height)

  const top = layout.margin + layout.header
  if (layout.header) paintHeader(paper)
  paintField(paper, top)
  if (legend.length && layout.legend === 'below') paintLegendBelow(paper, top + layout.field[1])
  else if (legend.length) paintLegendOnField(paper, top)
  if (layout.footer) paintFooter(paper)
  return canvas
}

const COLOURS = {
  dark: {
    ground: '#0B1A11',
    text: '#F1F5F1',
    secondary: '#9DB3A3',
    box: '#0F2216',
    boxEdge: '#24432F',
    legendTitle: '#7FD19B',
    band: '#13291C',
    address: '#6FD98A',
  },
  light: {
    ground: '#FFFFFF',
    text: '#14261B',
    secondary: '#5E6F63',
    box: '#FFFFFF',
    boxEdge: '#C9D2DB',
    legendTitle: '#1F7A35',
    band: '#EEF3EF',
    address: '#1F7A35',
  },
} as const
const ACCENT = '#2E8B3E'

interface Paper extends ExportContent {
  pen: CanvasRenderingContext2D
  colours: (typeof COLOURS)[ThemeKey]
  /** Width of the field: every measure is a share of it. */
  unit: number
}

function paintHeader({ pen, colours, unit, layout, title, coach, crest }: Paper): void {
  const { margin, header } = layout
  const inset = margin || Math.round(0.014 * unit)
  let x = inset
  if (crest) {
    const box = 0.86 * header
    const scale = box / Math.max(crest.width, crest.height)
    const [width, height] = [crest.width * scale, crest.height * scale]
    const top = margin + (header - box) / 2 - 0.06 * header
    pen.drawImage(crest, x + (box - width) / 2, top + (box - height) / 2, width, height)
    x += box + 0.016 * unit
  }
  const room = layout.width - inset - x
  const subtitle = [coach.club, coach.name].filter(Boolean).join(' · ')
  const baseline = margin + header * (subtitle ? 0.44 : 0.58)
  write(pen, title || 'Pizarra', x, baseline, {
    size: Math.round(0.028 * unit),
    weight: 700,
    colour: colours.text,
    room,
  })
  write(pen, subtitle, x, margin + 0.78 * header, {
    size: Math.round(0.016 * unit),
    weight: 500,
    colour: colours.secondary,
    room,
  })
}

function paintField({ pen, unit, layout, bg, field }: Paper, top: number): void {
  const { margin } = layout
  const [width, height] = layout.field
  pen.save()
  pen.beginPath()
  pen.roundRect(margin, top, width, height, margin ? 0.009 * unit : 0)
  pen.clip()
  pen.drawImage(field, margin, top, width, height)
  pen.restore()
  if (bg !== 'light' || !margin) return
  pen.strokeStyle = '#C9D2DB'
  pen.lineWidth = Math.max(1, 0.0012 * unit)
  pen.stroke()
}

/** The width and height that a legend takes from its corner of the field, both as shares of the field's width. */
export function legendRoom(legend: readonly { n: string }[], unit: number): [width: number, height: number] {
  const { width, height, edge } = legendMeasures(newCanvas(1, 1)[1], legend, unit)
  return [(width + edge) / unit, (height + edge) / unit]
}

function legendMeasures(pen: CanvasRenderingContext2D, legend: readonly { n: string }[], unit: number) {
  const whole = (share: number) => Math.round(share * unit)
  const [size, titleSize, row] = [whole(0.0135), whole(0.015), whole(0.028)]
  const [symbol, inner, bar, gap, edge] = [0.05 * unit, 0.012 * unit, 0.004 * unit, 0.01 * unit, 0.012 * unit]
  pen.font = font(500, size)
  const widest = Math.max(...legend.map(({ n }) => pen.measureText(n).width))
  const width = Math.min(0.6 * unit, bar + inner + symbol + gap + widest + inner)
  const head = 0.8 * inner + 1.3 * titleSize
  const height = head + legend.length * row + 0.5 * inner
  return { size, titleSize, row, symbol, inner, bar, gap, edge, width, head, height }
}

function paintLegendOnField({ pen, colours, unit, layout, legend }: Paper, top: number): void {
  const { size, titleSize, row, symbol, inner, bar, gap, edge, width, head, height } = legendMeasures(
    pen,
    legend,
    unit,
  )
  const [fieldWidth, fieldHeight] = layout.field
  const x = layout.margin + (layout.legend.endsWith('l') ? edge : fieldWidth - width - edge)
  const y = top + (layout.legend.startsWith('t') ? edge : fieldHeight - height - edge)

  pen.save()
  pen.beginPath()
  pen.roundRect(x, y, width, height, 0.008 * unit)
  pen.globalAlpha = 0.94
  pen.fillStyle = colours.box
  pen.fill()
  pen.globalAlpha = 1
  pen.strokeStyle = colours.boxEdge
  pen.lineWidth = Math.max(1, 0.0008 * unit)
  pen.stroke()
  pen.clip()
  pen.fillStyle = ACCENT
  pen.fillRect(x, y, bar, height)
  pen.restore()

  const left = x + bar + inner
  write(pen, 'Leyenda', left, y + 0.8 * inner + titleSize, {
    size: titleSize,
    weight: 700,
    colour: colours.legendTitle,
  })
  const room = width - (symbol + gap + 2 * inner + bar)
  for (const [i, entry] of legend.entries())
    paintEntry(pen, entry, left, y + head + row * (i + 0.5), symbol, gap, {
      size,
      weight: 500,
      colour: colours.text,
      room,
    })
}

function paintLegendBelow({ pen, colours, unit, layout, legend }: Paper, top: number): void {
  const inset = layout.margin || Math.round(0.014 * unit)
  const column = (layout.width - 2 * inset) / 4
  const row = Math.round(0.05 * unit)
  const [symbol, gap] = [0.05 * unit, 0.01 * unit]
  const style = {
    size: Math.round(0.013 * unit),
    weight: 500,
    colour: colours.text,
    room: column - symbol - 2 * gap,
  }
  for (const [i, entry] of legend.entries()) {
    const middle = top + Math.round(0.012 * unit) + row * (Math.floor(i / 4) + 0.5)
    paintEntry(pen, entry, inset + column * (i % 4), middle, symbol, gap, style)
  }
}

function paintFooter({ pen, colours, unit, layout, logo }: Paper): void {
  const { width, height, margin, footer } = layout
  const top = height - footer
  pen.fillStyle = colours.band
  pen.fillRect(0, top, width, footer)
  pen.fillStyle = ACCENT
  pen.fillRect(0, top, width, Math.max(2, Math.round(0.003 * unit)))
  if (logo) {
    const logoHeight = 0.52 * footer
    pen.drawImage(
      logo,
      margin,
      top + (footer - logoHeight) / 2 + 0.02 * footer,
      (logoHeight * logo.width) / logo.height,
      logoHeight,
    )
  }
  const right = width - margin
  write(pen, 'Crea tus pizarras gratis', right, top + 0.47 * footer, {
    size: Math.round(0.0175 * unit),
    weight: 700,
    colour: colours.text,
    align: 'right',
  })
  write(pen, WEB_ADDRESS, right, top + 0.76 * footer, {
    size: Math.round(0.0165 * unit),
    weight: 600,
    colour: colours.address,
    align: 'right',
  })
}

interface Lettering {
  size: number
  weight: number
  colour: string
  /** Longer texts are squeezed into this width. */
  room?: number
  align?: CanvasTextAlign
  baseline?: CanvasTextBaseline
}

function paintEntry(
  pen: CanvasRenderingContext2D,
  { n, shapes }: ExportContent['legend'][number],
  x: number,
  middle: number,
  symbol: number,
  gap: number,
  style: Lettering,
): void {
  pen.save()
  pen.translate(x + symbol / 2, middle)
  // Signs are drawn six units wide.
  pen.scale(symbol / 6, symbol / 6)
  shapesToCanvas(pen, shapes)
  pen.restore()
  write(pen, n, x + symbol + gap, middle, { ...style, baseline: 'middle' })
}

function write(pen: CanvasRenderingContext2D, text: string, x: number, y: number, style: Lettering): void {
  pen.font = font(style.weight, style.size)
  pen.fillStyle = style.colour
  pen.textAlign = style.align ?? 'left'
  pen.textBaseline = style.baseline ?? 'alphabetic'
  pen.fillText(text, x, y, style.room)
}

function font(weight: number, size: number): string {
  return `${weight} ${size}px ${BOARD_FONT}`
}
