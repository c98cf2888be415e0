import type { Block } from '../../core/blocks/block.ts'
import { formatDateDMY, isIsoDate, todayIso } from '../../core/time/dates.ts'

/** What a report prints: a session or an exercise from a list (`item-report.ts`), or the open session (`SessionReport`). */
export interface ReportInput {
  /** In the order in which they are printed. */
  readonly blocks: readonly Block[]
  readonly team?: string
  readonly title?: string
  readonly date?: string
  readonly time?: string
  /** The practice field. */
  readonly camp?: string
  /** Season and mesocycle; without them, those that the team has on that date. */
  readonly ses?: string
  readonly mes?: string
}

/** "Entrenamiento 05-03-2024": with today's date when there is none. */
export function defaultReportName(kind: 'ex' | 'tr', name: string, date = ''): string {
  const fileDate = formatDateDMY(isIsoDate(date) ? date : todayIso()).replaceAll('/', '-')
  return cleanFileName(`${name || (kind === 'ex' ? 'Ejercicio' : 'Entrenamiento')} ${fileDate}`)
}

export function cleanFileName(name: string): string {
  return name.replace(/[\\/:*?"<>|\s]+/g, ' ').trim()
}
