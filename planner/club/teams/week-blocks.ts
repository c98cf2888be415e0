import { minutesOf } from '../../core/time/dates.ts'
import type { Season } from '../../core/time/seasons.ts'
import { type SlotOnDate, slotsToday } from '../base/season-rules.ts'

type NamedSeason = Season & { readonly n: string }

/** One session of the week. */
export interface WeekBlock<T> {
  readonly team: T
  readonly slot: SlotOnDate
  /** The other team that has the field at that time. */
  readonly clash: string | undefined
}

/** For each weekday, the sessions of today's timetable in the order of their starts. Those without a start come last. */
export function weekBlocks<T extends NamedSeason>(teams: readonly T[]): WeekBlock<T>[][] {
  const slots = teams.flatMap(team => slotsToday(team).map(slot => ({ team, slot })))
  return Array.from({ length: 7 }, (_, day) =>
    findSlotClashes(slots.filter(({ slot }) => slot.d.includes(day))).sort((one, other) =>
      (one.slot.a || '99').localeCompare(other.slot.a || '99'),
    ),
  )
}

/** Finds, for each session of a day, the team that has the same field at that time; of several, the last one. */
function findSlotClashes<T extends NamedSeason>(sessions: { team: T; slot: SlotOnDate }[]): WeekBlock<T>[] {
  const bookings = sessions.map(({ team, slot }) => {
    // Without a start, a session never clashes: no comparison with NaN is true.
    const start = minutesOf(slot.a) ?? Number.NaN
    // Without an end, or with one at midnight, a session occupies the field only for its first minute.
    return { team, slot, start, end: minutesOf(slot.b) || start + 1 }
  })
  return bookings.map(({ team, slot, start, end }) => {
    const rival = bookings.findLast(
      other =>
        slot.c && other.slot.c === slot.c && other.team !== team && start < other.end && other.start < end,
    )
    return { team, slot, clash: rival?.team.n }
  })
}
