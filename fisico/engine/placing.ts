import { ATT, botOf, entryOf, holdersOf } from './catalogue.ts'
import { NEW_ITEM_REACH, nearestHolder } from './grips.ts'
import type { Point } from './points.ts'
import { type FigureItem, type FigureSheet, uid } from './sheet.ts'
import { FLOOR, type Pose } from './skeleton.ts'

/** What belongs on the floor, such as a cone, is put there if it is placed lower than this. */
const ON_FLOOR = FLOOR - 70

/** Adds material at a point, or where it snaps to: the floor, or a near joint that may hold it. */
export function addMaterial(
  sheet: FigureSheet,
  pose: Pose,
  kind: string,
  [x, y]: Point,
  magnet: boolean,
): FigureItem {
  const item: FigureItem = {
    id: uid(),
    t: kind,
    x: Math.round(x),
    y: Math.round(y),
    r: 0,
    s: 1,
    att: null,
    fx: sheet.vista === 'lado' ? sheet.dir : 1,
  }
  const lowest = Math.round(FLOOR - botOf(item, sheet.vista))
  if (entryOf(kind).floor && item.y > ON_FLOOR) item.y = FLOOR
  else item.y = Math.min(item.y, lowest)
  const nearest = magnet && nearestHolder(pose, item)
  if (nearest && nearest.away < NEW_ITEM_REACH) item.att = nearest.joint
  sheet.items.push(item)
  return item
}

/** Removes items from the sheet, and with the last scene (`esc`) also the ground that it set. */
export function removeItems(sheet: FigureSheet, isGone: (item: FigureItem) => boolean): void {
  sheet.items = sheet.items.filter(item => !isGone(item))
  if (!sheet.items.some(({ esc }) => esc)) sheet.suelo = null
}

/** A hint on where to hang an item that only some joints can hold; empty when none is needed. */
export function attachHint(item: FigureItem): string {
  if (item.att || !entryOf(item.t).attTo) return ''
  const places = [...new Set(holdersOf(item.t).map(joint => ATT[joint]))]
  return `Arrástralo a ${places.join(' o ')} para engancharlo`
}
