import type { Markup } from '../../../common/markup.ts'
import type { Anchor } from '../../model/anchors.ts'
import { migrateStandingBases } from '../../model/board.ts'
import { THEMES } from '../../model/catalog.ts'
import { boardContext, viewUnit } from '../../model/context.ts'
import { renderBannerStripSvg, renderFieldSvg, renderGridSvg } from '../../model/field.ts'
import { placeTokenLabels } from '../../model/labels.ts'
import { visibleItems } from '../../model/layers.ts'
import { migrateZoneMeasures } from '../../model/measures.ts'
import { renderItemsSvg } from '../../model/render.ts'
import { resolveAnchors } from '../../model/resolve-anchors.ts'
import { session } from '../../model/session.ts'
import { renumberStepGroups } from '../../model/steps.ts'
import type { Board } from '../../model/types.ts'
import { renderAnchorDots } from '../canvas/anchor-dots.ts'
import { updateConePicks } from '../canvas/cone-pick.ts'
import { renderLockBadges } from '../canvas/lock-badges.ts'
import { renderSelection } from '../canvas/selection-overlay.ts'
import { paintItems, paintLayer } from '../canvas/stage-layers.ts'
import { updateTwoTapLine } from '../canvas/two-tap.ts'
import { applyViewBox } from '../canvas/viewport.ts'
import { editorTheme, renderSketchLayer } from '../sketch/sketch-layer.ts'

/** Paints the whole board after a change. First it updates what depends on other items, such as tied line ends. */
export function renderEditor(): void {
  const { board } = boardContext
  if (!board) return
  if (!session.drag) placeTokenLabels()
  applyViewBox()
  updateTwoTapLine()
  updateConePicks()
  resolveAnchors()
  renderField(board)
  migrateZoneMeasures()
  migrateStandingBases(board.items)
  renumberStepGroups()
  renderItems()
  renderLockBadges()
  renderSketchLayer()
  renderSelection()
  renderAnchorDots()
}

/** Paints what a drag changes. `hot` is the anchor to which the dragged item would be tied if it were dropped now. */
export function renderEditorLive(hot?: unknown): void {
  resolveAnchors()
  renderAnchorDots(hot as Anchor | null)
  renderItems()
  renderLockBadges()
  renderSelection()
}

function renderItems(): void {
  paintItems(renderItemsSvg(visibleItems(), editorTheme(), viewUnit()))
}

function renderField({ view, grid = 0 }: Board): void {
  if (ground?.view !== view || ground.grid !== grid)
    ground = {
      view,
      grid,
      field: renderFieldSvg(view, THEMES.dark, renderBannerStripSvg(view)),
      dots: renderGridSvg(view, grid),
    }
  paintLayer('gField', ground.field)
  paintLayer('gGrid', ground.dots)
}

/** The field and the grid's dots under the items, drawn anew only when the board's view or grid changes. */
let ground: { view: string; grid: number; field: Markup; dots: Markup } | undefined
