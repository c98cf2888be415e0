import { clamp } from '../../../common/clamp.ts'
import { readLocalJson, writeLocal } from '../../../common/local-storage.ts'
import { isHexColour } from '../../../common/text.ts'
import { boardContext } from '../../model/context.ts'
import { markDirty } from '../../model/draft.ts'
import { renderBoard } from '../../model/render-board.ts'
import { type SketchMode, session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { putSketch } from './sketch-strokes.ts'

export type SketchToolKey = SketchMode['herr']

/** In the order of the panel, where the `short` name stands under the tool's picture. */
export const SKETCH_TOOLS: readonly { id: SketchToolKey; n: string; short: string }[] = [
  { id: 'pen', n: 'Bolígrafo', short: 'Boli' },
  { id: 'mk', n: 'Rotulador', short: 'Rotul.' },
  { id: 'goma', n: 'Goma', short: 'Goma' },
  { id: 'ln', n: 'Línea', short: 'Línea' },
  { id: 'ar', n: 'Flecha', short: 'Flecha' },
  { id: 'ci', n: 'Círculo', short: 'Círculo' },
  { id: 're', n: 'Rectángulo', short: 'Rect.' },
  { id: 'tx', n: 'Texto', short: 'Texto' },
  { id: 'fl', n: 'Relleno', short: 'Relleno' },
]

const STORED = 'velmar-tesel-lapiz'

/** Restores the tool, colour and thickness that were used last; whatever can't be read keeps its default. */
export function loadSketchPrefs(): void {
  const stored = (readLocalJson(STORED) ?? {}) as Partial<Record<keyof SketchMode, unknown>>
  const { lapiz } = session
  const tool = SKETCH_TOOLS.find(({ id }) => id === stored.herr)
  if (tool) lapiz.herr = tool.id
  const { color, grosor, alfa } = stored
  if (color === 'auto' || isHexColour(color)) lapiz.color = color
  if (grosor === 1 || grosor === 2 || grosor === 3) lapiz.grosor = grosor
  if (typeof alfa === 'number') lapiz.alfa = clamp(alfa, 0.2, 0.8)
}

export function setSketchTool(tool: SketchToolKey): void {
  paintLayer('gSkLive')
  if (session.fs && session.trayCat === 'sk') session.trayCat = ''
  change({ herr: tool })
}

export function setSketchColor(color: string): void {
  change({ color })
}

export function setSketchThickness(grosor: SketchMode['grosor']): void {
  change({ grosor })
}

/** Puts the sketch over the field or on a blank sheet. "Deshacer" doesn't undo this. */
export function setSketchPaper(paper: 'campo' | 'blanco'): void {
  const { board } = boardContext
  if (!board) return
  const { bg, ...sketch } = board.sk ?? { v: 1, s: [] }
  putSketch(board, paper === 'blanco' ? { ...sketch, bg: paper } : sketch)
  markDirty()
  renderBoard()
}

function change(settings: Partial<SketchMode>): void {
  const { herr, color, grosor, alfa } = Object.assign(session.lapiz, settings)
  writeLocal(STORED, JSON.stringify({ herr, color, grosor, alfa }))
  bumpRev()
}
