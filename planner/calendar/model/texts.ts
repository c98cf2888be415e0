import { capitalize, monthNames, weekdayIndex, weekdayNames } from '../../core/time/dates.ts'

export function dayOfMonth(date: string): number {
  return Number(date.slice(8))
}

export function monthName(date: string): string {
  return monthNames[Number(date.slice(5, 7)) - 1]!
}

function weekdayName(date: string): string {
  return weekdayNames[weekdayIndex(date)]!
}

/** "Jue" */
export function shortWeekday(date: string): string {
  return capitalize(weekdayName(date).slice(0, 3))
}

/** "16 abr" */
export function shortDayMonth(date: string): string {
  return `${dayOfMonth(date)} ${monthName(date).slice(0, 3)}`
}

/** "16 de abril" */
export function dayAndMonth(date: string): string {
  return `${dayOfMonth(date)} de ${monthName(date)}`
}

/** "jueves 16 de abril" */
export function weekdayAndDate(date: string): string {
  return `${weekdayName(date)} ${dayAndMonth(date)}`
}

/** The parts that aren't empty, with a middle dot between them. */
export function dotted(...parts: (string | false | 0 | undefined)[]): string {
  return parts.filter(Boolean).join(' · ')
}

/** "«Pretemporada», «1ª vuelta»" */
export function quoted(names: readonly string[]): string {
  return names.map(name => `«${name}»`).join(', ')
}
