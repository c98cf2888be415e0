import { type BoardSession, session } from '../model/session.ts'
import { uiStore } from '../model/ui-store.ts'

/**
 * One value of the session, or of the board: the calling screen renders again when it differs, not at
 * every step of a drag.
 */
export function useSession<T extends string | number | boolean | null | undefined>(
  read: (state: BoardSession) => T,
): T {
  return uiStore(() => read(session))
}
