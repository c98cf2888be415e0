import { showBoard } from '../../editor/commands/open-board.ts'
import { boardContext } from '../../model/context.ts'
import { type BoardDraft, noteOthersDraft, releaseOpenBoard } from '../../model/draft.ts'
import { sanitizeBoard } from '../../model/sanitize.ts'
import { session } from '../../model/session.ts'
import { boardStore, type StoreNews } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { keepStep } from '../../model/undo.ts'
import { validIdentity, validProfile } from '../valid-profile.ts'
import { validFolders } from './folders.ts'
import { libraryLoaded } from './loading.ts'

/**
 * Several windows of the app may share one library. Each takes over what the others store: its own next save would
 * otherwise bring back old boards and folders. Only the draft isn't taken over: the window in use writes its own.
 */
export function followOtherWindows(): void {
  boardStore.follow(news => void take(news))
}

async function take(news: StoreNews): Promise<void> {
  if ('key' in news && news.key === 'draft')
    return noteOthersDraft(news.value as Partial<BoardDraft> | undefined)
  await libraryLoaded()
  if ('board' in news) takeBoard(sanitizeBoard(news.board))
  else if ('gone' in news) {
    session.saved.delete(news.gone)
    // If the deleted board is open here, it counts as unsaved: the stage has the only copy.
    if (boardContext.board?.id === news.gone) session.dirty = true
  } else if (news.key === 'folders') session.folders = validFolders(news.value)
  else if (news.key === 'profile') takeProfile(news.value)
  else return
  bumpRev()
}

/** Takes over a stored board; on the stage too, if it is open there without unsaved changes. */
export function takeBoard(board: Board): void {
  session.saved.set(board.id, board)
  const open = boardContext.board
  if (open?.id !== board.id) return
  // Folder and exercise are changed in the library, so they are taken over even if the open board has unsaved changes.
  const { folder, ex, exN } = board
  Object.assign(open, { folder, ex, exN })
  if (open.updated === board.updated) return
  // If the open board has unsaved changes, the next save must make a copy, not replace `board`. It would replace `board` if
  // that were listed in `versions`, as it can be when it was restored from an old backup.
  if (!releaseOpenBoard()) return void delete open.versions
  // The stored board takes the place of the open one; undo brings back what was drawn here.
  keepStep(true)
  const { undoS } = session
  showBoard(board)
  session.undoS = undoS
}

/** Fields that the other window has emptied, such as the crest, are emptied here too. */
function takeProfile(profile: unknown): void {
  Object.assign(session.profile, { crestOrig: undefined }, validIdentity(profile), validProfile(profile))
}
