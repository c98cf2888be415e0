import { clamp } from '../../../common/clamp.ts'
import { MONTH_ABBR } from '../../core/time/dates.ts'
import { addMonthsToDay, dayNumber, dayToIso, MIN_SEASON_DAYS } from '../../core/time/day-numbers.ts'

/** The geometry of the season's slider and timeline: days as numbers, places as percentages of a track. */

/** A range of days, including `first` and `last`. */
export interface DayRange {
  readonly first: number
  readonly last: number
}

export type RangePart = 'start' | 'end' | 'body'

export function rangeOf(first: string, last: string): DayRange {
  return { first: dayNumber(first), last: dayNumber(last) }
}

export function dayCount({ first, last }: DayRange): number {
  return Math.max(1, last - first + 1)
}

export function holdsDay({ first, last }: DayRange, day: number): boolean {
  return first <= day && day <= last
}

/** Where on the track a day begins, in per cent. */
export function percentAt(track: DayRange, day: number): number {
  return clamp(((day - track.first) / dayCount(track)) * 100, 0, 100)
}

export interface Cell extends DayRange {
  readonly label: string
  readonly left: number
  readonly width: number
}

export function monthCells(track: DayRange): Cell[] {
  const month = (day: number) => Number(dayToIso(day).slice(5, 7)) - 1
  return splitTrack(track, day => [MONTH_ABBR[month(day)]!, addMonthsToDay(day, 1)])
}

export function yearCells(track: DayRange): Cell[] {
  return splitTrack(track, day => {
    const date = dayToIso(day)
    return [date.slice(0, 4), addMonthsToDay(day, 13 - Number(date.slice(5, 7)))]
  })
}

function splitTrack(track: DayRange, cellAt: (day: number) => [label: string, next: number]): Cell[] {
  const found: Cell[] = []
  for (let first = track.first; first <= track.last; ) {
    const [label, next] = cellAt(first)
    const left = percentAt(track, first)
    found.push({ label, first, last: next - 1, left, width: percentAt(track, next) - left })
    first = next
  }
  return found
}

/** Gives each range the number of a lane, so that ranges with a common day lie in different lanes. */
export function lanesOf(ranges: readonly DayRange[]): number[] {
  const lanes: number[] = []
  const takenUntil: number[] = []
  for (const [i, { first, last }] of [...ranges.entries()].sort(([, x], [, y]) => x.first - y.first)) {
    const free = takenUntil.findIndex(day => day < first)
    const lane = free < 0 ? takenUntil.length : free
    takenUntil[lane] = last
    lanes[i] = lane
  }
  return lanes
}

/** A part of the range moved by some days, within the limits; the end stays at least `gap` days after the start. */
export function movedRange(
  { first, last }: DayRange,
  part: RangePart,
  days: number,
  limits: DayRange,
  gap = 0,
): DayRange {
  if (part === 'start') return { first: Math.min(last - gap, Math.max(first + days, limits.first)), last }
  if (part === 'end') return { first, last: Math.max(first + gap, Math.min(last + days, limits.last)) }
  const moved = Math.max(limits.first - first, Math.min(days, limits.last - last))
  return { first: first + moved, last: last + moved }
}

/** The slider's track: the season and two months on either side. A track that is `shown` may grow, but never shrinks. */
export function sliderWindow(season: DayRange, shown?: DayRange): DayRange {
  if (shown && holdsDay(shown, season.first) && holdsDay(shown, season.last)) return shown
  // `addMonthsToDay` returns the first day of a month, so the track begins and ends with whole months.
  const first = addMonthsToDay(season.first, -2)
  const last = addMonthsToDay(season.last, 3) - 1
  return { first: Math.min(first, shown?.first ?? first), last: Math.max(last, shown?.last ?? last) }
}

export function movedSeason(season: DayRange, part: RangePart, days: number, track: DayRange): DayRange {
  return movedRange(season, part, days, track, MIN_SEASON_DAYS)
}
