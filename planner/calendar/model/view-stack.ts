import { type CalendarView, getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { screenBack } from '../../core/profile/screen-back.ts'
import { todayIso, weekStart } from '../../core/time/dates.ts'
import { openAfresh } from '../../shell/views/scroll-memory.tsx'

/** The views that were open before this one: "back" returns to them before it leaves the calendar. */
const calendarViewStack: CalendarView[] = []

screenBack.cal = popCalendarView

function popCalendarView(): boolean {
  const cv = calendarViewStack.pop()
  if (cv) patchCalendarStore({ cv })
  return !!cv
}

/** From the current week the day view opens on today, from any other on its Monday. */
export function switchView(view: CalendarView): void {
  const { cd, cv } = getCalendarStore()
  const today = todayIso()
  const monday = weekStart(cd || today)
  const dayOfWeek = monday === weekStart(today) ? today : monday
  show(view, view === 'd' && cv === 'w' ? dayOfWeek : cd || today)
}

/** Shows a date in `view`; by default in the week view when coming from the month view, else in the day view. */
export function zoomIn(date: string, view: CalendarView = getCalendarStore().cv === 'm' ? 'w' : 'd'): void {
  openAfresh()
  show(view, date)
  window.scrollTo({ top: 0 })
}

function show(view: CalendarView, date: string): void {
  const { cv } = getCalendarStore()
  if (cv !== view) calendarViewStack.push(cv)
  patchCalendarStore({ cv: view, cd: date })
}
