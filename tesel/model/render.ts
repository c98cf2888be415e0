import { type Markup, svg } from '../../common/markup.ts'
import { fieldView } from './context.ts'
import { renderBannerStripSvg, renderFieldSvg } from './field.ts'
import { resolveColor } from './item-colours.ts'
import { buildLinePath, buildLineShapes } from './lines.ts'
import { materialScale, standingBase } from './material-frame.ts'
import { type Box, materialInfo } from './materials.ts'
import {
  buildMeasureShapes,
  isMeasureItem,
  MEASURE_OPACITY,
  measureHitSvg,
  zoneNameSize,
} from './measures.ts'
import { polylinePathD } from './path-data.ts'
import { round2 } from './points.ts'
import { simplifyPolyline } from './polyline.ts'
import { lookUp } from './records.ts'
import { BOARD_FONT, shapesToSvg } from './shapes.ts'
import { renderConeSvg } from './shot-cones.ts'
import { tokenPicture } from './token-picture.ts'
import type { BoardItem, LineItem, MaterialItem, TextItem, Theme, ZoneItem } from './types.ts'

/** The items of the editor: each is a group with its id, its picture (`art`) and what a finger can grab. */
export function renderItemsSvg(items: readonly BoardItem[], theme: Theme, u: number): Markup {
  const sorted = inPaintOrder(items)
  // Measures lie under everything, but they are grabbed above zones and shot cones.
  const firstAbove = sorted.findIndex(item => paintRank(item) >= 1)
  const split = firstAbove < 0 ? sorted.length : firstAbove
  const paint = (item: BoardItem) => renderItemSvg(item, theme, u, true)
  return svg`${sorted.slice(0, split).map(paint)}${sorted
    .filter(isMeasureItem)
    .map(
      item => svg`<g class="mh" data-id="${item.id}">${unlessBroken(item, () => measureHitSvg(item, u))}</g>`,
    )}${sorted.slice(split).map(paint)}`
}

/** One item; for the editor with its id, and with an invisible shape to grab. */
export function renderItemSvg(item: BoardItem, theme: Theme, u: number, editor = false): Markup {
  return unlessBroken(item, () => {
    const picture = pictureOf(item, theme, u)
    if (!picture) return svg``
    const { place, opacity, art, beside, grip } = picture
    return svg`<g${editor && svg` data-id="${item.id}"`}${place && svg` transform="${place}"`}><g class="art"${opacity && svg` opacity="${opacity}"`}>${art}</g>${beside}${editor && grip?.()}</g>`
  })
}

interface BoardPicture {
  view: string
  items: readonly BoardItem[]
  theme: Theme
  /** Width in pixels; the height follows from the part of the field shown. */
  width: number
  /** Shows the advertising boards behind the goal. */
  banners: boolean
  sketch?: Markup
  /** The part shown; absent = the whole view. */
  box?: Box
}

/** A board as a picture of its own: field, items and sketch. */
export function buildBoardSvg(picture: BoardPicture): { height: number; markup: Markup } {
  const { view, items, theme, width, banners, sketch } = picture
  const { vb, u } = fieldView(view)
  const box = picture.box ?? vb
  const height = Math.round((width * box[3]) / box[2])
  return {
    height,
    markup: svg`<svg xmlns="http://www.w3.org/2000/svg" viewBox="${box.map(round2).join(' ')}" width="${width}" height="${height}">${renderFieldSvg(view, theme, banners ? renderBannerStripSvg(view) : undefined)}${inPaintOrder(items).map(item => renderItemSvg(item, theme, u))}${sketch}</svg>`,
  }
}

/** A zone's name, faded and upright whichever way the zone is turned. */
function renderZoneNameSvg(zone: ZoneItem, theme: Theme, u: number): Markup {
  const size = zoneNameSize(zone, u)
  if (!size) return svg``
  return svg`<text transform="rotate(${round2(-zone.rot || 0)})" y="${round2(0.35 * size)}" text-anchor="middle" font-size="${round2(size)}" font-family="${BOARD_FONT}" font-weight="800" letter-spacing="${round2(0.02 * size)}" fill="${theme.ink}" fill-opacity="${theme.light ? 0.45 : 0.5}" pointer-events="none">${zone.name!.trim()}</text>`
}

/** How an item is put on the board. */
interface ItemPicture {
  /** Transform of its group. */
  place?: Markup
  opacity?: number
  /** What the editor frames when the item is selected. */
  art: Markup
  /** What belongs to it outside that frame. */
  beside?: Markup
  /** An invisible shape, larger than the picture where a finger needs it. */
  grip?: () => Markup
}

const INVISIBLE = 'rgba(0,0,0,0)'

