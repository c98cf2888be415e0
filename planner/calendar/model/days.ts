import { type SlotOnDate, slotsOnDate } from '../../club/base/season-rules.ts'
import { durationOf, type Times } from '../../club/base/times.ts'
import { groupBy } from '../../core/base/group-by.ts'
import type { CalendarPlace } from '../../core/sessions/session-store.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { addDays, minutesOf, weekdayIndex } from '../../core/time/dates.ts'
import { teamNameKey } from '../../core/time/seasons.ts'
import type { CalendarSession } from './placed-sessions.ts'

/** One slot of a team's timetable on one date. */
export interface DaySlot {
  readonly q: Team
  /** The slot as the team's timetable has it, and its index there. */
  readonly x: SlotOnDate
  readonly j: number
  readonly iso: string
  /** The sessions placed on it. If there is any, the slot is prepared. */
  readonly tr: CalendarSession[]
}

export interface DayContent {
  /** Sorted by their start. */
  readonly s: readonly DaySlot[]
  /** Loose sessions: those that have no slot. */
  readonly r: readonly CalendarSession[]
}

export function dayContent(
  teams: readonly Team[],
  placed: readonly CalendarSession[],
  date: string,
): DayContent {
  const slots = daySlots(teams, date)
  const loose: CalendarSession[] = []
  const slotsByTeam = placed.length ? groupBy(slots, slot => teamNameKey(slot.q.n)) : undefined
  for (const session of placed) {
    const slot = slotOf(session, slotsByTeam?.get(teamNameKey(session.team)))
    ;(slot?.tr ?? loose).push(session)
  }
  // Sorted again, since sessions may have changed the hours of their slots.
  return { s: slots.sort(byStart), r: loose }
}

/** The slot of its team and day that a session fills: the one with index `sj`, else the first. An `extra` one fills none. */
export function slotOf<Slot extends { readonly j: number }>(
  { sj, extra }: Pick<CalendarPlace, 'sj' | 'extra'>,
  slots: readonly Slot[] = [],
): Slot | undefined {
  return extra ? undefined : (slots.find(({ j }) => j === sj) ?? slots[0])
}

function daySlots(teams: readonly Team[], iso: string): DaySlot[] {
  const weekday = weekdayIndex(iso)
  const slots = teams.flatMap(q =>
    slotsOnDate(q, iso)
      .filter(x => x.d.includes(weekday))
      .map(x => ({ q, x, j: x._j, iso, tr: [] })),
  )
  return slots.sort(byStart)
}

/** Times (HH:MM) are sorted as text; slots without one come first. */
function byStart(...slots: [DaySlot, DaySlot]): number {
  const [one = '', other = ''] = slots.map(slot => whenAndWhere(slot).a)
  return one === other ? 0 : one < other ? -1 : 1
}

export function isPrepared(slot: DaySlot): boolean {
  return slot.tr.length > 0
}

/** When and where a slot takes place. If it has just one session, that one's hour and field replace the timetable's. */
export function whenAndWhere({ x, tr: [session, second] }: DaySlot): Times & { readonly c: string } {
  const { ts, te = '', fc } = (!second && session) || {}
  return { ...(ts ? { a: ts, b: te } : { a: x.a, b: x.b }), c: fc || x.c }
}

/** A session with a start of its own, but no end, lasts as long as its slot in the timetable. */
export function slotMinutes(slot: DaySlot): number {
  return durationOf(whenAndWhere(slot)) || durationOf(slot.x)
}

/** Slots and loose sessions by their start: a slot without one comes first, a session without one last. */
export function dayTimeline({ s, r }: DayContent): (DaySlot | CalendarSession)[] {
  const startOf = (row: DaySlot | CalendarSession) =>
    isSlot(row) ? (minutesOf(whenAndWhere(row).a) ?? 0) : (minutesOf(row.ts) ?? 24 * 60)
  return [...s, ...r].sort((one, other) => startOf(one) - startOf(other))
}

export function isSlot(row: DaySlot | CalendarSession): row is DaySlot {
  return !('tid' in row)
}

/** Identifies a slot among those of its day. */
export function slotKey({ q, j }: DaySlot): string {
  return `${q.id}-${j}`
}

const DAYS_LOOKED_AHEAD = 200

/** The next slot that has no session and has not begun yet; `now` is in minutes since midnight. */
export function nextUnpreparedSlot(
  day: (date: string) => DayContent,
  today: string,
  now: number,
): DaySlot | undefined {
  const hasBegun = ({ iso, x }: DaySlot) => iso === today && (minutesOf(x.a) ?? now) < now
  for (let days = 0; days < DAYS_LOOKED_AHEAD; days++) {
    const found = day(addDays(today, days)).s.find(slot => !isPrepared(slot) && !hasBegun(slot))
    if (found) return found
  }
}
