import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { sleep } from '../../core/base/pace.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getExerciseStore, loadExercises } from '../../core/exercises/exercise-store.ts'
import { getFolderStore, loadFolders } from '../../core/folders/folder-store.ts'
import type { AppContext } from '../../core/profile/context.ts'
import { editorLeaveHook } from '../../core/profile/editor-handover.ts'
import type { EditorOpening } from '../../core/profile/editor-opening.ts'
import type { ProfilePrefs } from '../../core/profile/profile.ts'
import { getSessionStore, loadSessions } from '../../core/sessions/session-store.ts'

/** What an editor takes from the app when it opens. It goes on saving in `tree`, whichever profile is shown later. */
export interface EditorHost {
  readonly store: CloudStore
  readonly tree: string
  /** A guest may only read. */
  readonly readOnly: boolean
  readonly prefs: ProfilePrefs | undefined
  /** The id of an administrator who works on a coach's data; else empty. */
  readonly by?: string
  readonly go: AppContext['go']
  /** The session editor updates its `spot`: when the team is renamed, and when a first save has replaced another session. */
  opening: EditorOpening
}

const LISTS_MS = 8000

/** Loads the lists that an editor needs. The editor opens without a list that can't be read or takes too long. */
export async function loadMissingLists({ store, tree }: EditorHost): Promise<void> {
  const lists = Promise.allSettled([
    getSessionStore().loaded || loadSessions(store, tree),
    getFolderStore().loaded || loadFolders(store, tree),
  ])
  await Promise.race([lists, sleep(LISTS_MS)])
}

/** Loads the library. Only saving needs it: don't call this earlier, as its pictures take long to reach a new device. */
export async function loadMissingExercises(store: CloudStore, tree: string): Promise<void> {
  if (!getExerciseStore().loaded) await loadExercises(store, tree).catch(() => {})
}

/** Returns to the view that the editor was opened from, and then goes on to where the coach wanted to go, if anywhere. */
export function leaveEditor({ go, opening: { from } }: Pick<EditorHost, 'go' | 'opening'>): void {
  const { dest } = editorLeaveHook
  dropDestination()
  // The calendar then shows the same date as before, not today.
  patchCalendarStore({ keepCd: from === 'cal' })
  // Some destinations only open a dialog or the lock screen: the editor must not stay open below them.
  go(from)
  dest?.()
}

/** Forgets where the coach wanted to go: the editor stays open after all. */
export function dropDestination(): void {
  editorLeaveHook.dest = undefined
}
