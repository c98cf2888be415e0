import { numberOf, recordOf, textsOf } from '../../core/base/stored.ts'
import { getUiOptions, patchUiOptions, saveUiOptions } from '../../core/lists/ui-options.ts'

/** How a profile has arranged the cards of a grid, by their keys. */
export interface CardLayout {
  /** The order; cards that it does not name follow as the screen has them. */
  readonly o: readonly string[]
  /** Widths of 1 to 4 units. */
  readonly z: ReadonlyMap<string, number>
  /** Hidden cards. */
  readonly h: readonly string[]
}

export const emptyLayout: CardLayout = { o: [], z: new Map(), h: [] }

export function readCardLayout(id: string): CardLayout {
  return layoutOf(getUiOptions().sl?.[id])
}

function layoutOf(stored: unknown): CardLayout {
  const { o, z, h } = recordOf(stored)
  const widths = Object.entries(recordOf(z)).map(([key, width]) => [key, numberOf(width)] as const)
  return { o: textsOf(o), z: new Map(widths.filter(([, width]) => width >= 1 && width <= 4)), h: textsOf(h) }
}

/** Changes the shown layout at once, then the stored one, which another device may have changed meanwhile. */
export function changeCardLayout(id: string, change: (layout: CardLayout) => CardLayout): void {
  patchUiOptions(({ sl }) => {
    const { o, z, h } = change(layoutOf(sl?.[id]))
    return { sl: { ...sl, [id]: { o, z: Object.fromEntries(z), h } } }
  })
  void saveUiOptions()
}

export function isCustomised({ o, z, h }: CardLayout): boolean {
  return o.length + z.size + h.length > 0
}

export function orderCards({ o }: CardLayout, present: readonly string[]): string[] {
  return [...new Set([...o.filter(key => present.includes(key)), ...present])]
}

/** The layout after a card was dropped. `shown` are the visible cards in their order, which stays if there is no `drop`. */
export function dropCard(layout: CardLayout, shown: readonly string[], key: string, drop?: Drop): CardLayout {
  const order = drop ? shown.filter(other => other !== key) : [...shown]
  if (drop)
    order.splice(order.indexOf(drop.key) + (drop.side === 'left' || drop.side === 'top' ? 0 : 1), 0, key)
  return { ...layout, o: [...order, ...layout.h] }
}

export interface CardBox {
  readonly key: string
  readonly left: number
  readonly top: number
  readonly width: number
  readonly height: number
}

export interface Drop {
  readonly key: string
  /** The side of that card where the dragged one lands. */
  readonly side: 'left' | 'right' | 'top' | 'bottom'
}

/** Where a card lands that is dropped at a point: beside the nearest of the others. */
export function findDrop(x: number, y: number, others: readonly CardBox[]): Drop | undefined {
  let nearest: { box: CardBox; distance: number } | undefined
  for (const box of others) {
    const distance = distanceTo(box, x, y)
    if (!nearest || distance < nearest.distance) nearest = { box, distance }
  }
  if (!nearest) return
  const { box } = nearest
  const sharesRow = others.some(other => other !== box && Math.abs(other.top - box.top) <= 8)
  if (sharesRow) return { key: box.key, side: x < box.left + box.width / 2 ? 'left' : 'right' }
  return { key: box.key, side: y < box.top + box.height / 2 ? 'top' : 'bottom' }
}

function distanceTo({ left, top, width, height }: CardBox, x: number, y: number): number {
  if (x >= left && x <= left + width && y >= top && y <= top + height) return 0
  return Math.hypot(x - left - width / 2, y - top - height / 2)
}
