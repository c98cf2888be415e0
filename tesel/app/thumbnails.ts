import { session } from '../model/session.ts'
import { boardStore } from '../model/store.ts'
import { bumpRev } from '../model/ui-store.ts'
import { libraryLoaded } from './library/loading.ts'
import { thumbOf } from './library/save-board.ts'

/** Paints the library's missing pictures in the background, one after the other and only between two strokes. */
export async function paintMissingThumbs(): Promise<void> {
  await libraryLoaded()
  for (const board of [...session.saved.values()]) {
    if (board.thumb) continue
    await pointerAtRest()
    const thumb = await thumbOf(board)
    // A board that was saved or deleted meanwhile must not be stored again as it was.
    if (!thumb || session.saved.get(board.id) !== board) continue
    board.thumb = thumb
    await boardStore.put(board)
    bumpRev()
  }
}

/** Waits until the browser has nothing else to do and no finger is drawing. */
async function pointerAtRest(): Promise<void> {
  do await idle()
  while (session.drag || session.pinch || session.lapiz.activo)
}

function idle(): Promise<void> {
  return new Promise(resolve => {
    if ('requestIdleCallback' in window) requestIdleCallback(() => resolve(), { timeout: 500 })
    else setTimeout(resolve, 50)
  })
}
