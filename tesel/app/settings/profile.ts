import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { BoardProfile } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { postPrefs } from '../embed/messages.ts'

/** Takes choices over into the coach's profile; inside the planner that keeps them. */
export function changeProfile(changes: Partial<BoardProfile>): void {
  Object.assign(session.profile, changes)
  void boardStore.set('profile', session.profile)
  if (session.embed) postPrefs()
  bumpRev()
}
