import { idOf, isAutomatic, marker, siblingCards, translate } from './card-markup.ts'
import type { Drag } from './drag.ts'
import { edgeDirection, holds, type Point, partOfFolder, rowShifts } from './drag-geometry.ts'
import { FOLDER_CARDS, folderIdOf, folderTargets, ONE_LEVEL_UP, targetUnder } from './folder-targets.ts'

/** How far above and below the row a card still counts as pointed at. */
const REACH = 12
const SCROLL = { margin: 50, step: 12 }

/** Drags a single folder card: along its row, into another folder or one level up. */
export function startFolderRowDrag(pressed: HTMLElement, start: Point): Drag {
  const row = pressed.parentElement!
  const cards = siblingCards(pressed)
  // Automatic folders stand before the plain ones: a folder only moves among its own sort.
  const sameSort = cards.filter(card => isAutomatic(card) === isAutomatic(pressed))
  const siblings = sameSort.filter(card => card !== pressed)
  const from = sameSort.indexOf(pressed)
  const step = sameSort[1] ? sameSort[1].offsetLeft - sameSort[0]!.offsetLeft : 0
  const takers = folderTargets([pressed], FOLDER_CARDS)
  const above = folderTargets([pressed], ONE_LEVEL_UP)
  const markFolder = marker('fdrop')

  const origin = pressed.getBoundingClientRect()
  const clone = document.body.appendChild(cloneOf(pressed))
  translate(clone, origin.x, origin.y)
  pressed.classList.add('fho')
  for (const card of cards) card.classList.add('fshift')
  let slot = from
  let folder: HTMLElement | undefined

  /** Returns the folder card that would take the drop. If the pointer is beside a sibling, the row makes room there. */
  function pointAlongRow(pointer: Point): HTMLElement | undefined {
    const card = cards.find(card => card !== pressed && holds(card.getBoundingClientRect(), pointer, REACH))
    if (!card) return undefined
    const { isMiddle, isAfter } = partOfFolder(card.getBoundingClientRect(), pointer)
    if (isMiddle && takers.includes(card)) return card
    if (siblings.includes(card)) showSlot(siblings.indexOf(card) + Number(isAfter))
    return undefined
  }

  function showSlot(next: number) {
    slot = next
    rowShifts(sameSort.length, from, slot).forEach((places, index) => {
      sameSort[index]!.style.translate = places ? `${places * step}px` : ''
    })
  }

  return {
    move(pointer) {
      folder = targetUnder(above, pointer) ?? pointAlongRow(pointer)
      markFolder(folder)
      clone.classList.toggle('drag-over', !!folder)
      translate(clone, origin.x + pointer.x - start.x, origin.y + pointer.y - start.y)
    },

    tick(pointer) {
      const { left, right } = row.getBoundingClientRect()
      row.scrollLeft += SCROLL.step * edgeDirection(pointer.x, left, right, SCROLL.margin)
      this.move(pointer)
    },

    end() {
      const [before, hasMoved] = [siblings[slot], slot !== from]
      for (const card of cards) card.classList.remove('fshift')
      showSlot(from)
      pressed.classList.remove('fho')
      clone.remove()
      markFolder()
      if (folder) return { on: 'folder', folderId: folderIdOf(folder) }
      return hasMoved ? { on: 'row', beforeId: before && idOf(before) } : undefined
    },
  }
}

/** Without the card's class and data attributes, the clone counts neither as a card nor as a target. */
function cloneOf(card: HTMLElement): HTMLElement {
  const clone = card.cloneNode(true) as HTMLElement
  for (const key of Object.keys(clone.dataset)) delete clone.dataset[key]
  clone.classList.replace('kc', 'fdrag')
  clone.ariaHidden = 'true'
  return clone
}
