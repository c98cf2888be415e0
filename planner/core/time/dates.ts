import { clamp } from '../../../common/clamp.ts'
import { dayNumber, dayToIso } from './day-numbers.ts'

/**
 * Dates are texts YYYY-MM-DD: sorted as texts, they are in order of time. Times are texts HH:MM.
 * Weeks begin on Monday.
 */

export const monthNames = [
  'enero',
  'febrero',
  'marzo',
  'abril',
  'mayo',
  'junio',
  'julio',
  'agosto',
  'septiembre',
  'octubre',
  'noviembre',
  'diciembre',
] as const

export const weekdayNames = [
  'lunes',
  'martes',
  'miércoles',
  'jueves',
  'viernes',
  'sábado',
  'domingo',
] as const

/** "Ene", "Feb", … */
export const MONTH_ABBR: readonly string[] = monthNames.map(name => capitalize(name.slice(0, 3)))

/** "LUN", "MAR", … */
export const DAY_NAMES_SHORT: readonly string[] = weekdayNames.map(name => name.slice(0, 3).toUpperCase())

export const DAY_LETTERS = ['L', 'M', 'X', 'J', 'V', 'S', 'D'] as const

export function capitalize(text: string): string {
  return text.charAt(0).toUpperCase() + text.slice(1)
}

export function pad2(number: number): string {
  return String(number).padStart(2, '0')
}

export function isIsoDate(value: unknown): value is string {
  return typeof value === 'string' && /^\d{4}-\d\d-\d\d$/.test(value)
}

/** The day of a `Date` by the device's clock. */
export function isoDate(date: Date): string {
  return `${date.getFullYear()}-${pad2(date.getMonth() + 1)}-${pad2(date.getDate())}`
}

export function todayIso(): string {
  return isoDate(new Date())
}

/** The beginning of a day by the device's clock. */
export function parseIsoDate(date: string): Date {
  return new Date(Number(date.slice(0, 4)), Number(date.slice(5, 7)) - 1, Number(date.slice(8, 10)))
}

export function addDays(date: string, days: number): string {
  return dayToIso(dayNumber(date) + days)
}

/** 0 for Monday to 6 for Sunday. */
export function weekdayIndex(date: string): number {
  // Day 0 was a Thursday; days before it are negative.
  return (((dayNumber(date) + 3) % 7) + 7) % 7
}

export function weekStart(date: string): string {
  return addDays(date, -weekdayIndex(date))
}

/** The number of the date's week: week 1 is the one that holds the year's first Thursday. */
export function isoWeek(date: string): number {
  const thursday = addDays(weekStart(date), 3)
  const newYear = `${thursday.slice(0, 4)}-01-01`
  return 1 + Math.floor((dayNumber(thursday) - dayNumber(newYear)) / 7)
}

function isLeapYear(year: number): boolean {
  return (year % 4 === 0 && year % 100 !== 0) || year % 400 === 0
}

/** The same day of another year; a 29 February becomes the 28th where there is none. */
export function shiftYears(date: string, years: number): string {
  if (!date) return ''
  const year = Number(date.slice(0, 4)) + years
  const day = date.slice(5) === '02-29' && !isLeapYear(year) ? '02-28' : date.slice(5)
  return `${String(year).padStart(4, '0')}-${day}`
}

/** The same weekday in another year, as near as possible to the same date. */
export function shiftYearsSameWeekday(date: string, years: number): string {
  if (!date) return ''
  const shifted = shiftYears(date, years)
  const later = (weekdayIndex(date) - weekdayIndex(shifted) + 7) % 7
  return addDays(shifted, later > 3 ? later - 7 : later)
}

/** 05/03 */
export function formatDayMonth(date: string): string {
  return date && `${date.slice(8, 10)}/${date.slice(5, 7)}`
}

/** 05/03/2026, or an empty text if `date` isn't a whole date. */
export function formatDateDMY(date: string): string {
  const [year, month, day, ...more] = date.split('-')
  return day === undefined || more.length ? '' : `${day}/${month}/${year}`
}

/** "5 mar 2026" */
export function shortDateLabel(date: string): string {
  if (!date) return ''
  return `${Number(date.slice(8, 10))} ${monthNames[Number(date.slice(5, 7)) - 1]?.slice(0, 3)} ${date.slice(0, 4)}`
}

/** `shortDateLabel` for a day number. */
export function dayLabel(day: number): string {
  return shortDateLabel(dayToIso(day))
}

/** Minutes since midnight; nothing for a time that is not set. */
export function minutesOf(time: string | undefined): number | undefined {
  if (!time) return undefined
  const [hours, minutes] = time.split(':')
  return Number(hours) * 60 + Number(minutes)
}

/** The time so many minutes after midnight, kept within the day. */
export function minutesToHhmm(minutes: number): string {
  const kept = clamp(minutes, 0, 24 * 60 - 1)
  return `${pad2(Math.floor(kept / 60))}:${pad2(kept % 60)}`
}

/** "18:00–19:30", or the start alone. */
export function slotTimeText(slot: { readonly a?: string; readonly b?: string }): string {
  return slot.a && slot.b ? `${slot.a}–${slot.b}` : slot.a || ''
}

/** "1 h 30", "45 min" */
export function hourMinuteText(minutes: number): string {
  if (minutes < 60) return `${minutes} min`
  const rest = minutes % 60
  return `${Math.floor(minutes / 60)} h${rest ? ` ${rest}` : ''}`
}
