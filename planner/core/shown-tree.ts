import { calendarStore } from './agenda/calendar-store.ts'
import type { CloudStore } from './cloud/store.ts'
import { exerciseStore, getExerciseStore } from './exercises/exercise-store.ts'
import { folderStore, getFolderStore } from './folders/folder-store.ts'
import { getSessionStore, sessionStore } from './sessions/session-store.ts'
import { readTeamStore } from './teams/team-store.ts'

/** The lists of the shown profile, by where they lie below its tree. */
export const listStores = {
  cal: sessionStore,
  wk: calendarStore,
  saved: sessionStore,
  ex: exerciseStore,
  'opts/lists': folderStore,
}

const lists = [...new Set(Object.values(listStores))]

/**
 * Goes over to the data of a profile (none: an empty text): all lists are empty at once and until they are read.
 * To be called at every entry of a profile, also when the data stay the same: a guest's marks may lie over them.
 */
export function showTree(tree: string): void {
  for (const list of lists) {
    list.open('')
    list.open(tree)
  }
}

/** Empties the stores as at the start, for the next profile; only how this device shows the lists stays. */
export function resetListStores(): void {
  showTree('')
  sessionStore.setState({ ...sessionStore.getInitialState(), trv: getSessionStore().trv })
  exerciseStore.setState({ ...exerciseStore.getInitialState(), xv: getExerciseStore().xv })
  folderStore.setState({ ...folderStore.getInitialState(), fcol: getFolderStore().fcol })
  calendarStore.setState(calendarStore.getInitialState())
}

/** Reads the shown profile's lists again. What can't be read stays as it is. */
export async function reloadLists(store: CloudStore): Promise<void> {
  // The library comes last, and the notes only once somebody opens the calendar.
  const isDue = (list: (typeof lists)[number]) => list !== calendarStore && list !== exerciseStore
  const read = lists.filter(list => isDue(list) || list.getState().loaded)
  await Promise.allSettled(read.map(list => list.refresh(list.getState().tree, store)))
  // Only now: teams have their folders and days updated once they are read, which must not go by old lists.
  await readTeamStore().catch(() => {})
}
