import { svg } from '../../../common/markup.ts'
import { boardContext } from '../../model/context.ts'
import type { BoardItem } from '../../model/types.ts'
import { ICON_SET } from '../controls/icons.ts'
import { itemGroup } from './item-frame.ts'
import { INK } from './selection-marks.ts'
import { paintLayer, stageLayer } from './stage-layers.ts'

/** A padlock at the corner of each locked item, of the same size at any zoom. */
export function renderLockBadges(): void {
  const locked = (boardContext.board?.items ?? []).filter(({ lock }) => lock)
  if (!locked.length) {
    paintLayer('gLock')
    return
  }
  const matrix = stageLayer('gItems')?.getScreenCTM()
  if (!matrix) return
  const toMetres = matrix.inverse()
  const scale = (0.75 / Math.abs(matrix.a)).toFixed(5)
  paintLayer(
    'gLock',
    svg`${locked.flatMap(item => {
      const corner = badgeCorner(item)
      if (!corner) return []
      const { x, y } = corner.matrixTransform(toMetres)
      return svg`<g transform="translate(${x} ${y}) scale(${scale})"><circle r="11" fill="${INK}" stroke="#FFFFFF" stroke-width="1.8"/><g transform="translate(-6.6 -7) scale(.55)" fill="none" stroke="#FFFFFF" stroke-width="2.8" stroke-linecap="round" stroke-linejoin="round">${ICON_SET.candado.drawing}</g></g>`
    })}`,
  )
}

/** Where an item's padlock goes, in page pixels: at its corner, or beside a line's middle. Null if it isn't shown. */
function badgeCorner(item: BoardItem): DOMPoint | null {
  const { left, right, top, bottom, width, height } =
    itemGroup(item.id)?.getBoundingClientRect() ?? new DOMRect()
  if (!width && !height) return null
  return item.t === 'line'
    ? new DOMPoint((left + right) / 2 + 14, (top + bottom) / 2 - 14)
    : new DOMPoint(right - 3, top + 3)
}
