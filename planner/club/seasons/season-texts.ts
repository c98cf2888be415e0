import { shortDateLabel } from '../../core/time/dates.ts'

/** "1 sep 2025 – 22 dic 2025" */
export function longSpan(first: string, last: string, between = ' – '): string {
  return shortDateLabel(first) + between + shortDateLabel(last)
}

/** "1 sep – 22 dic" */
export function shortSpan(first: string, last: string): string {
  return [first, last].map(date => shortDateLabel(date).slice(0, -5)).join(' – ')
}
