import { brandMark, WEB_ADDRESS, WORDMARK } from '../../common/brand.ts'
import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { startOfText } from '../../common/text.ts'
import { FIXED, PREG } from '../engine/colours.ts'
import { fig } from '../engine/figure-svg.ts'
import { type Bounds, bbox, union } from '../engine/framing.ts'
import { itemSvg, marker, scene } from '../engine/scene-svg.ts'
import { box, disc, line } from '../engine/shapes.ts'
import type { FigureSheet } from '../engine/sheet.ts'
import { FLOOR, type Pose } from '../engine/skeleton.ts'
import { HANDLES } from '../engine/stage-svg.ts'

/** How a sheet becomes a picture. */
export interface FigureExportSettings {
  /** The start pose, the end pose, both side by side, or the end pose over the start pose in grey. */
  fr: 'ini' | 'fin' | 'both' | 'sup'
  /** Width to height. */
  ar: '1:1' | '4:3' | '3:4'
  /** The ground behind the figure: white, cream, or as in the editor. */
  bg: 'w' | 't' | 'e'
  floor: boolean
  /** A grid of dots. */
  grid: boolean
  /** Dots on the mannequin's joints. */
  dots: boolean
  /** Only the picture, without the branded card around it. */
  plain?: true
}

export interface ExportedPicture {
  /** A complete document that needs nothing from the page. */
  svg: Markup
  W: number
  H: number
}

/** A sheet's picture, `size` pixels wide. */
export function exportSvg(sheet: FigureSheet, settings: FigureExportSettings, size: number): ExportedPicture {
  const ratio = ratioOf(settings)
  const [W, H] = [size, Math.round(size / ratio)]
  const { shown, behind, label } = posesOf(sheet, settings)
  const boxes = behind ? [union(bbox(sheet, behind), bbox(sheet, shown[0]!))] : shown.map(p => bbox(sheet, p))
  const layout = layOut(boxes, ratio, !!settings.plain)
  const { cw, ch, floor } = layout

  const poses = shown.map((pose, i) => {
    const [x, y, w, h] = boxes[i]!
    const id = `export-arrow-${i}`
    return svg`<svg x="${layout.lefts[i]}" y="${floor - FLOOR + y}" width="${w}" height="${h}" viewBox="${x} ${y} ${w} ${h}" overflow="visible"><defs>${marker(id, FIXED.A)}</defs>
${behind && startSvg(sheet, behind)}${scene(sheet, pose, FIXED, null, id)}${settings.dots && jointsSvg(pose)}</svg>`
  })
  const picture = svg`${settings.grid && gridSvg(cw, ch)}${settings.floor && floorSvg(sheet, floor, cw)}${poses}`
  const ground = GROUNDS[settings.bg]
  const content = settings.plain
    ? svg`${box(0, 0, cw, ch, 0, ground)}${picture}`
    : cardSvg(layout, ground, picture, sheet.nombre || 'Lámina', label)
  return {
    svg: svg`<svg xmlns="http://www.w3.org/2000/svg" width="${W}" height="${H}" viewBox="0 0 ${cw} ${ch}" font-family="Arial, Helvetica, sans-serif">${content}</svg>`,
    W,
    H,
  }
}

/** Makes a sheet's name a file name, without characters that a device may refuse. */
export function fileName(name: string): string {
  return `${name.replace(/[^\p{L}\p{N} _.-]/gu, '').trim() || 'lámina'}.png`
}

export function ratioOf({ ar }: Pick<FigureExportSettings, 'ar'>): number {
  const [width, height] = ar.split(':').map(Number) as [number, number]
  return width / height
}

const GROUNDS = { w: '#ffffff', t: '#FDF4EC', e: '#FAF7F4' } as const
const [ORANGE, CREAM] = ['#E8601C', '#FDF4EC']

/** The card's sizes at scale 1: the bands above and below the panel, its side margin, texts and logo. */
const CARD = { top: 42, side: 14, header: 30, footer: 42, text: 12, logo: 20 }
const LOGO_RATIO = 540 / 179
/** Stage units between two poses. `AROUND` is for both margins of the picture together. */
const GAP = 24
const AROUND = 40

function posesOf({ frames: { ini, fin } }: FigureSheet, { fr }: FigureExportSettings) {
  const movement = 'Inicio → Final'
  if (!fin || fr === 'ini') return { shown: [ini], label: 'Inicio' }
  if (fr === 'fin') return { shown: [fin], label: 'Final' }
  return fr === 'both'
    ? { shown: [ini, fin], label: movement }
    : { shown: [fin], behind: ini, label: movement }
}

interface Layout {
  /** The picture's size in stage units, and the card's scale. */
  cw: number
  ch: number
  k: number
  /** Where each pose's box begins, and the floor line that they share. */
  lefts: number[]
  floor: number
}

