import { minutesOf, minutesToHhmm } from '../../core/time/dates.ts'

/** The start and end of a session, each HH:MM or empty. */
export interface Times {
  readonly a: string
  readonly b: string
}

export type TimeSide = keyof Times

/** Lengths of a session that are offered, in minutes. */
export const SESSION_DURATIONS = [45, 60, 75, 90, 120] as const

export const DEFAULT_START = '18:00'
const DEFAULT_DURATION = 90

export function isTime(text: string): boolean {
  return /^([01]\d|2[0-3]):[0-5]\d$/.test(text)
}

/**
 * What a field shows while a time is typed on a keyboard of digits: "1930" is 19:30. The colon is added with the last
 * digit. Some phone keyboards don't notice what a page adds, and would put the next digit before the last one.
 */
export function timeBeingTyped(text: string): string {
  const digits = text.replace(/\D/g, '').slice(0, 4)
  return digits.length === 4 ? `${digits.slice(0, 2)}:${digits.slice(2)}` : text.replace(/[^\d:]/g, '')
}

/** 9 is 09:00 and 930 is 09:30. Returns an empty text if there are no digits, `undefined` if they are no time of day. */
export function typedTime(text: string): string | undefined {
  // The last digit is missing: 20:3 must not become 02:03.
  if (/:\d$/.test(text)) return undefined
  const digits = text.replace(/\D/g, '')
  const time = timeBeingTyped((digits.length > 2 ? digits : `${digits}00`).padStart(4, '0'))
  return digits && (isTime(time) ? time : undefined)
}

/** Minutes from start to end; 0 unless both are times and the end is later. */
export function durationOf({ a, b }: Times): number {
  return isTime(a) && isTime(b) ? Math.max(0, minutesOf(b)! - minutesOf(a)!) : 0
}

/** Never past 23:59. */
export function timeAfter(start: string, minutes: number): string {
  return minutesToHhmm(minutesOf(start)! + minutes)
}

/** The `times` with one side changed. A new start also moves the end, so that the length stays. */
export function withTime(times: Times, side: TimeSide, time: string): Times {
  if (side === 'b') return { a: times.a, b: time }
  const duration = durationOf(times)
  return { a: time, b: time && duration ? timeAfter(time, duration) : times.b }
}

/** The time that an empty field gets when its list of times opens. */
export function proposedTime({ a }: Times, side: TimeSide): string {
  return side === 'a' ? DEFAULT_START : timeAfter(isTime(a) ? a : DEFAULT_START, DEFAULT_DURATION)
}
