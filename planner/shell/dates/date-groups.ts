import { capitalize, monthNames } from '../../core/time/dates.ts'

interface Dated {
  /** YYYY-MM-DD */
  readonly date: string
}

export interface DateGroup<Row> {
  key: string
  title: string
  /** Whether the current date falls in it. */
  current: boolean
  rows: Row[]
  /** The months of a year. */
  months: DateGroup<Row>[]
}

/**
 * Up to 8 rows get no groups, up to 24 of the same year are grouped by month, all others by year and month.
 * The rows come back in the order of their dates.
 */
export function groupByDate<Row extends Dated>(
  list: readonly Row[],
  currentDate: string,
): { rows: Row[]; groups: DateGroup<Row>[] } {
  const rows = list.toSorted((a, b) => (a.date < b.date ? -1 : a.date > b.date ? 1 : 0))
  if (rows.length <= 8) return { rows, groups: [] }
  const years = beginnings(rows, 4)
  if (rows.length <= 24 && years.length === 1) return { rows, groups: monthsOf(rows, currentDate, '') }
  const groups = years.map(year => {
    const ofYear = rows.filter(row => row.date.startsWith(year))
    const key = `y${year}`
    const months = monthsOf(ofYear, currentDate, `${key}-`)
    return { key, title: year, current: currentDate.startsWith(year), rows: ofYear, months }
  })
  return { rows, groups }
}

function monthsOf<Row extends Dated>(rows: Row[], currentDate: string, prefix: string): DateGroup<Row>[] {
  return beginnings(rows, 7).map(month => ({
    key: prefix + month,
    title: `${capitalize(monthNames[Number(month.slice(5)) - 1] ?? '')} ${month.slice(0, 4)}`,
    current: currentDate.startsWith(month),
    rows: rows.filter(row => row.date.startsWith(month)),
    months: [],
  }))
}

/** The different years (4 characters) or months (7) of the rows. */
function beginnings(rows: Dated[], length: number): string[] {
  return [...new Set(rows.map(row => row.date.slice(0, length)))]
}
