import { isoDate } from '../../core/time/dates.ts'
import { addMonthsToDay, dayNumber, dayToIso } from '../../core/time/day-numbers.ts'

/** Dates as they are typed, dd/mm/yyyy. */

/** The date that a text names; empty for one that is incomplete, doesn't exist or has an unlikely year. */
export function parseDmy(text: string): string {
  const [, day, month, year] = /^(\d\d)\/(\d\d)\/(\d{4})$/.exec(text) ?? []
  const date = `${year}-${month}-${day}`
  const real = isoDate(new Date(Number(year), Number(month) - 1, Number(day))) === date
  return real && Number(year) >= 1900 && Number(year) < 3000 ? date : ''
}

/**
 * Adds the slashes with the last digit, so that one needs to type digits only. Some phone keyboards don't notice what a
 * page adds, and would put the next digit before the last one. Slashes that are there already stay.
 */
export function maskDmy(text: string): string {
  const digits = text.replace(/\D/g, '').slice(0, 8)
  const date = [digits.slice(0, 2), digits.slice(2, 4), digits.slice(4)].filter(Boolean).join('/')
  return digits.length === 8 || text.startsWith(date) ? date : digits
}

/** The month (YYYY-MM) so many months later. */
export function stepMonth(month: string, months: number): string {
  return dayToIso(addMonthsToDay(dayNumber(`${month}-01`), months)).slice(0, 7)
}
