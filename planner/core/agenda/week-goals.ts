import { idText } from '../base/text.ts'
import type { CloudStore } from '../cloud/store.ts'
import { updateShown } from '../cloud/update-doc.ts'
import { mergeLines } from '../trees/list-changes.ts'
import { calendarStore, noteText } from './calendar-store.ts'

/** The teams' goals for weeks and months, and the notes of days. Each is a document `wk/<key>` of the profile's tree. */

/**
 * The key of a team's goal for a week: `first` is the team's name, `date` the Monday. For a month's goal, "om|" stands
 * before the name, and `date` is the first of the month. For the note of a day, "dn|" stands before the name.
 */
export function goalKey(first: string, date: string): string {
  return idText(`${first}|${date}`)
}

/** The parts of a key. `name` is the team's, with "_" for each character that an id can't hold. */
export function parseGoalKey(key: string): { kind: string; name: string; date: string } | undefined {
  const [, kind = '', name = '', date = ''] = /^(om\||dn\||)(.*)\|(\d{4}-\d\d-\d\d)$/.exec(key) ?? []
  return date ? { kind, name, date } : undefined
}

/** Whether a key is that of a team's goal or note. */
export function isNoteOf(key: string, team: string): boolean {
  const note = parseGoalKey(key)
  return !!note && goalKey(note.kind + team, note.date) === key
}

/** Reads the goals and notes of the shown profile. If that fails, those already read stay. */
export function loadWeekGoals(store: CloudStore, tree: string): Promise<void> {
  return calendarStore.load(tree, store).catch(() => {})
}

/** Saves a goal or note that was changed from `seen` to `goal`. Lines that another device has added meanwhile stay. */
export async function saveWeekGoal(
  store: CloudStore,
  tree: string,
  key: string,
  goal: string,
  seen = '',
): Promise<void> {
  const show = (note?: { goal: string }, written?: Promise<unknown>) =>
    calendarStore.show(tree, ({ wk }) => ({ wk: new Map(wk).set(key, note?.goal ?? '') }), written)
  const edited = { seen: { goal: seen }, made: { goal }, show, isNew: !seen }
  await updateShown(store, `${tree}/wk/${key}`, edited, stored => ({
    goal: mergeLines(noteText(stored), seen, goal),
  }))
}
