import { type SlotOnDate, seasonSlotsOn } from '../../club/base/season-rules.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getSessionStore, savePlace } from '../../core/sessions/session-store.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { weekdayIndex } from '../../core/time/dates.ts'
import { type Season, type TimetableSlot, teamNameKey } from '../../core/time/seasons.ts'

/**
 * Sessions know their slot by its index in the team's timetable. After a change of the timetable, this gives them the new
 * index. Their places on the calendar may name the team as in `before` or as in `after`.
 */
export async function followTimetables(
  store: CloudStore,
  tree: string,
  before: readonly ListedTeam[],
  after: readonly ListedTeam[],
): Promise<void> {
  const moved = getSessionStore().places.flatMap(place => {
    const owner = [...before, ...after].find(({ n }) => teamNameKey(n) === teamNameKey(place.team))
    const was = before.find(({ id }) => id === owner?.id)
    const is = after.find(({ id }) => id === owner?.id)
    if (!was || !is || place.extra) return []
    const sj = slotAfter(was, is, place.date, place.sj)
    return sj === place.sj ? [] : { ...place, sj }
  })
  await Promise.all(moved.map(place => savePlace(store, tree, place)))
}

/**
 * The index of a session's slot after a change of the timetable: that of the slot with the same hours and field, else of the
 * next free one. If none is free, this is an index that no slot has: the next change that brings a free slot corrects it.
 * `undefined` stands for the day's first slot. If that one is no longer the first, its index is returned.
 */
export function slotAfter(
  was: Season,
  is: Season,
  date: string,
  slot: number | undefined,
): number | undefined {
  const old = slotsOf(was, date)
  const now = slotsOf(is, date)
  if (slot === undefined) {
    const first = old[0] && now[0] && slotAfter(was, is, date, old[0]._j)
    return first === now[0]?._j ? undefined : first
  }
  const freeSlots = [...now]
  const isSlot = ({ _j }: SlotOnDate) => _j === slot
  const take = (isMeant: (slot: TimetableSlot) => boolean) => {
    const index = freeSlots.findIndex(isMeant)
    return index < 0 ? undefined : freeSlots.splice(index, 1)[0]!._j
  }
  // Slots with the same hours and field belong together. Each of the other old slots gets the next free one.
  const found = new Map(old.map(({ _j, a, b, c }) => [_j, take(x => x.a === a && x.b === b && x.c === c)]))
  for (const { _j } of old)
    if (found.get(_j) === undefined)
      found.set(
        _j,
        take(() => true),
      )
  const free = freeSlots.find(isSlot) ?? freeSlots[0]
  return found.get(slot) ?? free?._j ?? (now.some(isSlot) ? is.s.length : slot)
}

/** A date's slots, the earliest first. Days off have their slots, too. */
export function slotsOf(season: Season, date: string): SlotOnDate[] {
  const slots = seasonSlotsOn(season, date).filter(({ d }) => d.includes(weekdayIndex(date)))
  return slots.sort((one, other) => one.a.localeCompare(other.a))
}
