import { type Markup, svg } from '../../common/markup.ts'
import { THEMES } from './catalog.ts'
import { boardContext, findItem } from './context.ts'
import { circlePathD, path, polylinePathD } from './path-data.ts'
import { lerpPoint, pointDistance, round2 } from './points.ts'
import { makeId } from './records.ts'
import type { Shape } from './shapes.ts'
import type { BoardItem, LineItem, MeasureItem, Point, Theme, ZoneItem } from './types.ts'
import { direction, fromFrame, shifted } from './vector.ts'

/** Areas, diameters and dimension lines, with their texts in metres. */

/** Measures are translucent, so that they don't distract from the play. */
export const MEASURE_OPACITY = 0.6

/** "12,5 m" */
export function formatMetres(length: number): string {
  return `${oneDecimal(length)} m`
}

/** "99,9 m²", from 100 on "7140 m²" and "12.346 m²". */
export function formatArea(area: number): string {
  return `${area < 100 ? oneDecimal(area) : Math.round(area).toLocaleString('es-ES')} m²`
}

/** The measure as the properties panel shows it; empty if the measured zone has been deleted. */
export function measureText(measure: MeasureItem): string {
  const target = figureOf(measure)
  if (!target) return ''
  if (measure.kind === 'area') return formatArea(zoneArea(target))
  return target.shape === 'ellipse'
    ? `${formatMetres(target.w)} × ${formatMetres(target.h)}`
    : `Ø ${formatMetres(target.w)}`
}

/** The straight distance between a line's ends, however it bends. */
export function lineLength(line: LineItem): number {
  return Math.hypot(line.x2 - line.x1, line.y2 - line.y1)
}

function zoneArea(zone: Figure): number {
  return (zone.w * zone.h * (isRoundZone(zone) ? Math.PI : 4)) / 4
}

export function isRoundZone({ shape }: { shape?: string }): boolean {
  return shape === 'circle' || shape === 'ellipse'
}

/** Letter size of a zone's name: as large as the zone leaves room for, 0 without a name. */
export function zoneNameSize(zone: ZoneItem, u: number): number {
  const letters = [...(zone.name ?? '').trim()].length
  if (!letters) return 0
  const turn = ((zone.rot || 0) * Math.PI) / 180
  const [cos, sin] = [Math.abs(Math.cos(turn)), Math.abs(Math.sin(turn))]
  const room = isRoundZone(zone) ? 0.7 : 0.86
  const width = (zone.w * cos + zone.h * sin) * room
  const height = (zone.w * sin + zone.h * cos) * room
  // On average, a letter is .58 times as wide as the letter size.
  return Math.max(0.5 * u, Math.min(0.42 * height, width / (0.58 * letters), 3 * u))
}

export function isMeasureItem(item: BoardItem): item is MeasureItem | LineItem {
  return item.t === 'meas' || (item.t === 'line' && item.kind === 'dim')
}

/**
 * An arrow with two heads. Its text is above it, or left of an upright one, whichever way the arrow was drawn. `fraction` is
 * the text's position between `a` (0) and `b` (1).
 */
export function buildDimensionShapes(
  a: Point,
  b: Point,
  label: string,
  u: number,
  theme: Theme,
  colour: string,
  fraction = 0.5,
): Shape[] {
  const along = direction(a, b)
  const head = Math.min(0.38 * u, 0.25 * pointDistance(a, b))
  // `shifted` moves to the right-hand side of a direction. For a line that leads to the right, that is below it.
  const labelSide = along.x > 1e-6 || (Math.abs(along.x) <= 1e-6 && along.y < 0) ? -1 : 1
  const rule = (from: Point, to: Point) => thinLine(polylinePathD([from, to]), colour, u)
  const end = (tip: Point, inwards: number): Shape[] => {
    const base = [0.12, -0.12].map(half => shifted(tip, along, inwards * head, half * u))
    return [
      rule(shifted(tip, along, 0, 0.28 * u), shifted(tip, along, 0, -0.28 * u)),
      { d: `${polylinePathD([tip, ...base])}Z`, fill: colour },
    ]
  }
  const shapes = [rule(a, b), ...end(a, 1), ...end(b, -1)]
  if (!label) return shapes
  const place = shifted(lerpPoint(a, b, fraction), along, 0, labelSide * 0.42 * u)
  return [...shapes, measureLabelShape(place, label, u, theme)]
}

