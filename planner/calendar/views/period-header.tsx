import { ChevronUp } from 'lucide'
import { type RefObject, useEffect, useRef, useState } from 'react'
import './period-header.css'
import '../../shell/controls/radio.css'
import { type CalendarView, patchCalendarStore, stepCalendar } from '../../core/agenda/calendar-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { isEditor } from '../../core/profile/roles.ts'
import { useSessionStore } from '../../core/sessions/session-store.ts'
import { useTeamStore } from '../../core/teams/team-store.ts'
import { formatDayMonth, todayIso, weekStart } from '../../core/time/dates.ts'
import { classes } from '../../shell/base/classes.ts'
import { glide, isPhone } from '../../shell/base/screen.ts'
import { Button } from '../../shell/controls/button.tsx'
import { colourStyle } from '../../shell/controls/colour-dot.tsx'
import { DatePicker } from '../../shell/dates/date-picker.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { Icon, SvgIcon } from '../../shell/pictures/icons.tsx'
import { openTeamsPage } from '../actions/season-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { mesocyclesIn } from '../model/milestones.ts'
import { periodTitle } from '../model/period-title.ts'
import { mesocycleWeek, periodOf } from '../model/periods.ts'
import { weekdayAndDate } from '../model/texts.ts'
import { switchView } from '../model/view-stack.ts'

interface PeriodProps {
  view: CalendarView
  date: string
}

const VIEWS = {
  d: { name: 'Día', goTo: 'Ir a otro día' },
  w: { name: 'Semana', goTo: 'Ir a otra semana' },
  m: { name: 'Mes', goTo: 'Ir a otro mes' },
} as const

/** Names the period that is shown, and leads to others. Once it is scrolled away, a smaller header takes its place. */
export function PeriodHeader({ view, date }: PeriodProps) {
  const app = useApp()
  const { selected } = useShownCalendar().calendar
  const heading = useRef<HTMLButtonElement>(null)
  const isAway = useScrolledAway(heading)
  const [isPicking, setIsPicking] = useState(false)
  const { title, subtitle } = periodTitle(view, date, selected)
  const { goTo } = VIEWS[view]
  const name = (
    <>
      {title[0]}
      <em>{title[1]}</em>
      {title[2]}
    </>
  )
  return (
    <>
      <div className={classes('mini-header', isAway && 'on')}>
        <p className="period-title">{name}</p>
        <Steps />
        <button
          type="button"
          className="calendar-icon-button"
          aria-label="Ver la cabecera completa"
          onClick={() => window.scrollTo({ top: 0, behavior: glide() })}
        >
          <SvgIcon d={ChevronUp} size={22} />
        </button>
      </div>
      <div className="period-header">
        <button
          ref={heading}
          type="button"
          className="period-title"
          title={goTo}
          onClick={() => setIsPicking(true)}
        >
          {name}
        </button>
        <p className="period-subtitle" aria-live="polite">
          {view === 'd' && <span className="visually-hidden">{weekdayAndDate(date)}. </span>}
          {subtitle}
        </p>
        <fieldset className="segmented" aria-label="Vista">
          {(['d', 'w', 'm'] as const).map(other => (
            <button
              key={other}
              type="button"
              className={classes(other === view && 'on')}
              aria-pressed={other === view}
              onClick={() => switchView(other)}
            >
              {VIEWS[other].name}
            </button>
          ))}
        </fieldset>
        <Steps />
        {isEditor(app.prof) && (
          <button
            type="button"
            className="calendar-icon-button period-teams"
            aria-label="Equipos y horarios"
            title="Equipos y horarios"
            onClick={() => openTeamsPage(app)}
          >
            <Icon k="cg" z={21} />
          </button>
        )}
        <MesocycleChips view={view} date={date} />
        <LoadingBar />
      </div>
      {isPicking && (
        <DatePicker
          label={goTo}
          a={date}
          sinBorrar
          soloMes={view === 'm' ? month => patchCalendarStore({ cd: `${month}-01` }) : undefined}
          onSet={cd => patchCalendarStore({ cd })}
          onClose={() => setIsPicking(false)}
        />
      )}
    </>
  )
}

function Steps() {
  return (
    <div className="period-steps">
      <Button onClick={() => patchCalendarStore({ cd: todayIso() })}>Hoy</Button>
      <button
        type="button"
        className="calendar-icon-button"
        aria-label="Anterior"
        onClick={() => stepCalendar(-1)}
      >
        <Icon k="cl" z={22} />
      </button>
      <button
        type="button"
        className="calendar-icon-button"
        aria-label="Siguiente"
        onClick={() => stepCalendar(1)}
      >
        <Icon k="cr" z={22} />
      </button>
    </div>
  )
}

const MOST_CHIPS = 3

function MesocycleChips({ view, date }: PeriodProps) {
  const { shown, selected } = useShownCalendar().calendar
  const all = mesocyclesIn(shown, periodOf(view, date))
  if (!all.length) return null
  return (
    <ul className="period-mesocycles">
      {all.slice(0, MOST_CHIPS).map(({ team, mesocycle }) => {
        const pastel = selected && mesocycle.c
        return (
          <li
            key={`${team.id} ${mesocycle.id}`}
            className={classes('tint-chip', pastel && 'pastel')}
            style={colourStyle(pastel || teamColour(team))}
          >
            {!selected && (
              <>
                <b>{team.n}</b> ·{' '}
              </>
            )}
            {mesocycle.n}
            {selected && view === 'w' && ` · semana ${mesocycleWeek(mesocycle, weekStart(date))}`}{' '}
            <small>
              {formatDayMonth(mesocycle.a)}–{formatDayMonth(mesocycle.b)}
            </small>
          </li>
        )
      })}
      {all.length > MOST_CHIPS && <li>+{all.length - MOST_CHIPS} más</li>}
    </ul>
  )
}

function LoadingBar() {
  const hasSessions = useSessionStore(state => state.loaded)
  const hasTeams = useTeamStore(state => state.loaded)
  if (hasSessions && hasTeams) return null
  return <div className="period-loading" role="status" aria-label="Cargando datos del calendario" />
}

function useScrolledAway(element: RefObject<HTMLElement | null>): boolean {
  const [isAway, setIsAway] = useState(false)
  useEffect(() => {
    const listeners = new AbortController()
    // On wide screens, the frame's header covers the top of the window.
    const measure = () =>
      setIsAway((element.current?.getBoundingClientRect().bottom ?? 0) < (isPhone() ? 6 : 70))
    measure()
    for (const type of ['scroll', 'resize'])
      window.addEventListener(type, measure, { passive: true, signal: listeners.signal })
    return () => listeners.abort()
  }, [element])
  return isAway
}
