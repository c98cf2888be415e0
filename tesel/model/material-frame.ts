import { svg } from '../../common/markup.ts'
import { itemScale, THEMES } from './catalog.ts'
import { viewUnit } from './context.ts'
import { resolveColor } from './item-colours.ts'
import { type Box, materialInfo, pictureBox, STANDING_BASE_OFFSETS } from './materials.ts'
import { lookUp } from './records.ts'
import type { MaterialItem } from './types.ts'

/** The box that a material takes up around its position, in metres and before its rotation. */
interface MaterialFrame {
  /** From the material's position to the box's centre. */
  cx: number
  cy: number
  /** Half its width and height. */
  hw: number
  hh: number
}

export function materialFrame(material: MaterialItem): MaterialFrame {
  const u = viewUnit()
  const scale = materialScale(material, u)
  const [x, y, width, height] = materialBox(material.kind)
  return {
    cx: (x + width / 2) * scale,
    cy: (y + height / 2 - standingBase(material)) * scale,
    hw: (width / 2) * scale + MARGIN * u,
    hh: (height / 2) * scale + MARGIN * u,
  }
}

/** Metres of one picture unit. The goal has its real size in every view. */
export function materialScale(material: MaterialItem, u: number): number {
  return materialInfo(material.kind)?.hasRealSize ? material.s || 1 : itemScale(material) * u * 1.15
}

/** How far the picture's origin lies above the material's position, in picture units. */
export function standingBase(material: MaterialItem): number {
  return material.bz === 1 ? (lookUp(STANDING_BASE_OFFSETS, material.kind) ?? 0) : 0
}

/** The extent of a material's picture in picture units, measured once on the page. */
function materialBox(kind: string): Box {
  const known = measured.get(kind)
  if (known) return known
  const box = measure(kind)
  if (!box) return pictureBox(kind)
  measured.set(kind, box)
  return box
}

/** Room between a material and its box, in view units. */
const MARGIN = 0.35

const measured = new Map<string, Box>()
let ruler: SVGSVGElement | undefined

function measure(kind: string): Box | undefined {
  const material = materialInfo(kind)
  if (!material || typeof document === 'undefined') return
  ruler ??= hiddenDrawing()
  ruler.innerHTML = String(svg`<g>${material.d(resolveColor(material.c, THEMES.dark))}</g>`)
  try {
    const { x, y, width, height } = (ruler.firstElementChild as SVGGElement).getBBox()
    return width > 0 && height > 0 ? [x, y, width, height] : undefined
  } catch {
    // A page that is not laid out measures nothing.
    return
  }
}

/** A drawing to measure in. It is out of sight, but laid out: with `display: none` everything would measure 0. */
function hiddenDrawing(): SVGSVGElement {
  const drawing = document.createElementNS('http://www.w3.org/2000/svg', 'svg')
  drawing.setAttribute('aria-hidden', 'true')
  drawing.style.cssText = 'position:absolute;left:-9999px;top:0;width:10px;height:10px;visibility:hidden'
  document.body.append(drawing)
  return drawing
}
