import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import type { Unread } from '../../core/cloud/store.ts'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'

/** Shown in place of data that this device has never read. */
export function unreadText(isUnread: Unread): string {
  return isUnread === 'arriving' ? 'Descargando…' : OFFLINE_NO_DATA_MSG
}

/** The text to show instead of "there are none" until the device has read the sessions and the exercises. */
export function useUnreadText(): string | undefined {
  const sessions = useSessionStore(state => state.isUnread)
  const exercises = useExerciseStore(state => state.isUnread)
  const isUnread = sessions || exercises
  return isUnread ? unreadText(isUnread) : undefined
}
