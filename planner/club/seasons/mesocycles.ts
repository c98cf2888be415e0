import { counted } from '../../core/base/text.ts'
import { MAX_MESOCYCLES } from '../../core/teams/team-model.ts'
import { addDays, DAY_LETTERS, formatDayMonth, isIsoDate } from '../../core/time/dates.ts'
import {
  type Mesocycle,
  type Season,
  seasonPhaseDates,
  seasonPhases,
  seasonStartYear,
  type TimetableSlot,
} from '../../core/time/seasons.ts'
import type { DraftTeam } from '../base/club-draft.ts'
import { clampDate, mesocycleName, newMesocycle } from '../base/season-rules.ts'
import { clearMessage } from './team-editing.ts'
import { seasonSlots, slotsOf } from './timetable.ts'

const NEW_MESOCYCLE_DAYS = 28
const MOST_OVERLAP_NOTES = 3

/** Adds a mesocycle for the four weeks after the last one, or without dates if there is none, and opens its form. */
export function addMesocycle(team: DraftTeam): void {
  if (team.ms.length >= MAX_MESOCYCLES) return
  const ends = team.ms.map(({ b }) => b).filter(isIsoDate)
  const latest = ends.sort().at(-1)
  const after = (days: number) => (latest ? clampDate(team, addDays(latest, days)) : '')
  team.sh = team.ms.push({ ...newMesocycle(team), a: after(1), b: after(NEW_MESOCYCLE_DAYS) }) - 1
  clearMessage(team, /mesociclo|fecha/i)
}

export function hasDates({ a, b }: Mesocycle): boolean {
  return !!a && !!b
}

export function byStart(cycles: readonly Mesocycle[]): Mesocycle[] {
  return cycles.toSorted((one, other) => one.a.localeCompare(other.a))
}

export function proposedNames({ ms }: Season, cycle: Mesocycle): string[] {
  return seasonPhases.filter(phase => !ms.some(({ id, n }) => id !== cycle.id && n === phase))
}

/** Names a mesocycle after a phase of the season. If it has no dates, it takes the phase's, too. */
export function takePhase(team: Season, cycle: Mesocycle, phase: string): void {
  cycle.n = phase
  if (cycle.a || cycle.b) return
  const [first, last] = seasonPhaseDates(phase, seasonStartYear(team.t))
  cycle.a = clampDate(team, first)
  cycle.b = clampDate(team, last)
}

/** What keeps a mesocycle from being accepted, or an empty text. */
export function validateMesocycle({ ta, tb }: Season, { n, a, b }: Mesocycle): string {
  if (!n.trim()) return 'Escribe el nombre del mesociclo.'
  if (!a || !b) return 'Elige las fechas «Desde» y «Hasta».'
  if (b < a) return 'La fecha final debe ser posterior a la inicial.'
  return a < ta || b > tb ? `Queda fuera de la temporada (${formatDayMonth(ta)}–${formatDayMonth(tb)}).` : ''
}

export function overlapNotes({ ms }: Season): string[] {
  const cycles = byStart(ms.filter(cycle => hasDates(cycle) && cycle.a <= cycle.b))
  const notes = cycles.flatMap((earlier, i) =>
    cycles
      .slice(i + 1)
      .filter(later => later.a <= earlier.b)
      .map(later => {
        const [x, y] = [earlier, later].map(mesocycleName)
        const until = [earlier.b, later.b].sort()[0]!
        return `«${x}» y «${y}» coinciden del ${formatDayMonth(later.a)} al ${formatDayMonth(until)}. Esos días el calendario lleva el color y la semana de «${y}», que empieza más tarde.`
      }),
  )
  return notes.slice(0, MOST_OVERLAP_NOTES)
}

/** A note that names the mesocycles reaching beyond the season; empty if there are none. */
export function outsideNote({ ta, tb, ms }: Season): string {
  const outside = ms.filter(cycle => hasDates(cycle) && (cycle.a < ta || cycle.b > tb))
  if (!outside.length) return ''
  const names = outside.map(cycle => `«${mesocycleName(cycle)}»`).join(', ')
  const subject = outside.length === 1 ? `El mesociclo ${names} queda` : `Los mesociclos ${names} quedan`
  return `${subject} fuera de la temporada. Ajusta sus fechas en «Mesociclos».`
}

export function ownSlotsText(team: Season, cycle: Mesocycle): string {
  const { length } = slotsOf(team, cycle)
  return length ? counted(length, 'sesión propia', 'sesiones propias') : 'sin sesiones propias'
}

/** "2 sesiones propias · L X 18:00 · V 17:30" */
export function slotsSummary(team: Season, cycle: Mesocycle): string {
  const slots = cycle.gen ? seasonSlots(team) : slotsOf(team, cycle)
  if (!slots.length)
    return cycle.gen ? '«Toda la temporada» todavía no tiene sesiones' : 'Sin sesiones propias'
  const count = cycle.gen
    ? `${counted(slots.length, 'sesión', 'sesiones')} de toda la temporada`
    : ownSlotsText(team, cycle)
  const short = ({ d, a }: TimetableSlot) => [...d.map(day => DAY_LETTERS[day]), a].join(' ').trim()
  return [count, ...slots.slice(0, 2).map(short)].filter(Boolean).join(' · ')
}

/** Whether going back to the whole season's slots loses anything: exact copies of them are no loss. */
export function hasOtherSlots(team: Season, cycle: Mesocycle): boolean {
  const own = slotsOf(team, cycle)
  const content = (slots: TimetableSlot[]) =>
    slots.map(({ d, a, b, c }) => JSON.stringify([d, a, b, c])).sort()
  const areCopies =
    own.every(({ m }) => m.length === 1) && `${content(own)}` === `${content(seasonSlots(team))}`
  return own.length > 0 && !areCopies
}
