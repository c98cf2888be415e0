import { svg } from '../../../common/markup.ts'
import { THEMES } from '../../model/catalog.ts'
import { boardContext, viewUnit } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { renderStrokeSvg } from '../../model/sketch.ts'
import type { SketchStroke, Theme } from '../../model/types.ts'
import { paintLayer, stageLayer } from '../canvas/stage-layers.ts'

/** Whether the coach sketches on the blank sheet, under which the board is not seen. */
export function isOnBlankPaper(): boolean {
  return session.lapiz.on && boardContext.board?.sk?.bg === 'blanco'
}

/** The colours with which items and sketch are painted. */
export function editorTheme(): Theme {
  return isOnBlankPaper() ? THEMES.light : THEMES.dark
}

/**
 * Shows paper and strokes. A sketch may hold a thousand strokes: those that are shown already stay as they are,
 * since a stroke is never changed in place.
 */
export function renderSketchLayer(): void {
  const layer = stageLayer('gSkDone')
  const { board } = boardContext
  if (!layer || !board) return
  paintLayer(
    'gPaper',
    isOnBlankPaper() ? svg`<rect x="-5000" y="-5000" width="10000" height="10000" fill="#CDEBD5"/>` : '',
  )

  const look = `${editorTheme().light}|${viewUnit()}`
  if (shown.look !== look || shown.layer !== layer) {
    layer.replaceChildren()
    shown = { look, layer, groups: new Map(), strokes: null }
  }
  const strokes = board.sk?.s ?? null
  if (strokes === shown.strokes) return
  shown.strokes = strokes
  showStrokes(layer, strokes ?? [])
}

/** The strokes on the stage, each in a group of its own, and the theme and unit (`look`) that they were painted with. */
let shown: {
  look: string
  layer: SVGGElement | null
  groups: Map<SketchStroke, Element>
  strokes: readonly SketchStroke[] | null
} = { look: '', layer: null, groups: new Map(), strokes: null }

function showStrokes(layer: SVGGElement, strokes: readonly SketchStroke[]): void {
  const isFill = ({ t }: SketchStroke) => t === 'fl'
  const wanted = [...strokes.filter(isFill), ...strokes.filter(stroke => !isFill(stroke))]
  const fresh = wanted.filter(stroke => !shown.groups.has(stroke))
  const groups = paintStrokes(fresh)
  const before = shown.groups
  shown.groups = new Map(wanted.map(stroke => [stroke, before.get(stroke) ?? groups.get(stroke)!]))

  for (const [stroke, group] of before) if (!shown.groups.has(stroke)) group.remove()
  let next = layer.firstElementChild
  for (const group of shown.groups.values()) {
    if (group === next) next = next.nextElementSibling
    else layer.insertBefore(group, next)
  }
}

function paintStrokes(strokes: readonly SketchStroke[]): Map<SketchStroke, Element> {
  const sheet = document.createElementNS('http://www.w3.org/2000/svg', 'g')
  const [theme, u] = [editorTheme(), viewUnit()]
  sheet.innerHTML = String(svg`${strokes.map(stroke => svg`<g>${renderStrokeSvg(stroke, theme, u)}</g>`)}`)
  return new Map(strokes.map((stroke, i) => [stroke, sheet.children[i]!]))
}
