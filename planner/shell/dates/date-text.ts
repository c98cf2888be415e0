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

/** Adds the slashes, so that one needs to type digits only. */
export function maskDmy(text: string): string {
  const digits = text.replace(/\D/g, '').slice(0, 8)
  if (digits.length > 4) return `${digits.slice(0, 2)}/${digits.slice(2, 4)}/${digits.slice(4)}`
  return digits.length > 2 ? `${digits.slice(0, 2)}/${digits.slice(2)}` : digits
}

/** The month (YYYY-MM) so many months later. */
export function stepMonth(month: string, months: number): string {
  return dayToIso(addMonthsToDay(dayNumber(`${month}-01`), months)).slice(0, 7)
}
