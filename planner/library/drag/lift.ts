import { flushSync } from 'react-dom'
import type { Lifted } from '../../../common/held-press.ts'
import { getFolderStore, listContextKey, startSelection } from '../../core/folders/folder-store.ts'
import { askForLength } from '../../shell/views/page-length.ts'
import { idOf, isAutomatic, isFolder, keepingInPlace, kindOf, siblingCards } from './card-markup.ts'
import { distance, edgeDirection, type Point } from './drag-geometry.ts'
import { carryOut, type DragContext } from './drops.ts'
import { startFolderRowDrag } from './folder-row-drag.ts'
import { keepZoneInView } from './folder-targets.ts'
import { startGhostDrag } from './ghost-drag.ts'

/** How far a pointer may stray and still count as resting. */
export const SLACK = 8
const TICK_MS = 30
const SCROLL = { margin: 70, step: 14 }

/** Selects a card that has been held long enough. From here on it is dragged, or let go and stays selected. */
export function lift(context: DragContext, card: HTMLElement, start: Point): Lifted {
  keepingInPlace(card, () => {
    flushSync(() => {
      // Renders the whole list: the item can be dropped anywhere in it, but only cards that are rendered now are measured.
      if (!isFolder(card)) askForLength()
      startSelection(kindOf(card), listContextKey(context.view), idOf(card), isFolder(card))
    })
    document.body.classList.add('kdrag')
  })
  window.getSelection()?.removeAllRanges()
  navigator.vibrate?.(15)
  const group = groupOf(card)
  const zone = keepZoneInView()
  zone.update()

  let drag = isFolder(card) && group.length === 1 ? startFolderRowDrag(card, start) : undefined
  /** Unset until the pointer has moved. */
  let pointer: Point | undefined
  let scrolled = window.scrollY

  const ticks = setInterval(() => {
    if (!pointer) return
    const direction = edgeDirection(pointer.y, 0, window.innerHeight, SCROLL.margin)
    if (direction) window.scrollBy({ top: direction * SCROLL.step, behavior: 'instant' })
    drag?.tick?.(pointer)
    if (window.scrollY === scrolled) return
    scrolled = window.scrollY
    zone.update()
    drag?.move(pointer)
  }, TICK_MS)

  return {
    move(to) {
      if (!pointer && (distance(start, to) <= SLACK || !card.isConnected)) return
      pointer = to
      drag ??= startGhostDrag(card, group, context.view === 'exlist')
      drag.move(to)
    },

    end(how) {
      clearInterval(ticks)
      const drop = drag?.end()
      zone.end()
      keepingInPlace(card, () => document.body.classList.remove('kdrag'))
      if (drop && how !== 'gone') void carryOut(context, card, group.map(idOf), drop)
    },
  }
}

/** The selected siblings are dragged along with the pressed card; an automatic folder is only dragged alone. */
function groupOf(card: HTMLElement): HTMLElement[] {
  if (isAutomatic(card)) return [card]
  const { msel } = getFolderStore()
  return siblingCards(card).filter(other => msel?.ids.has(idOf(other)) && !isAutomatic(other))
}
