import { newId } from '../../core/base/ids.ts'
import { MAX_SLOTS, mesocycleColors, normalizeTeamSeason } from '../../core/teams/team-model.ts'
import { formatDayMonth, isIsoDate, shiftYearsSameWeekday, todayIso } from '../../core/time/dates.ts'
import {
  type Mesocycle,
  mesocyclesAt,
  type Season,
  seasonBounds,
  seasonLabel,
  seasonStartYear,
  type TimetableSlot,
} from '../../core/time/seasons.ts'
import { type TimeSide, withTime } from './times.ts'

/**
 * The rules of a team's season. Slots without a mesocycle are the whole season's timetable; those that name
 * mesocycles belong to them alone. Functions that change a team write into the given object: pass a copy.
 */

/** A slot that applies on a date, with its index among all slots of the team, by which the calendar identifies it. */
export type SlotOnDate = TimetableSlot & { _j: number }

type SeasonTeam = Season & { readonly off?: readonly string[] }
type TeamWithMessage = Season & { n: string; err?: string | undefined }

/** The slots of the timetable that is in force on a date, also those for other weekdays; none on a day off. */
export function slotsOnDate(team: SeasonTeam | undefined, date: string): SlotOnDate[] {
  return team?.off?.includes(date) ? [] : seasonSlotsOn(team, date)
}

/** Like `slotsOnDate`, but days off have their slots, too. */
export function seasonSlotsOn(team: Season | undefined, date: string): SlotOnDate[] {
  if (!team || clampDate(team, date) !== date) return []
  const cycles = mesocyclesAt(team, date)
  const isGeneral = !cycles.length || cycles.some(cycle => cycle.gen)
  const applies = ({ m }: TimetableSlot) => (m.length ? cycles.some(({ id }) => m.includes(id)) : isGeneral)
  const slots: SlotOnDate[] = []
  // The calendar calls this for every team and day of a month: only the slots that apply are copied.
  team.s.forEach((slot, _j) => {
    if (applies(slot)) slots.push({ ...slot, _j })
  })
  return slots
}

/** Today, or the day of the season nearest to it. */
export function seasonToday(team: Season | undefined): string {
  const today = todayIso()
  return team ? clampDate(team, today) : today
}

export function slotsToday(team: Season): SlotOnDate[] {
  return seasonSlotsOn(team, seasonToday(team))
}

/** Why a team can't be saved as it is, or an empty text. */
export function validateTeam(team: Season & { readonly n: string }): string {
  const { ta, tb, s, ms } = team
  if (!team.n.trim()) return 'Escribe el nombre del equipo.'
  if (!isIsoDate(ta) || !isIsoDate(tb)) return 'Indica el inicio y el final de la temporada.'
  if (tb < ta) return 'El final de la temporada debe ser posterior al inicio.'
  if (s.some(({ a, b }) => a && b && b <= a)) return 'La hora de fin debe ser posterior a la de inicio.'
  if (ms.some(({ n, a, b }) => !n.trim() || !a || !b))
    return 'Completa el nombre y las fechas de cada mesociclo.'
  if (ms.some(({ a, b }) => b < a)) return 'En un mesociclo, la fecha final debe ser posterior a la inicial.'
  const outside = ms.find(({ a, b }) => a < ta || b > tb)
  if (!outside) return ''
  return `El mesociclo «${outside.n}» queda fuera de la temporada (${formatDayMonth(ta)}–${formatDayMonth(tb)}). Ajusta sus fechas.`
}

export function nextSeasonLabel(label: string): string {
  return seasonLabel(seasonStartYear(label) + 1)
}

/** What a new season takes over: timetable and mesocycles, the general timetable alone, or nothing. */
export type SeasonCopy = 'all' | 'days' | 'blank'

export function nextSeasonContent(team: Season, label: string, mode: SeasonCopy): Season {
  const [ta, tb] = seasonBounds(label)
  const old = normalizeTeamSeason(team)
  const next: Season = { t: label, ta, tb, s: [], ms: [] }
  if (mode === 'blank') return next
  if (mode === 'days')
    return { ...next, s: old.s.filter(slot => !slot.m.length).map(slot => copySlot(slot, [])) }

  const years = seasonStartYear(label) - seasonStartYear(old.t)
  const moved = (date: string) => clampDate(next, shiftYearsSameWeekday(date, years))
  const newIds = new Map<string, string>()
  for (const cycle of old.ms) {
    const [a, b] = [moved(cycle.a), moved(cycle.b)]
    if (b < a) continue
    // The index keeps apart ids that are made in the same millisecond.
    const id = newMesocycleId() + next.ms.length
    newIds.set(cycle.id, id)
    next.ms.push({ ...cycle, id, a, b })
  }
  for (const slot of old.s) {
    const m = slot.m.flatMap(id => newIds.get(id) ?? [])
    // A slot is left out if all its mesocycles were.
    if (m.length || !slot.m.length) next.s.push(copySlot(slot, m))
  }
  return next
}

function newMesocycleId(): string {
  return newId('m')
}

/** The new mesocycle has no name and dates yet. It gets the next colour and uses the whole season's slots. */
export function newMesocycle({ ms }: Season): Mesocycle {
  const c = mesocycleColors[ms.length % mesocycleColors.length]!
  return { id: newMesocycleId(), n: '', a: '', b: '', c, gen: true }
}

export function mesocycleName({ n }: Pick<Mesocycle, 'n'>): string {
  return n.trim() || 'Sin nombre'
}

/** Sets a slot's start or end; a new start keeps the slot's length. */
export function setSlotTime(team: TeamWithMessage, slot: TimetableSlot, side: TimeSide, time: string): void {
  Object.assign(slot, withTime(slot, side, time))
  // Removes a message about a start or an end: the new time may have settled it.
  if (team.err?.includes('hora')) team.err = undefined
}

/**
 * Gives a mesocycle its own copies of the whole season's slots, and returns the copy of each slot.
 * Changes nothing, and returns nothing, if the team would have more than `MAX_SLOTS`.
 */
export function ownSlotsFromSeason(
  team: Season,
  cycle: Mesocycle,
): Map<TimetableSlot, TimetableSlot> | undefined {
  const copies = new Map(
    team.s.filter(slot => !slot.m.length).map(slot => [slot, copySlot(slot, [cycle.id])] as const),
  )
  if (team.s.length + copies.size > MAX_SLOTS) return undefined
  delete cycle.gen
  team.s.push(...copies.values())
  return copies
}

/** The mesocycle goes back to the whole season's slots and loses its own. */
export function takeSeasonSlots(team: Season, cycle: Mesocycle): void {
  cycle.gen = true
  dropSlotsOf(team, cycle)
}

export function deleteMesocycle(team: Season, cycle: Mesocycle): void {
  team.ms = team.ms.filter(({ id }) => id !== cycle.id)
  dropSlotsOf(team, cycle)
}

/** Slots shared with other mesocycles stay theirs. */
function dropSlotsOf(team: Season, { id }: Mesocycle): void {
  team.s = team.s.filter(slot => slot.m.some(other => other !== id) || !slot.m.length)
  for (const slot of team.s) slot.m = slot.m.filter(other => other !== id)
}

function copySlot(slot: TimetableSlot, m: string[]): TimetableSlot {
  return { ...slot, d: [...slot.d], m }
}

/** The day of the season that is nearest to `date`. A season without a start or an end is open on that side. */
export function clampDate({ ta, tb }: Season, date: string): string {
  if (ta && date < ta) return ta
  return tb && date > tb ? tb : date
}
