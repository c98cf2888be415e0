import { session } from '../model/session.ts'
import { boardStore } from '../model/store.ts'
import type { BoardProfile } from '../model/types.ts'
import { bumpRev, showToast } from '../model/ui-store.ts'
import { postPrefs } from './embed/messages.ts'
import { NO_ROOM } from './library/store-boards.ts'

/**
 * Takes choices over into the coach's profile; inside the planner that keeps them. Answers whether they are kept to
 * stay; if not, says so.
 */
export async function changeProfile(changes: Partial<BoardProfile>): Promise<boolean> {
  Object.assign(session.profile, changes)
  if (session.embed) postPrefs()
  bumpRev()
  const isSafe = await boardStore.set('profile', session.profile)
  if (!isSafe) showToast(NO_ROOM)
  return isSafe
}
