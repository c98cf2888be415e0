import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'

const NO_ROOM = 'No se pudo guardar: no hay espacio o el navegador no lo permite. Haz una copia de seguridad.'

/**
 * Puts boards into the library and on the device. Answers whether all are there to stay; if not, says so:
 * they are then in the library until the page is left.
 */
export async function storeBoards(boards: readonly Board[]): Promise<boolean> {
  for (const board of boards) session.saved.set(board.id, board)
  let safe = true
  for (const board of boards) {
    // Saved again or deleted while the others were written: the device must not go back behind that.
    if (session.saved.get(board.id) !== board) continue
    if (!(await boardStore.put(board))) safe = false
  }
  if (!safe) showToast(NO_ROOM)
  return safe
}

/** The same for a named value, such as the folders. */
export async function storeValue(key: string, value: unknown): Promise<boolean> {
  const isSafe = await boardStore.set(key, value)
  if (!isSafe) showToast(NO_ROOM)
  return isSafe
}
