import { idText } from '../base/text.ts'
import { getSessionStore } from '../sessions/session-store.ts'
import { allTeams } from '../teams/team-store.ts'
import { getCalendarStore } from './calendar-store.ts'
import { parseGoalKey } from './week-goals.ts'

/** The team names that days and notes still have, although there is no such team any more. */
export function unknownTeams(): string[] {
  const known = new Set(allTeams().map(({ n }) => n))
  const knownInNotes = new Set([...known].map(idText))
  const onDays = getSessionStore().places.map(({ team }) => team)
  const inNotes = [...getCalendarStore().wk.keys()].map(key => parseGoalKey(key)?.name ?? '')
  const names = [
    ...onDays.filter(name => !known.has(name)),
    ...inNotes.filter(name => !knownInNotes.has(name)),
  ]
  return [...new Set(names)].filter(name => name.trim())
}
