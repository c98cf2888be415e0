import { OFFLINE_NO_DATA_MSG } from '../../core/cloud/cloud-error.ts'
import type { Unread } from '../../core/cloud/store.ts'
import { useExerciseStore } from '../../core/exercises/exercise-store.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'

/** Stands for what this device has never heard of. */
export function unreadText(isUnread: Unread): string {
  return isUnread === 'arriving' ? 'Descargando…' : OFFLINE_NO_DATA_MSG
}

/** The same in place of "there is none", where sessions and exercises count; nothing once the device knows them. */
export function useUnreadText(): string | undefined {
  const sessions = useSessionStore(state => state.isUnread)
  const exercises = useExerciseStore(state => state.isUnread)
  const isUnread = sessions || exercises
  return isUnread ? unreadText(isUnread) : undefined
}
