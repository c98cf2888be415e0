import { type Markup, svg } from '../../../common/markup.ts'
import { outlineIcon } from '../../../common/outline-icon.ts'
import { LINE_PAIRS, lineKindInfo, THEMES, TOKEN_PRESETS, tokenKindInfo } from '../../model/catalog.ts'
import { colorLuminance, resolveAutoColor } from '../../model/item-colours.ts'
import { buildLineShapes, lineControlPoint } from '../../model/lines.ts'
import { materialInfo } from '../../model/materials.ts'
import { buildDimensionShapes } from '../../model/measures.ts'
import { lookUp } from '../../model/records.ts'
import { BOARD_FONT, type Shape, shapesToSvg } from '../../model/shapes.ts'
import { renderTokenSvg } from '../../model/tokens.ts'
import type { LineItem, LineKind, Point, TokenItem, TokenKind } from '../../model/types.ts'
import { materialDrawings } from '../controls/material-icons.ts'
import { quickGroup, toolInfo } from './tool-catalog.ts'

const theme = THEMES.dark
const pictures = new Map<string, Markup>()

/** The picture of a tool on its palette button; each is made once. */
export function paletteIconSvg(key: string): Markup {
  let picture = pictures.get(key)
  if (!picture) {
    const { t, k } = toolInfo(key)
    picture = (lookUp(PICTURES, t) ?? PICTURES.text)(k)
    pictures.set(key, picture)
  }
  return picture
}

const PICTURES = {
  tok: tokenPicture,
  mat: materialPicture,
  line: linePicture,
  grp: kind =>
    svg`<svg viewBox="0 0 40 24"><rect width="40" height="24" rx="2.4" fill="#2F6B3B"/>${quickGroup(kind)?.ic}</svg>`,
  cone: () =>
    svg`<svg viewBox="0 0 80 52" fill="none" stroke-linecap="round" stroke-linejoin="round"><path d="M20 16V6h40v10" stroke="#fff" stroke-width="3.2"/><path d="M20 16 54 44 60 16" fill="#FF5A4E" fill-opacity=".18" stroke="#FF5A4E" stroke-width="2.6"/><circle cx="54" cy="44" r="5" fill="#fff"/></svg>`,
  meas: kind =>
    kind === 'area'
      ? wide(
          svg`<rect x="-1.9" y="-1.05" width="3.8" height="2.1" fill="none" stroke="#fff" stroke-width=".09" stroke-dasharray=".3 .2"/>${letters('m²', 0.36, 1.05)}`,
        )
      : wide(
          svg`<circle r="1.2" fill="none" stroke="#fff" stroke-width=".09" stroke-dasharray=".3 .2"/>${dimension(1.2, 0.2)}${letters('Ø', -0.12, 0.9)}`,
        ),
  zone: kind =>
    wide(
      svg`<g fill="#3FCB8E" fill-opacity=".3" stroke="#3FCB8E" stroke-width=".12" stroke-dasharray=".4 .25">${
        kind === 'rect'
          ? svg`<rect x="-1.9" y="-1" width="3.8" height="2" rx=".3"/>`
          : kind === 'circle'
            ? svg`<circle r="1.15"/>`
            : svg`<ellipse rx="1.9" ry="1"/>`
      }</g>`,
    ),
  text: () => wide(letters('Aa', 0.43, 1.2, 700)),
} satisfies Record<string, (kind: string) => Markup>

function tokenPicture(key: string): Markup {
  const preset = lookUp(TOKEN_PRESETS, key)
  const kind = preset?.kind ?? (key as TokenKind)
  const token: TokenItem = {
    id: '',
    t: 'tok',
    kind,
    x: 0,
    y: 0,
    rot: 0,
    color: tokenKindInfo(kind).c,
    num: kind === 'co' ? 'E' : kind === 'gk' ? '1' : '',
    ball: kind === 'aux',
    ...preset?.set,
    label: '',
  }
  // The token fills only the middle of the picture, so a narrow tile may crop its sides.
  return svg`<svg viewBox="-2.8 -1.4 5.6 2.8" preserveAspectRatio="xMidYMid slice"><g transform="scale(.95)">${renderTokenSvg(token, theme, 1)}</g></svg>`
}

function materialPicture(kind: string): Markup {
  if (kind === 'ball') return footballIcon
  const [material, drawing] = [materialInfo(kind), lookUp(materialDrawings, kind)]
  return material && drawing ? tinted(drawing, resolveAutoColor(material.c, theme)) : svg``
}

export const footballIcon = outlineIcon(materialDrawings.ball, 1.9, 'pk')

function linePicture(kind: string): Markup {
  if (kind === 'dim') return wide(svg`${dimension(2.2, 0.6)}${letters('5 m', -0.15 + 0.36 * 1.05, 1.05)}`)
  const pair = lookUp(LINE_PAIRS, kind)
  const lines = pair
    ? [
        sampleLine(pair.a, { x: -2.3, y: 0.55 }, { x: 2.3, y: -1.25 }),
        sampleLine(pair.b, { x: 2.3, y: -0.45 }, { x: -2.3, y: 1.35 }),
      ]
    : [sampleLine(kind as LineKind, { x: -2.3, y: 0.9 }, { x: 2.3, y: -0.9 })]
  return wide(shapesToSvg(lines.flatMap(line => buildLineShapes(line, theme, 0.45))))
}

function sampleLine(kind: LineKind, start: Point, end: Point): LineItem {
  const line: LineItem = {
    id: '',
    t: 'line',
    kind,
    color: lineKindInfo(kind).c,
    x1: start.x,
    y1: start.y,
    x2: end.x,
    y2: end.y,
  }
  const { x: cx, y: cy } = lineControlPoint(line)
  return { ...line, cx, cy }
}

/** A white dimension line across the middle, without its text. */
function dimension(half: number, y: number): Markup {
  const shapes: Shape[] = buildDimensionShapes({ x: -half, y }, { x: half, y }, '', 0.75, theme, '#fff')
  return shapesToSvg(shapes)
}

function letters(text: string, y: number, size: number, weight = 800): Markup {
  return svg`<text y="${y}" text-anchor="middle" font-family="${BOARD_FONT}" font-size="${size}" font-weight="${weight}" fill="#fff">${text}</text>`
}

/** A drawing in the board's units, in a picture twice as wide as high. */
function wide(drawing: Markup): Markup {
  return svg`<svg viewBox="-2.8 -1.4 5.6 2.8">${drawing}</svg>`
}

/** An icon in the material's own colour, or a lighter one if that could hardly be seen on the dark tile. */
function tinted(drawing: Markup, colour: string): Markup {
  const shown = colorLuminance(colour) < 0.45 ? `color-mix(in srgb, ${colour} 72%, #fff)` : colour
  return outlineIcon(svg`<g style="color:${shown};stroke:${shown}">${drawing}</g>`, 1.8, 'pk')
}
