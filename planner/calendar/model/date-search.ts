import type { CalendarView } from '../../core/agenda/calendar-store.ts'
import { addDays, capitalize, isoWeek, pad2, weekStart } from '../../core/time/dates.ts'
import { longDateLabel, MONTH_KEYS } from '../../shell/display/calendar-search-data.ts'
import { periodOf } from './periods.ts'
import { dayAndMonth, dayOfMonth, monthName } from './texts.ts'

export interface DateSuggestion {
  /** Title and subtitle. */
  readonly t: string
  readonly s: string
  readonly date: string
  readonly view: CalendarView
}

/** The dates and periods that a query (from `foldText`) may mean. A missing year or month is that of the date `shown`. */
export function dateSuggestions(query: string, shown: string, today: string): DateSuggestion[] {
  return [...aroundToday(query, today), ...spelledOut(query, shown)]
}

const NEAR_DAYS = [
  ['hoy', 0, 'Hoy'],
  ['manana', 1, 'Mañana'],
  ['ayer', -1, 'Ayer'],
] as const

function aroundToday(query: string, today: string): DateSuggestion[] {
  if (query.length >= 3 && 'semana'.startsWith(query)) {
    const monday = weekStart(today)
    return [weekSuggestion(monday, 'Esta semana'), weekSuggestion(addDays(monday, 7), 'La semana que viene')]
  }
  return NEAR_DAYS.filter(([word]) => query.length >= 2 && word.startsWith(query)).map(([, days, name]) =>
    daySuggestion(addDays(today, days), name),
  )
}

/** The first pattern that fits decides. */
const PATTERNS: [RegExp, (parts: (string | undefined)[], year: string, month: string) => DateSuggestion[]][] =
  [
    [/^sem(?:ana)?\.?\s*(\d{1,2})$/, ([number], year) => numberedWeekSuggestion(Number(number), year)],
    [/^(\d{4})-(\d\d)-(\d\d)$/, ([y, m, d]) => realDate(y, m, d).map(date => daySuggestion(date))],
    [
      /^(\d{1,2})[/-](\d{1,2})(?:[/-](\d{2,4}))?$/,
      ([d, m, y], year) =>
        realDate(y?.length === 2 ? `20${y}` : (y ?? year), m, d).map(date => daySuggestion(date)),
    ],
    [
      /^(\d{1,2})$/,
      ([number], year, month) => [
        ...realDate(year, month, number).map(date => daySuggestion(date, `Día ${dayAndMonth(date)}`)),
        ...numberedWeekSuggestion(Number(number), year),
      ],
    ],
    [
      /^(\d{1,2})\s*(?:de\s+)?([a-z]+)(?:\s+(?:de )?(\d{4}))?$/,
      ([d, word, y], year) =>
        monthsBeginning(word!).flatMap(m => realDate(y ?? year, m, d).map(date => daySuggestion(date))),
    ],
    [
      /^([a-z]{2,})(?:\s+(?:de )?(\d{4}))?$/,
      ([word, y], year) =>
        monthsBeginning(word!).flatMap(m => realDate(y ?? year, m, 1).map(monthSuggestion)),
    ],
  ]

function spelledOut(query: string, shown: string): DateSuggestion[] {
  for (const [pattern, suggest] of PATTERNS) {
    const parts = pattern.exec(query)?.slice(1)
    if (parts) return suggest(parts, shown.slice(0, 4), shown.slice(5, 7))
  }
  return []
}

/** The date as a list of one, or none where there is no such day. */
function realDate(...parts: (string | number | undefined)[]): string[] {
  const [year = 0, month = 0, number = 0] = parts.map(Number)
  if (year < 1900 || year > 2199 || month < 1 || month > 12 || number < 1) return []
  const date = `${year}-${pad2(month)}-${pad2(number)}`
  return number <= dayOfMonth(periodOf('m', `${date.slice(0, 7)}-01`).b) ? [date] : []
}

function monthsBeginning(word: string): number[] {
  return MONTH_KEYS.flatMap((name, at) => (name.startsWith(word) ? at + 1 : []))
}

function daySuggestion(date: string, s = ''): DateSuggestion {
  return { t: longDateLabel(date), s, date, view: 'd' }
}

function weekSuggestion(monday: string, s: string): DateSuggestion {
  return { t: `Semana ${isoWeek(monday)}`, s, date: monday, view: 'w' }
}

function numberedWeekSuggestion(number: number, year: string): DateSuggestion[] {
  // 4 January always lies in the first week.
  const monday = addDays(weekStart(`${year}-01-04`), 7 * (number - 1))
  // Few years have a 53rd week.
  return isoWeek(monday) === number
    ? [weekSuggestion(monday, longDateLabel(monday).replace(/^\S+/, 'Desde el'))]
    : []
}

function monthSuggestion(date: string): DateSuggestion {
  return { t: `${capitalize(monthName(date))} ${date.slice(0, 4)}`, s: 'Ver el mes', date, view: 'm' }
}
