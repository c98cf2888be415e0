import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'

const NO_ROOM = 'No se pudo guardar: no hay espacio o el navegador no lo permite. Haz una copia de seguridad.'

/**
 * Puts boards into the library and stores them on the device. Returns whether all were stored. If not, tells the coach:
 * the others stay in the library only until the page is closed.
 */
export async function storeBoards(boards: readonly Board[]): Promise<boolean> {
  for (const board of boards) session.saved.set(board.id, board)
  let safe = true
  for (const board of boards) {
    // This board was saved again or deleted while others were written: its older record must not be stored.
    if (session.saved.get(board.id) !== board) continue
    if (!(await boardStore.put(board))) safe = false
  }
  if (!safe) showToast(NO_ROOM)
  return safe
}

/** Stores a named value, such as the folders. Returns whether that worked; if not, tells the coach. */
export async function storeValue(key: string, value: unknown): Promise<boolean> {
  const isSafe = await boardStore.set(key, value)
  if (!isSafe) showToast(NO_ROOM)
  return isSafe
}