/** The card's scale depends on the picture's size, which depends on the card's margins: a few rounds settle both. */
function layOut(boxes: readonly Bounds[], ratio: number, plain: boolean): Layout {
  const w = Math.max(...boxes.map(([, , width]) => width))
  const below = Math.max(...boxes.map(([, y, , height]) => y + height - FLOOR))
  const h = below + Math.max(...boxes.map(([, y]) => FLOOR - y))
  const row = boxes.length * w + (boxes.length - 1) * GAP
  let k = plain ? 0 : 1
  let [cw, ch] = [0, 0]
  for (let round = 0; round < 8; round++) {
    const width = row + AROUND + 2 * CARD.side * k
    const height = h + AROUND + (CARD.top + CARD.footer) * k
    cw = Math.max(width, height * ratio)
    ch = Math.max(height, width / ratio)
    // Scale 1 belongs to a picture that is 330 units wide.
    const next = clamp(cw / 330, 0.85, 1.7)
    if (plain || Math.abs(next - k) < 0.005) break
    k = next
  }
  const [top, bottom] = [CARD.top * k, ch - CARD.footer * k]
  return {
    cw,
    ch,
    k,
    lefts: boxes.map(([, , width], i) => (cw - row) / 2 + i * (w + GAP) + (w - width) / 2),
    floor: (top + bottom + h) / 2 - below,
  }
}

/** The start pose with what it holds, in grey behind the end pose. */
function startSvg(sheet: FigureSheet, pose: Pose): Markup {
  const held = sheet.items.filter(item => item.att)
  return svg`${held.map(item => itemSvg(item, pose, PREG, null, sheet.vista))}${fig(pose, sheet.vista, sheet.dir, PREG)}`
}

function jointsSvg(pose: Pose) {
  return HANDLES.map(joint => pose[joint] && disc(pose[joint], 4.2, '#ffffff', [ORANGE, 2]))
}

function floorSvg({ suelo }: FigureSheet, y: number, width: number): Markup {
  return suelo === 'campo' ? line([0, y], [width, y], '#5f9e45', 5) : line([0, y], [width, y], '#c9c2ba', 3)
}

function gridSvg(width: number, height: number): Markup {
  return svg`<defs><pattern id="export-grid" width="28" height="28" patternUnits="userSpaceOnUse">${disc([14, 14], 1.6, '#cfc6be')}</pattern></defs>${box(0, 0, width, height, 0, 'url(#export-grid)')}`
}

/** The branded card: name and pose above, the picture in its panel, logo and address below. */
function cardSvg(
  { cw, ch, k }: Layout,
  ground: string,
  picture: Markup,
  name: string,
  label: string,
): Markup {
  const [side, top, size] = [CARD.side * k, CARD.top * k, CARD.text * k]
  const panel = (fill: string, edge?: [string, number]) =>
    box(side, top, cw - 2 * side, ch - top - CARD.footer * k, 22 * k, fill, edge)
  const footer = ch - (CARD.footer * k) / 2
  const logo = CARD.logo * k
  const header = svg` y="${15 * k + 0.35 * size}" fill="#ffffff"`
  return svg`${box(0, 0, cw, ch, 0, CREAM)}${panel(ground)}
<clipPath id="export-panel">${panel('#000000')}</clipPath><g clip-path="url(#export-panel)">${picture}</g>${panel('none', ['#F1DCCB', 3 * k])}
${box(0, 0, cw, CARD.header * k, 0, ORANGE)}
<g font-size="${size}" font-weight="700"><text x="${18 * k}"${header}>${fitted(name, label, cw, k)}</text>
<text x="${cw - 18 * k}" text-anchor="end"${header}>${label}</text>
<text x="${cw - side - 4 * k}" y="${footer + 4.2 * k}" text-anchor="end" fill="${ORANGE}">${WEB_ADDRESS}</text></g>
<svg x="${side + 4 * k}" y="${footer - logo / 2}" width="${logo * LOGO_RATIO}" height="${logo}" viewBox="0 0 184 48" preserveAspectRatio="xMinYMid">${brandMark(FIXED.ink, ORANGE)}<path d="${WORDMARK}" fill="${FIXED.ink}"/></svg>`
}

/** The name, cut where it would run into the label. The widths of both are estimated from their numbers of letters. */
function fitted(name: string, label: string, width: number, k: number): string {
  const room = width - 36 * k - (label.length * CARD.text * 0.6 + 24) * k
  const most = Math.max(6, Math.floor(room / (0.52 * CARD.text * k)))
  return name.length > most ? `${startOfText(name, most - 1).trimEnd()}…` : name
}