function pictureOf(item: BoardItem, theme: Theme, u: number): ItemPicture | undefined {
  switch (item.t) {
    case 'cone':
      return { art: renderConeSvg(item, theme, u) }
    case 'meas':
      return { opacity: MEASURE_OPACITY, art: shapesToSvg(buildMeasureShapes(item, theme, u)) }
    case 'line':
      return linePicture(item, theme, u)
    case 'zone':
      return zonePicture(item, theme, u)
    case 'tok':
      return tokenPicture(item, theme, u)
    case 'mat':
      return materialPicture(item, theme, u)
    case 'text':
      return textPicture(item, theme, u)
  }
}

function linePicture(line: LineItem, theme: Theme, u: number): ItemPicture {
  const art = shapesToSvg(buildLineShapes(line, theme, u))
  if (line.kind === 'dim') return { opacity: MEASURE_OPACITY, art }
  return {
    art,
    grip() {
      const way = simplifyPolyline(buildLinePath(line, u).pts, 0.05 * u)
      // As wide as a fingertip at any zoom: the stage sets `--px` to the length of a screen pixel.
      const width = `clamp(${round2(0.45 * u)}px,26px*var(--px,.1),${round2(1.7 * u)}px)`
      return svg`<path d="${polylinePathD(way)}" fill="none" stroke="${INVISIBLE}" stroke-width="${width}" stroke-linecap="round"/>`
    },
  }
}

function zonePicture(zone: ZoneItem, theme: Theme, u: number): ItemPicture {
  const colour = resolveColor(zone.color, theme)
  const [w, h] = [round2(zone.w), round2(zone.h)]
  const paint = svg`fill="${colour}" fill-opacity="${theme.light ? 0.16 : 0.2}" stroke="${colour}" stroke-width="${round2(0.12 * u)}" stroke-dasharray="${round2(0.5 * u)} ${round2(0.32 * u)}"`
  return {
    place: transformOf(zone),
    art:
      zone.shape === 'ellipse' || zone.shape === 'circle'
        ? svg`<ellipse rx="${w / 2}" ry="${h / 2}" ${paint}/>`
        : svg`<rect x="${-w / 2}" y="${-h / 2}" width="${w}" height="${h}" rx="${round2(0.3 * u)}" ${paint}/>`,
    beside: renderZoneNameSvg(zone, theme, u),
  }
}

function materialPicture(item: MaterialItem, theme: Theme, u: number): ItemPicture | undefined {
  const material = materialInfo(item.kind)
  if (!material) return
  const base = standingBase(item)
  return {
    // A standing piece turns about its foot point.
    place: svg`${transformOf(item)} scale(${materialScale(item, u)})${base > 0 && svg` translate(0 ${-base})`}`,
    art: material.d(resolveColor(item.color, theme)),
    grip: () => svg`<circle r="${material.hasRealSize ? 3 : 1}" fill="${INVISIBLE}"/>`,
  }
}

function textPicture(item: TextItem, theme: Theme, u: number): ItemPicture {
  const size = 0.95 * u
  return {
    place: svg`${transformOf(item)} scale(${item.s || 1})`,
    art: svg`<text y="${round2(0.35 * size)}" text-anchor="middle" font-size="${round2(size)}" font-family="${BOARD_FONT}" font-weight="700" fill="${resolveColor(item.color, theme)}" stroke="${theme.light ? '#fff' : 'rgba(0,0,0,.5)'}" stroke-width="${round2(0.16 * u)}" stroke-linejoin="round" paint-order="stroke">${item.text || 'Texto'}</text>`,
  }
}

function transformOf({ x, y, rot }: { x: number; y: number; rot: number }): Markup {
  return svg`translate(${round2(x)} ${round2(y)})${!!rot && svg` rotate(${round2(rot)})`}`
}

/** Measures, zones, shot cones, material, lines, people, texts; then what was brought to the front, the latest on top. */
function inPaintOrder(items: readonly BoardItem[]): BoardItem[] {
  return [...items].sort((a, b) => paintRank(a) - paintRank(b))
}

const RANKS: Readonly<Record<BoardItem['t'], number>> = {
  meas: -1,
  zone: 0,
  cone: 0.5,
  mat: 1,
  line: 2,
  tok: 3,
  text: 4,
}

function paintRank(item: BoardItem): number {
  if (item.fr) return 100 + item.fr
  return isMeasureItem(item) ? RANKS.meas : (lookUp(RANKS, item.t) ?? RANKS.line)
}

const reported = new WeakSet<BoardItem>()

/** An item that can't be painted must not keep the others from being painted. */
function unlessBroken(item: BoardItem, paint: () => Markup): Markup {
  try {
    return paint()
  } catch (error) {
    if (!reported.has(item)) console.warn(`Item ${item.id} cannot be painted.`, error)
    reported.add(item)
    return svg``
  }
}
