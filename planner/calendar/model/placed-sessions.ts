import type { CalendarPlace, SavedSession } from '../../core/sessions/session-store.ts'
import { isIsoDate } from '../../core/time/dates.ts'

/** A placement with the summary of its session. `id` is the placement's, `tid` the session's. */
export type CalendarSession = Omit<SavedSession, keyof CalendarPlace> &
  CalendarPlace & { readonly ses: string; readonly mes: string }

/** The placements to show: those with a valid date and an existing session, unless their team is hidden. */
export function joinPlacedSessions(
  saved: readonly SavedSession[],
  places: readonly CalendarPlace[],
  hiddenTeams: readonly string[],
): CalendarSession[] {
  const sessions = new Map(saved.map(session => [session.id, session]))
  return places.flatMap(({ id, tid, date, team, ses = '', mes = '', extra, ts, te, sj, fc }) => {
    const session = sessions.get(tid)
    if (!session || session.delAt || !isIsoDate(date) || (team && hiddenTeams.includes(team))) return []
    return { ...session, id, tid, date, team, ses, mes, extra, ts, te, sj, fc }
  })
}

export function sessionName(session: { readonly name: string } | undefined): string {
  return session?.name || 'Entrenamiento'
}
