import type { Markup } from '../../../common/markup.ts'

/** The groups of the stage's drawing, bottom to top; each is painted by writing its markup anew. */
export type StageLayer =
  'gField' | 'gPaper' | 'gGrid' | 'gItems' | 'gSkDone' | 'gSkLive' | 'gLock' | 'gAnch' | 'gTemp' | 'gSel'

/** Null before the stage is on the page. */
export function stageLayer(id: StageLayer): SVGGElement | null {
  return document.getElementById(id) as SVGGElement | null
}

export function paintLayer(id: StageLayer, markup: Markup | '' = ''): void {
  const layer = stageLayer(id)
  if (layer) paint(layer, [String(markup)])
}

/** Paints the items, each as a group with its id. Only groups that differ are replaced: a drag changes few of hundreds. */
export function paintItems(markup: Markup): void {
  const layer = stageLayer('gItems')
  if (!layer) return
  const groups = String(markup).split(/(?=<g (?:class="mh" )?data-id=)/)
  const before = painted.get(layer)
  const shown = [...layer.children]
  if (!before || shown.length !== groups.length) {
    paint(layer, groups)
    return
  }
  painted.set(layer, groups)
  for (const [i, group] of groups.entries()) if (group !== before[i]) shown[i]!.outerHTML = group
}

/** The markup that each layer shows: writing it again would cost time, even unchanged. */
const painted = new WeakMap<SVGGElement, readonly string[]>()

function paint(layer: SVGGElement, parts: readonly string[]): void {
  const text = parts.join('')
  if (painted.get(layer)?.join('') === text) return
  painted.set(layer, parts)
  layer.innerHTML = text
}
