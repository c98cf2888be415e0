import '../../public/tesel/base.css'
import { boardContext } from '../../tesel/model/context.ts'
import * as exporting from '../../tesel/model/export-image.ts'
import { placeTokenLabels } from '../../tesel/model/labels.ts'
import { resolveAnchors } from '../../tesel/model/resolve-anchors.ts'

/** The board's model on a page of its own: what it paints needs a real browser. */
const parts = { boardContext, placeTokenLabels, resolveAnchors, ...exporting }

declare global {
  var model: typeof parts
}
globalThis.model = parts
