import { createContext, useContext } from 'react'
import type { CalendarHighlight } from '../../core/agenda/calendar-store.ts'
import type { Calendar } from '../model/calendar.ts'

/** What the calendar's page provides for all components on it. */
export interface ShownCalendar {
  readonly calendar: Calendar
  readonly today: string
  /** For a guest, and while an archived season is shown: nothing that writes is offered. */
  readonly readOnly: boolean
  readonly highlight: CalendarHighlight | undefined
}

export const ShownCalendar = createContext<ShownCalendar | undefined>(undefined)

export function useShownCalendar(): ShownCalendar {
  return useContext(ShownCalendar)!
}