/** No shapes if the measured zone has been deleted. */
export function buildMeasureShapes(measure: MeasureItem, theme: Theme, u: number): Shape[] {
  const target = figureOf(measure)
  if (!target) return []
  const zone = target === measure ? undefined : (target as ZoneItem)
  const dash = `${round2(0.3 * u)} ${round2(0.22 * u)}`
  const dashed = (d: string): Shape => ({ ...thinLine(d, theme.ink, u), dash })

  if (measure.kind === 'area') {
    const text = formatArea(zoneArea(target))
    if (zone) return [measureLabelShape(areaLabelPlace(zone, u), text, u, theme)]
    const { x, y, w, h } = target
    return [
      dashed(path`M${x - w / 2} ${y - h / 2}H${x + w / 2}V${y + h / 2}H${x - w / 2}Z`),
      measureLabelShape(target, text, u, theme),
    ]
  }

  const across = (rx: number, ry: number, label: string, fraction: number) =>
    buildDimensionShapes(
      fromFrame(target, -rx, -ry),
      fromFrame(target, rx, ry),
      label,
      u,
      theme,
      theme.ink,
      fraction,
    )
  if (zone?.shape === 'ellipse')
    return [
      ...across(zone.w / 2, 0, formatMetres(zone.w), 0.25),
      ...across(0, zone.h / 2, formatMetres(zone.h), 0.75),
    ]
  const diameter = across(target.w / 2, 0, `Ø ${formatMetres(target.w)}`, zone ? 0.25 : 0.5)
  return zone ? diameter : [dashed(circlePathD(target.x, target.y, target.w / 2)), ...diameter]
}

/** Invisible shapes over a measure, wide enough to be hit by a finger. */
export function measureHitSvg(item: MeasureItem | LineItem, u: number): Markup {
  const strip = (d: string, width: number) =>
    svg`<path d="${d}" fill="none" stroke="rgba(0,0,0,0)" stroke-width="${round2(width * u)}" stroke-linecap="round"/>`
  if (item.t === 'line') return strip(path`M${item.x1} ${item.y1}L${item.x2} ${item.y2}`, 1.4)
  return svg`${buildMeasureShapes(item, THEMES.dark, u).map(shape => {
    if ('fill' in shape) return ''
    if (!('txt' in shape)) return strip(shape.d, 1.2)
    const [width, height] = [Math.max(1.2, 0.3 * shape.txt.length) * u, 0.9 * u]
    return svg`<rect x="${round2(shape.x - width / 2)}" y="${round2(shape.y - height / 2)}" width="${round2(width)}" height="${round2(height)}" fill="rgba(0,0,0,0)"/>`
  })}`
}

/**
 * Earlier versions stored measures as flags of their zones: these become items. Measures of deleted zones are deleted, too.
 * Returns whether anything has changed.
 */
export function migrateZoneMeasures(): boolean {
  const { board } = boardContext
  if (!board) return false
  let changed = false
  for (const zone of [...board.items] as (ZoneItem & { ma?: unknown; md?: unknown })[]) {
    if (zone.t !== 'zone' || !(zone.ma || zone.md)) continue
    if (zone.ma) board.items.push({ id: makeId(), t: 'meas', kind: 'area', z: zone.id })
    if (zone.md && isRoundZone(zone)) board.items.push({ id: makeId(), t: 'meas', kind: 'diam', z: zone.id })
    delete zone.ma
    delete zone.md
    changed = true
  }
  const zones = new Set(board.items.filter(({ t }) => t === 'zone').map(({ id }) => id))
  const kept = board.items.filter(item => item.t !== 'meas' || !item.z || zones.has(item.z))
  if (kept.length === board.items.length) return changed
  board.items = kept
  return true
}

/** What is measured: a zone, or the figure that a measure has of its own. */
type Figure = Point & { w: number; h: number; rot?: number; shape?: string }

function figureOf(measure: MeasureItem): Figure | undefined {
  if (!measure.z) return measure as Figure
  const zone = findItem(measure.z)
  return zone?.t === 'zone' ? zone : undefined
}

/** Where a zone's area is written: below its name, or else beside its diameters, or else in its middle. */
function areaLabelPlace(zone: ZoneItem, u: number): Point {
  const name = zoneNameSize(zone, u)
  if (name) return { x: zone.x, y: zone.y + 0.35 * name + 0.75 * u }
  const crossed = boardContext.board?.items.some(
    item => item.t === 'meas' && item.kind === 'diam' && item.z === zone.id,
  )
  return crossed ? fromFrame(zone, zone.shape === 'ellipse' ? 0.2 * zone.w : 0, 0.22 * zone.h) : zone
}

function measureLabelShape({ x, y }: Point, txt: string, u: number, theme: Theme): Shape {
  const halo = theme.light ? 'rgba(255,255,255,.85)' : 'rgba(0,0,0,.6)'
  return { txt, x, y, fs: 0.5 * u, color: theme.ink, halo, hw: 0.14 * u, fw: 700 }
}

function thinLine(d: string, stroke: string, u: number) {
  return { d, stroke, w: 0.06 * u }
}

function oneDecimal(value: number): string {
  return (Math.round(value * 10) / 10).toFixed(1).replace('.', ',')
}
