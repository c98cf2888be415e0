import { calendarStore } from './agenda/calendar-store.ts'
import type { CloudStore } from './cloud/store.ts'
import { exerciseStore, getExerciseStore } from './exercises/exercise-store.ts'
import { folderStore, getFolderStore } from './folders/folder-store.ts'
import { getSessionStore, sessionStore } from './sessions/session-store.ts'
import { readTeamStore } from './teams/team-store.ts'

/** The stores with the lists of the shown profile, by the paths below its tree that they are read from. */
export const listStores = {
  cal: sessionStore,
  wk: calendarStore,
  saved: sessionStore,
  ex: exerciseStore,
  'opts/lists': folderStore,
}

const lists = [...new Set(Object.values(listStores))]

/**
 * Shows the data of another profile, or none for an empty text. All lists are empty until they have been read.
 * Call it whenever a profile is entered, even if the data stay the same: the lists may still show a guest's favourites.
 */
export function showTree(tree: string): void {
  for (const list of lists) {
    list.open('')
    list.open(tree)
  }
}

/** Resets the stores for the next profile, except the layout of the lists, and which rows of folders are folded. */
export function resetListStores(): void {
  showTree('')
  sessionStore.setState({ ...sessionStore.getInitialState(), trv: getSessionStore().trv })
  exerciseStore.setState({ ...exerciseStore.getInitialState(), xv: getExerciseStore().xv })
  folderStore.setState({ ...folderStore.getInitialState(), folded: getFolderStore().folded })
  calendarStore.setState(calendarStore.getInitialState())
}

/** Reads the shown profile's lists again. What can't be read stays as it is. */
export async function reloadLists(store: CloudStore): Promise<void> {
  // Exercises are loaded last, and notes once the calendar opens. Until then they aren't read here either.
  const isDue = (list: (typeof lists)[number]) => list !== calendarStore && list !== exerciseStore
  const read = lists.filter(list => isDue(list) || list.getState().loaded)
  await Promise.allSettled(read.map(list => list.refresh(list.getState().tree, store)))
  // Teams come last: once they are read, their folders and days are updated, which must not be based on old lists.
  await readTeamStore().catch(() => {})
}
