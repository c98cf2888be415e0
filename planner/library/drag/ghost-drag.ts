import { blockTypeOf } from '../../core/blocks/catalogues.ts'
import { all, ITEM_CARD, idOf, isFolder, keepingInPlace, marker, translate } from './card-markup.ts'
import type { Drag } from './drag.ts'
import { buildDragGhost } from './drag-ghost.ts'
import type { Drop } from './drops.ts'
import {
  FOLDER_CARDS,
  folderCardUnder,
  folderIdOf,
  folderTargets,
  ONE_LEVEL_UP,
  targetUnder,
} from './folder-targets.ts'
import { startListShift } from './list-shift.ts'

/** How far the ghost's top left corner is from the pointer. */
const GRIP = { x: 60, y: 24 }

/**
 * Drags items, or several folders, as a ghost: into a folder, onto another part of the exercise library, or to another
 * position in their list. `foldsParts` folds the other parts, so that all of them are within reach.
 */
export function startGhostDrag(
  pressed: HTMLElement,
  group: readonly HTMLElement[],
  foldsParts: boolean,
): Drag {
  const ghost = document.body.appendChild(buildDragGhost(pressed, group.length))
  const folders = folderTargets(group, FOLDER_CARDS)
  const above = folderTargets(group, ONE_LEVEL_UP)
  const parts = isFolder(pressed) ? [] : all('.kg[data-bt]').filter(part => !part.contains(pressed))
  const [markFolder, markPart] = [marker('fdrop'), marker('kgdrop')]
  const setLifted = (isLifted: boolean) =>
    keepingInPlace(pressed, () => {
      for (const card of group) card.classList.toggle('gmv', isLifted)
      if (foldsParts) for (const part of parts) part.classList.toggle('kgmin', isLifted)
    })
  setLifted(true)
  const shift = isFolder(pressed) ? undefined : startListShift(pressed, group)
  let folder: HTMLElement | undefined
  let part: HTMLElement | undefined

  function drop(): Drop | undefined {
    if (folder) return { on: 'folder', folderId: folderIdOf(folder) }
    if (part)
      return { on: 'part', type: blockTypeOf(part.dataset.bt), listed: all(ITEM_CARD, part).map(idOf) }
    const orders = shift?.orders()
    return orders && { on: 'list', ...orders }
  }

  return {
    move(pointer) {
      folder = targetUnder(above, pointer) ?? folderCardUnder(folders, pointer)
      part = folder ? undefined : targetUnder(parts, pointer)
      shift?.follow(folder || part ? undefined : pointer)
      translate(ghost, pointer.x - GRIP.x, pointer.y - GRIP.y)
      ghost.classList.toggle('drag-over', !!(folder || part))
      markFolder(folder)
      markPart(part)
    },

    end() {
      shift?.end()
      ghost.remove()
      markFolder()
      markPart()
      setLifted(false)
      return drop()
    },
  }
}
