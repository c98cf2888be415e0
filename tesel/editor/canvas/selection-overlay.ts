import { type Markup, svg } from '../../../common/markup.ts'
import { boardContext, viewUnit } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import type { BoardItem } from '../../model/types.ts'
import { selectedItems } from '../items/selection.ts'
import { itemFrame } from './item-frame.ts'
import { multiRotateHandleSvg } from './multi-rotate.ts'
import {
  boxSvg,
  coneMarks,
  frameMarks,
  highlightSvg,
  lineMarks,
  lockMarkSvg,
  type Scale,
} from './selection-marks.ts'
import { paintLayer, stageLayer } from './stage-layers.ts'

/** Shows what is selected and where it can be grabbed. */
export function renderSelection(): void {
  const scale: Scale = {
    px: 1 / boardContext.ppu(),
    u: viewUnit(),
    held: stageLayer('gSel')?.dataset.active,
  }
  const items = selectedItems()
  if (session.multi.length)
    paintLayer(
      'gSel',
      svg`${items.map(item => outlineSvg(item, scale))}${multiRotateHandleSvg(items, scale)}`,
    )
  else paintLayer('gSel', items[0] && marksOf(items[0], scale))
}

/** Marks the handle that is being dragged; `null` removes the mark. */
export function markHeldHandle(key: string | null): void {
  const layer = stageLayer('gSel')
  if (!layer) return
  if (key) layer.dataset.active = key
  else delete layer.dataset.active
}

/** Outlines an item that is selected but has no handles: one of several, or a locked one. */
function outlineSvg(item: BoardItem, scale: Scale): Markup {
  const frame = item.t === 'line' ? null : itemFrame(item)
  const outline = item.t === 'line' ? highlightSvg(item, scale) : frame && boxSvg(frame.corners, scale)
  return svg`${outline}${item.lock && lockMarkSvg(item, frame, scale)}`
}

function marksOf(item: BoardItem, scale: Scale): Markup {
  if (item.lock) return outlineSvg(item, scale)
  if (item.t === 'cone') return coneMarks(item, scale)
  if (item.t === 'line') return lineMarks(item, scale)
  const frame = itemFrame(item)
  return frame ? frameMarks(item, frame, scale) : svg``
}
