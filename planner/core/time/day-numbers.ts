/** Days as whole numbers from 1 January 1970: what sliders and timelines count in, free of clocks and zones. */

export const DAY_MS = 86_400_000

/** The shortest season that the season slider allows. */
export const MIN_SEASON_DAYS = 7

export function dayNumber(date: string): number {
  return Date.UTC(Number(date.slice(0, 4)), Number(date.slice(5, 7)) - 1, Number(date.slice(8, 10))) / DAY_MS
}

export function dayToIso(day: number): string {
  return new Date(day * DAY_MS).toISOString().slice(0, 10)
}

/** The first day of the month that lies `months` after the month of `day`. */
export function addMonthsToDay(day: number, months: number): number {
  const date = new Date(day * DAY_MS)
  return Date.UTC(date.getUTCFullYear(), date.getUTCMonth() + months, 1) / DAY_MS
}
