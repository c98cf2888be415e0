import type { CalendarPlace } from '../../core/sessions/session-store.ts'
import type { TeamChain } from '../filing/chains.ts'

/** Where and when a list says that a session takes place. */
export interface SessionDates {
  /** Its team, or how many it has: "2 equipos". */
  readonly team: string
  readonly date: string
  /** Its days on the calendar, in order. */
  readonly days: readonly CalendarPlace[]
}

/**
 * What a list shows of a session's days: the next one or, if all are past, the last. `places` are these days; if they name
 * no team, that of the session's folders (`chain`) is taken.
 */
export function sessionDates(
  places: readonly CalendarPlace[],
  chain: TeamChain | undefined,
  today: string,
): SessionDates {
  const days = inOrder(places)
  const shown = nextOrLast(days, today)
  if (!shown) return { team: chain?.team ?? '', date: '', days }
  const [team = chain?.team ?? '', ...others] = teamsOf(days)
  return { team: others.length ? `${others.length + 1} equipos` : team, date: shown.date, days }
}

/** The same day as `sessionDates` gives, with the fields that previews and reports show. */
export function sessionShownPlace(
  places: readonly CalendarPlace[],
  chain: TeamChain | undefined,
  today: string,
): TeamChain & { readonly date: string } {
  const shown: Partial<CalendarPlace> = nextOrLast(inOrder(places), today) ?? chain ?? {}
  const { team, date = '', ses = '', mes = '' } = shown
  return { team: team || chain?.team || '', date, ses, mes }
}

export function teamsOf(places: readonly CalendarPlace[]): string[] {
  return [...new Set(places.map(place => place.team))].filter(Boolean)
}

function inOrder(places: readonly CalendarPlace[]): CalendarPlace[] {
  return places.filter(place => place.date).sort((a, b) => Number(a.date > b.date) - Number(a.date < b.date))
}

function nextOrLast(days: readonly CalendarPlace[], today: string): CalendarPlace | undefined {
  return days.find(day => day.date >= today) ?? days.at(-1)
}
