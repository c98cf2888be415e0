import { type BoardSession, session } from '../../model/session.ts'
import { uiStore } from '../../model/ui-store.ts'

/**
 * Reads one value of the session or of the board. The calling component renders again only when this value changes, not at
 * every step of a drag.
 */
export function useSession<T extends string | number | boolean | null | undefined>(
  read: (state: BoardSession) => T,
): T {
  return uiStore(() => read(session))
}

/** Returns a function like `read` which, during a gesture, gives the last value instead of computing a new one. */
export function atRest<T>(read: () => T): () => T {
  let last: { value: T } | undefined
  return () => {
    if (!last || !(session.drag || session.pinch)) last = { value: read() }
    return last.value
  }
}
