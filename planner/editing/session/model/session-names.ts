import { uniqueName } from '../../../core/base/text.ts'
import { getSessionStore } from '../../../core/sessions/session-store.ts'
import { formatDateDMY, todayIso } from '../../../core/time/dates.ts'
import type { SessionEditorState } from './session-state.ts'

/** The name of a session without a title: the one that it was saved with, else one with today's date. */
export function defaultSessionName(cur: string): string {
  const saved = getSessionStore().saved.find(session => session.id === cur)
  return saved?.name || `Entrenamiento ${formatDateDMY(todayIso())}`
}

/**
 * The title to save, which no other session has. An empty one stays empty if its default name is free. The session may be
 * saved under another id than its present one, `cur`: a new session has none yet, and a copy gets a new one.
 */
export function uniqueSessionTitle({ title, cur }: SessionEditorState, savedAs: string): string {
  const name = title.trim() || defaultSessionName(cur)
  const unique = uniqueName(name, getSessionStore().saved, savedAs)
  return unique === name ? title.trim() : unique
}
