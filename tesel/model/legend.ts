import type { Markup } from '../../common/markup.ts'
import { isCurvedKind, KEEPER_ACTIONS, LINE_KINDS, lineKindInfo, lineKindLongName } from './catalog.ts'
import { keeperActionBadgeShapes } from './keeper-actions.ts'
import { visibleItems } from './layers.ts'
import { buildLineShapes, END_ACTION_NAMES, endAction } from './lines.ts'
import { type Shape, shapesToSvg } from './shapes.ts'
import { coneCoverage } from './shot-cones.ts'
import type { EndAction, LineItem, LineKind, Theme } from './types.ts'

/** A sign that occurs on the board, and what it means. */
interface LegendEntry {
  n: string
  /** The sign, made for a box from (-3, -1.1) to (3, 1.1). */
  parts: (theme: Theme) => Shape[]
}

export type LegendPosition = 'tl' | 'tr' | 'bl' | 'br' | 'below'

export const LEGEND_POSITIONS: Readonly<Record<LegendPosition, string>> = {
  tl: 'Arriba a la izquierda',
  tr: 'Arriba a la derecha',
  bl: 'Abajo a la izquierda',
  br: 'Abajo a la derecha',
  below: 'Debajo del campo',
}

/** Any other value, such as "field" of a new profile, means the lower left. */
export function normalizeLegendPosition(value: unknown): LegendPosition {
  return typeof value === 'string' && Object.hasOwn(LEGEND_POSITIONS, value)
    ? (value as LegendPosition)
    : 'bl'
}

/** An entry for each sign that is seen on the open board. */
export function buildLegendEntries(): LegendEntry[] {
  const items = visibleItems()
  const lines = items.filter((item): item is LineItem => item.t === 'line')
  const cones = items.filter(item => item.t === 'cone')
  const actions = new Set(items.map(item => item.t === 'tok' && item.act))

  const entries = firstOfEachKind(lines).map(line => lineEntry(lineKindLongName(line.kind), line))
  for (const [action, line] of endActionsOf(lines))
    entries.push(lineEntry(`Desplazamiento y ${END_ACTION_NAMES[action]}`, line))
  if (cones.length) entries.push({ n: 'Cono de tiro', parts: () => CONE })
  if (cones.some(cone => cone.cov !== false && coneCoverage(cone)))
    entries.push({ n: 'Zona que cubre el portero', parts: () => COVERAGE })
  for (const [key, { n }] of Object.entries(KEEPER_ACTIONS))
    if (actions.has(key as keyof typeof KEEPER_ACTIONS))
      entries.push({ n: `${n} (en el sitio)`, parts: () => keeperActionBadgeShapes(key, 0, 0, 1) })
  return entries
}

/** A short line of a kind, as menus show it. */
export function legendLineIconSvg(kind: LineKind, theme: Theme, fin?: EndAction): Markup {
  return shapesToSvg(buildLineShapes(sampleLine(kind, fin), theme, SAMPLE_UNIT))
}

const SAMPLE_UNIT = 0.75

const CONE: Shape[] = [
  { d: 'M0 .95L-1.6 -.9H1.6Z', fill: 'rgba(255,90,78,.35)' },
  { d: 'M-1.6 -.9H1.6', stroke: '#FF5A4E', w: 0.22 },
  { d: 'M0 .95V-.9', stroke: '#FFFFFF', w: 0.08, dash: '.22 .16' },
]

const COVERAGE: Shape[] = [
  { d: 'M-.6 .2L-1.4 -.9H1.4L.6 .2Z', fill: 'rgba(155,240,168,.45)' },
  { d: 'M-1.4 -.9H1.4', stroke: '#9BF0A8', w: 0.24 },
]

/** The first line of each kind, in catalogue order. Plain lines need no entry; lines with an end action get their own. */
function firstOfEachKind(lines: readonly LineItem[]): (LineItem & { kind: LineKind })[] {
  const first = new Map<string, LineItem>()
  for (const line of lines) if (!endAction(line) && !first.has(line.kind)) first.set(line.kind, line)
  return Object.keys(LINE_KINDS).flatMap(kind =>
    kind !== 'plain' && first.has(kind) ? [first.get(kind) as LineItem & { kind: LineKind }] : [],
  )
}

/** The first movement of each end action, in the order of the board. */
function endActionsOf(lines: readonly LineItem[]): Map<EndAction, LineItem> {
  const first = new Map<EndAction, LineItem>()
  for (const line of lines) {
    const action = endAction(line)
    if (action && !first.has(action)) first.set(action, line)
  }
  return first
}

function lineEntry(n: string, line: LineItem): LegendEntry {
  const sample = sampleLine(line.kind as LineKind, endAction(line))
  if (line.color) sample.color = line.color
  return { n, parts: theme => buildLineShapes(sample, theme, SAMPLE_UNIT) }
}

function sampleLine(kind: LineKind, fin?: EndAction): LineItem {
  const line: LineItem = {
    id: '',
    t: 'line',
    kind,
    color: lineKindInfo(kind).c,
    x1: -2.5,
    y1: 0.15,
    x2: 2.5,
    y2: 0.15,
  }
  if (fin) line.fin = fin
  if (isCurvedKind(kind)) return { ...line, cx: 0, cy: -1.3 }
  if (kind === 'bounce') return { ...line, cx: 0.9, cy: 0.15 }
  if (kind === 'deflect') return { ...line, x2: 1.6, y2: -0.7, cx: 0.2, cy: 0.35 }
  return line
}
