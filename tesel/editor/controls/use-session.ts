import { type BoardSession, session } from '../../model/session.ts'
import { uiStore } from '../../model/ui-store.ts'

/**
 * One value of the session, or of the board: the calling screen renders again when it differs, not at
 * every step of a drag.
 */
export function useSession<T extends string | number | boolean | null | undefined>(
  read: (state: BoardSession) => T,
): T {
  return uiStore(() => read(session))
}

/** Wraps a reader so that it gives its last value during a gesture, without working anything out. */
export function atRest<T>(read: () => T): () => T {
  let known: { value: T } | undefined
  return () => {
    if (!known || !(session.drag || session.pinch)) known = { value: read() }
    return known.value
  }
}
