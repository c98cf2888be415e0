import { session } from '../model/session.ts'
import type { BoardProfile } from '../model/types.ts'
import { bumpRev } from '../model/ui-store.ts'
import { postPrefs } from './embed/messages.ts'
import { storeValue } from './library/store-boards.ts'

/**
 * Changes the coach's profile and stores it; inside the planner, the planner stores it. Returns whether that worked; if
 * not, a message tells the coach.
 */
export function changeProfile(changes: Partial<BoardProfile>): Promise<boolean> {
  Object.assign(session.profile, changes)
  if (session.embed) postPrefs()
  bumpRev()
  return storeValue('profile', session.profile)
}
