import type { BoardItem, Point } from '../../model/types.ts'
import { stageLayer } from './stage-layers.ts'

/** Where the picture of an item lies, as the browser has laid it out. */
export interface ItemFrame {
  /** The corners of its box in metres, clockwise. The first is the upper left one while the picture isn't turned. */
  corners: readonly [Point, Point, Point, Point]
  /** The item's own position, not the middle of the box. */
  center: Point
}

/** The SVG group that shows an item; null while the item's layer is hidden. */
export function itemGroup(id: string): SVGGElement | null {
  // Measures, such as the area of a zone, have a second, invisible group (`mh`), by which they are grabbed.
  return stageLayer('gItems')?.querySelector(`[data-id="${CSS.escape(id)}"]:not(.mh)`) ?? null
}

export function itemFrame(item: BoardItem): ItemFrame | null {
  const group = itemGroup(item.id)
  const art = group?.querySelector<SVGGElement>(':scope > .art')
  if (!group || !art) return null
  const { x, y, width, height } = art.getBBox()
  if (!width && !height) return null
  let toMetres = new DOMMatrix()
  for (const { matrix } of group.transform.baseVal) toMetres = toMetres.multiply(matrix)
  const corner = (across: number, down: number): Point => {
    const at = new DOMPoint(x + across * width, y + down * height).matrixTransform(toMetres)
    return { x: at.x, y: at.y }
  }
  return {
    corners: [corner(0, 0), corner(1, 0), corner(1, 1), corner(0, 1)],
    center: 'x' in item ? { x: item.x ?? 0, y: item.y ?? 0 } : { x: 0, y: 0 },
  }
}
