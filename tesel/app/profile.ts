import { session } from '../model/session.ts'
import type { BoardProfile } from '../model/types.ts'
import { bumpRev } from '../model/ui-store.ts'
import { postPrefs } from './embed/messages.ts'
import { storeValue } from './library/store-boards.ts'

/**
 * Takes choices over into the coach's profile; inside the planner that keeps them. Answers whether they are kept to
 * stay; if not, says so.
 */
export function changeProfile(changes: Partial<BoardProfile>): Promise<boolean> {
  Object.assign(session.profile, changes)
  if (session.embed) postPrefs()
  bumpRev()
  return storeValue('profile', session.profile)
}
