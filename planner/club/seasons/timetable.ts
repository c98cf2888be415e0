import { MAX_SLOTS } from '../../core/teams/team-model.ts'
import { type Mesocycle, mesocyclesAt, type Season, type TimetableSlot } from '../../core/time/seasons.ts'
import type { DraftTeam } from '../base/club-draft.ts'
import { ownSlotsFromSeason, seasonToday } from '../base/season-rules.ts'

/**
 * A timetable's slots are edited in groups: one for each mesocycle, named by its id, and one for the whole season. They have
 * nothing to do with a coach's own teams, which are also called groups.
 */

export const WHOLE_SEASON = ''

const TOO_MANY_SLOTS = `Un equipo puede tener hasta ${MAX_SLOTS} sesiones en el horario.`

export function seasonSlots({ s }: Season): TimetableSlot[] {
  return s.filter(({ m }) => !m.length)
}

export function slotsOf({ s }: Season, { id }: Mesocycle): TimetableSlot[] {
  return s.filter(({ m }) => m.includes(id))
}

export interface SlotRow {
  readonly slot: TimetableSlot
  /** The slot's index among all slots of the team. */
  readonly index: number
  /** Identifies the row in its group. It stays the same when the slot is replaced by the mesocycle's own copy. */
  readonly key: number
}

export function groupRows(team: Season, cycle: Mesocycle | undefined): SlotRow[] {
  const own = cycle ? slotsOf(team, cycle) : []
  const shared = !cycle || cycle.gen ? seasonSlots(team) : []
  const row = (slot: TimetableSlot, key: number) => ({ slot, index: team.s.indexOf(slot), key })
  // The mesocycle's copies of the shared slots will stand behind its own slots: the keys are numbered in that order.
  return [...shared.map((slot, i) => row(slot, own.length + i)), ...own.map(row)]
}

/** The groups that apply today. */
export function currentGroups(team: Season): string[] {
  const ids = mesocyclesAt(team, seasonToday(team)).map(({ id }) => id)
  return ids.length ? ids : [WHOLE_SEASON]
}

/** The groups with a slot that does not end after its start. */
export function faultyGroups({ s }: Season): string[] {
  return s.filter(({ a, b }) => a && b && b <= a).flatMap(({ m }) => (m.length ? m : [WHOLE_SEASON]))
}

/**
 * Returns the slot that an edit in a group changes. A mesocycle that shows the whole season's slots first gets its own
 * copies of them. If the team would then have too many slots, returns nothing and leaves a message on the team.
 */
export function slotForEditing(team: DraftTeam, group: string, index: number): TimetableSlot | undefined {
  const slot = team.s[index]!
  const cycle = team.ms.find(({ id }) => id === group)
  return cycle?.gen && !slot.m.length ? takeOwnSlots(team, cycle)?.get(slot) : slot
}

/** Like `ownSlotsFromSeason`, but if the team would have too many slots, it also leaves a message on the team. */
export function takeOwnSlots(team: DraftTeam, cycle: Mesocycle): ReturnType<typeof ownSlotsFromSeason> {
  const copies = ownSlotsFromSeason(team, cycle)
  if (!copies) team.err = TOO_MANY_SLOTS
  return copies
}

export function addSlot(team: DraftTeam, group: string): void {
  const cycle = team.ms.find(({ id }) => id === group)
  if (cycle?.gen && !takeOwnSlots(team, cycle)) return
  if (team.s.length >= MAX_SLOTS) team.err = TOO_MANY_SLOTS
  else team.s.push({ d: [], a: '', b: '', c: '', m: cycle ? [group] : [] })
}

/** A slot that other mesocycles share stays theirs. */
export function removeSlot(team: Season, group: string, slot: TimetableSlot): void {
  if (slot.m.length > 1) slot.m = slot.m.filter(id => id !== group)
  else team.s = team.s.filter(other => other !== slot)
}

export function toggleWeekday(slot: TimetableSlot, day: number): void {
  slot.d = slot.d.includes(day) ? slot.d.filter(other => other !== day) : [...slot.d, day].sort()
}
