import { showBoard } from '../../editor/commands/open-board.ts'
import { boardContext } from '../../model/context.ts'
import { type BoardDraft, leaveToOthers, loseDraft } from '../../model/draft.ts'
import { sanitizeBoard } from '../../model/sanitize.ts'
import { session } from '../../model/session.ts'
import { boardStore, type StoreNews } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { keepStep } from '../../model/undo.ts'
import { soundIdentity, soundProfile } from '../sound-profile.ts'
import { soundFolders } from './folders.ts'
import { libraryLoaded } from './loading.ts'

/**
 * The app may be open in several windows over one library. Each takes over what the others keep there: its own next
 * save would else bring back boards and folders as they were when it was opened. The draft is left to the window in
 * which somebody is at work.
 */
export function followOtherWindows(): void {
  boardStore.follow(news => void take(news))
}

async function take(news: StoreNews): Promise<void> {
  if ('key' in news && news.key === 'draft') return loseDraft(news.value as Partial<BoardDraft> | undefined)
  await libraryLoaded()
  if ('board' in news) takeBoard(sanitizeBoard(news.board))
  else if ('gone' in news) {
    session.saved.delete(news.gone)
    // What is on the stage is now all that is left of it.
    if (boardContext.board?.id === news.gone) session.dirty = true
  } else if (news.key === 'folders') session.folders = soundFolders(news.value)
  else if (news.key === 'profile') takeProfile(news.value)
  else return
  bumpRev()
}

/** The open board follows too, unless somebody has changed it here since. */
export function takeBoard(board: Board): void {
  session.saved.set(board.id, board)
  const open = boardContext.board
  if (open?.id !== board.id) return
  // Where it belongs is the library's to say.
  const { folder, ex, exN } = board
  Object.assign(open, { folder, ex, exN })
  if (open.updated === board.updated) return
  // It may be an earlier one, from a file: what is drawn here is saved beside that, too.
  if (!leaveToOthers()) return void delete open.versions
  // Both may have saved: what was drawn here stays one step back.
  keepStep(true)
  const { undoS } = session
  showBoard(board)
  session.undoS = undoS
}

/** What was taken out there, such as the crest, goes here too. */
function takeProfile(profile: unknown): void {
  Object.assign(session.profile, { crestOrig: undefined }, soundIdentity(profile), soundProfile(profile))
}
