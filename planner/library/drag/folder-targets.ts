import { canMoveFolders } from '../../core/folders/folder-store.ts'
import { all, idOf, isAutomatic, isFolder, kindOf, translate } from './card-markup.ts'
import { holds, type Point } from './drag-geometry.ts'

/** The elements matching `selector` that stand for a folder into which the cards of `group` can be dropped. */
export function folderTargets(group: readonly HTMLElement[], selector: string): HTMLElement[] {
  const card = group[0]!
  if (isAutomatic(card)) return []
  const kind = kindOf(card)
  const targets = all(`:is(${selector})[data-fw="${kind}"][data-fid]`)
  if (!isFolder(card)) return targets
  return targets.filter(target => canMoveFolders(kind, group.map(idOf), folderIdOf(target)))
}

export const FOLDER_CARDS = '.kfc'
/** The open folder's drop zone and its back button. */
export const ONE_LEVEL_UP = '.kfout, .kback'

/** Empty for the top level. */
export function folderIdOf(target: HTMLElement): string {
  return target.dataset.fid ?? ''
}

export function targetUnder(targets: readonly HTMLElement[], pointer: Point): HTMLElement | undefined {
  return targets.findLast(target => holds(target.getBoundingClientRect(), pointer))
}

/** `targetUnder` for the folder cards of one row, which are measured only while the pointer is over the row. */
export function folderCardUnder(cards: readonly HTMLElement[], pointer: Point): HTMLElement | undefined {
  const row = cards[0]?.parentElement
  return row && holds(row.getBoundingClientRect(), pointer) ? targetUnder(cards, pointer) : undefined
}

/** Holds the open folder's drop zone below the bars at the top, however far the page is scrolled. */
export function keepZoneInView() {
  const [zone] = all('.kfout')
  const bars = all('.kt, .selection-bar')
  let lowered = 0
  return {
    update() {
      if (!zone) return
      const line = Math.max(0, ...bars.map(bar => bar.getBoundingClientRect().bottom)) + 8
      const above = line - (zone.getBoundingClientRect().top - lowered)
      // The zone stays where it is while the bars cover no more than 6 pixels of it.
      lowered = above > 14 ? above : 0
      translate(zone, 0, lowered)
    },
    end() {
      if (zone) zone.style.translate = ''
    },
  }
}
