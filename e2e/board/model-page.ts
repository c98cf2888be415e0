import '../../public/tesel/base.css'
import { THEMES } from '../../tesel/model/catalog.ts'
import { boardContext } from '../../tesel/model/context.ts'
import { readDraft } from '../../tesel/model/draft.ts'
import { renderBoardImage } from '../../tesel/model/export-image.ts'
import { placeTokenLabels } from '../../tesel/model/labels.ts'
import { renderItemsSvg } from '../../tesel/model/render.ts'
import { resolveAnchors } from '../../tesel/model/resolve-anchors.ts'
import { renderSketchSvg } from '../../tesel/model/sketch.ts'
import { boardStore } from '../../tesel/model/store.ts'
import { pushUndo, undo } from '../../tesel/model/undo.ts'

/** The board's model on a page of its own, to test what it paints: that needs a real browser. */
const parts = {
  THEMES,
  boardContext,
  boardStore,
  readDraft,
  renderBoardImage,
  placeTokenLabels,
  renderItemsSvg,
  resolveAnchors,
  renderSketchSvg,
  pushUndo,
  undo,
}

declare global {
  var model: typeof parts
}
globalThis.model = parts
