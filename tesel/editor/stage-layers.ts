import type { Markup } from '../../common/markup.ts'

/** The groups of the stage's drawing, bottom to top; each is painted by writing its markup anew. */
export type StageLayer =
  'gField' | 'gPaper' | 'gGrid' | 'gItems' | 'gSkDone' | 'gSkLive' | 'gLock' | 'gAnch' | 'gTemp' | 'gSel'

/** Nothing before the stage stands. */
export function stageLayer(id: StageLayer): SVGGElement | null {
  return document.getElementById(id) as SVGGElement | null
}

export function paintLayer(id: StageLayer, markup: Markup | '' = ''): void {
  const layer = stageLayer(id)
  const text = String(markup)
  if (!layer || painted.get(layer) === text) return
  painted.set(layer, text)
  layer.innerHTML = text
}

/** What each group shows: a browser takes its time over markup, even the same again. */
const painted = new WeakMap<SVGGElement, string>()
