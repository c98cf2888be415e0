import { boardContext } from '../../model/context.ts'
import { layerOf } from '../../model/layers.ts'
import { renderBoard } from '../../model/render-board.ts'
import type { LayerKey } from '../../model/types.ts'
import { pushUndo } from '../../model/undo.ts'
import { selectedItems, selectItems } from './selection.ts'

/** Hides a layer, or shows it again. What is hidden cannot stay selected. */
export function toggleLayer(key: LayerKey): void {
  const { board } = boardContext
  if (!board) return
  pushUndo()
  const hidden = board.hidden ?? []
  if (hidden.includes(key)) {
    board.hidden = hidden.filter(layer => layer !== key)
  } else {
    board.hidden = [...hidden, key]
    const selected = selectedItems()
    const shown = selected.filter(item => layerOf(item) !== key)
    if (shown.length < selected.length) selectItems(shown.map(({ id }) => id))
  }
  renderBoard()
}

export function showAllLayers(): void {
  const { board } = boardContext
  if (!board) return
  pushUndo()
  board.hidden = []
  renderBoard()
}
