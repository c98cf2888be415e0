import type { CloudStore } from '../cloud/store.ts'
import { calendarStore } from './calendar-store.ts'

/** What teams set out to do, and notes; each a document `wk/<key>` of the profile's tree. */

/**
 * A team's goal of a week lies under its name and that Monday. "om|" before the name and the first of a month is the
 * goal of the month, "dn|" and a date the note of a day.
 */
export function goalKey(first: string, date: string): string {
  // Characters that the id of a document can't hold.
  return `${first}|${date}`.replace(/[/.#$[\]]/g, '_')
}

/** Reads the shown profile's goals; without an answer those that are known stay. */
export function loadWeekGoals(store: CloudStore, tree: string): Promise<void> {
  return calendarStore.load(tree, store).catch(() => {})
}

export async function saveWeekGoal(
  store: CloudStore,
  tree: string,
  key: string,
  goal: string,
): Promise<void> {
  calendarStore.show(tree, ({ wk }) => ({ wk: new Map(wk).set(key, goal) }))
  await store.doc(`${tree}/wk/${key}`).set({ goal })
}
