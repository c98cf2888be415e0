import { boardContext } from './context.ts'
import { countByLayer, LAYERS } from './layers.ts'
import { cancelLiveRender, renderHooks } from './render-hooks.ts'
import type { Board, LayerKey } from './types.ts'
import { bumpRev, showToast } from './ui-store.ts'

let counted: { id: string; counts: Partial<Record<LayerKey, number>> } | undefined

/** Paints the whole board. Shows a hidden layer again if an item was added to it, which would seem lost otherwise. */
export function renderBoard(): void {
  cancelLiveRender()
  renderHooks.render()
  const { board } = boardContext
  const grown = board ? grownLayers(board) : []
  counted = board ? { id: board.id, counts: countByLayer() } : undefined
  if (board && grown.length) {
    board.hidden = board.hidden?.filter(layer => !grown.includes(layer))
    const [, name] = LAYERS.find(([key]) => key === grown[0]) ?? [null, 'Capa']
    showToast(`«${name}» vuelve a verse`)
    renderHooks.render()
  }
  bumpRev()
}

/** Hidden layers that hold more than at the last render of the same board. */
function grownLayers({ id, hidden = [] }: Board): LayerKey[] {
  if (counted?.id !== id) return []
  const [before, now] = [counted.counts, countByLayer()]
  return hidden.filter(layer => (now[layer] ?? 0) > (before[layer] ?? 0))
}
