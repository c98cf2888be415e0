import { type ComponentType, useEffect, useLayoutEffect, useMemo, useState } from 'react'
import './calendar-page.css'
import {
  type CalendarView,
  getCalendarStore,
  patchCalendarStore,
  useCalendarStore,
} from '../../core/agenda/calendar-store.ts'
import { loadWeekGoals } from '../../core/agenda/week-goals.ts'
import { useApp } from '../../core/profile/context.ts'
import { isEditor, isViewer } from '../../core/profile/roles.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { useTeamStore } from '../../core/teams/team-store.ts'
import { todayIso } from '../../core/time/dates.ts'
import { useMedia } from '../../shell/base/use-media.ts'
import { useToday } from '../../shell/base/use-today.ts'
import { EmptyBox } from '../../shell/controls/placeholders.tsx'
import { unreadText } from '../../shell/display/unread.ts'
import { MoveBar } from '../actions/move-bar.tsx'
import { OpenDialog } from '../actions/open-dialog.tsx'
import { resetPageState } from '../actions/page-state.ts'
import { SeasonEndPrompt } from '../actions/season-dialogs.tsx'
import { ShownCalendar } from '../actions/shown-calendar.ts'
import { staySnapped } from '../gestures/grid-snapping.ts'
import { dayLongPress } from '../gestures/long-press.ts'
import { calendarSwipe } from '../gestures/swipe.ts'
import { useCalendar } from '../model/calendar.ts'
import { MonthSummary } from '../summaries/month-summary.tsx'
import { SummarySheet } from '../summaries/summary-sheet.tsx'
import { WeekSummary } from '../summaries/week-summary.tsx'
import { ArchivedSeasonBanner } from './archived-season-banner.tsx'
import { DayView } from './day-view.tsx'
import { MonthView } from './month-view.tsx'
import { PeriodHeader } from './period-header.tsx'
import { TitleRow } from './title-row.tsx'
import { WeekView } from './week-view.tsx'

/** Every team's day, week or month: which sessions are prepared, and which are not. */
export function CalendarPage() {
  const { store, prof, dataPath } = useApp()
  const tree = dataPath()
  const calendar = useCalendar()
  const today = useToday()
  const date = useCalendarStore(state => state.cd) || today
  const view = useCalendarStore(state => state.cv)
  const highlight = useCalendarStore(state => state.hl)
  const isUnread = useSessionStore(state => state.isUnread)
  const lacksTeams = useTeamStore(state => state.loaded) && !calendar.teams.length
  const readOnly = !isEditor(prof) || !!calendar.archived
  const shown = useMemo(
    () => ({ calendar, today, readOnly, highlight }),
    [calendar, today, readOnly, highlight],
  )

  useVisit()
  useNextDay(today)
  useEffect(() => void loadWeekGoals(store, tree), [store, tree])
  // biome-ignore lint/correctness/useExhaustiveDependencies: other data or rights end a dialog or move that was begun
  useLayoutEffect(resetPageState, [tree, readOnly])
  useEffect(calendarSwipe, [])
  useEffect(() => (readOnly ? undefined : dayLongPress()), [readOnly])
  // biome-ignore lint/correctness/useExhaustiveDependencies: each period has its own height
  useLayoutEffect(staySnapped, [date, view])

  return (
    <ShownCalendar value={shown}>
      <TitleRow />
      <ArchivedSeasonBanner key={calendar.archived?.t} />
      <PeriodHeader view={view} date={date} />
      <MoveBar />
      {isUnread && <EmptyBox k="ca">{unreadText(isUnread)}</EmptyBox>}
      {lacksTeams && !isUnread && (
        <EmptyBox k="sd">
          {isViewer(prof)
            ? 'Aún no hay equipos.'
            : 'Crea tus equipos en Configuración → Club → Organización para ver aquí sus horarios.'}
        </EmptyBox>
      )}
      <Period view={view} date={date} />
      <SeasonEndPrompt />
      <OpenDialog />
    </ShownCalendar>
  )
}

type DateComponent = ComponentType<{ date: string }>

/** The view of a day has no summary here, as it shows its own. */
const VIEWS: Readonly<Record<CalendarView, readonly [Grid: DateComponent, Summary?: DateComponent]>> = {
  d: [DayView],
  w: [WeekView, WeekSummary],
  m: [MonthView, MonthSummary],
}

function Period({ view, date }: { view: CalendarView; date: string }) {
  const isNarrow = useMedia('(max-width: 1000px)')
  const [Grid, Summary] = VIEWS[view]
  const summary = Summary && <Summary date={date} />
  return (
    <>
      <Grid date={date} />
      {summary && (view === 'm' || isNarrow) ? <SummarySheet key={view}>{summary}</SummarySheet> : summary}
    </>
  )
}

let calendarMountCount = 0

/** Opens on today, unless the date is to be kept (`keepCd`, `sfrom`). Leaving the calendar closes a past season. */
function useVisit(): void {
  // Read in the first render, since the frame then clears `sfrom` in an effect.
  const [firstDate] = useState(() => {
    const { keepCd, sfrom, cd } = getCalendarStore()
    return ((keepCd || sfrom === 'cal') && cd) || todayIso()
  })
  useLayoutEffect(() => {
    patchCalendarStore({ cd: firstDate, keepCd: false })
    calendarMountCount++
    return () => {
      calendarMountCount--
      // If the page is only being mounted anew, the calendar hasn't been left.
      setTimeout(() => calendarMountCount || patchCalendarStore({ sv: undefined }))
    }
  }, [firstDate])
}

/** A calendar that is open on today moves to the new day at midnight. */
function useNextDay(today: string): void {
  useLayoutEffect(
    // Runs when the day changes: `today` is then the day before.
    () => () => {
      if (getCalendarStore().cd === today) patchCalendarStore({ cd: todayIso() })
    },
    [today],
  )
}
