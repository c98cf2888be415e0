import './day-view.css'
import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { glide } from '../../shell/base/screen.ts'
import { Button } from '../../shell/controls/button.tsx'
import { DayMenuRows } from '../actions/day-menu.tsx'
import { getPageState, openDialog } from '../actions/page-state.ts'
import { chooseDay } from '../actions/season-actions.ts'
import { startNewSession } from '../actions/session-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { type DaySlot, dayTimeline, isSlot, slotKey, whenAndWhere } from '../model/days.ts'
import { startPick } from '../model/pick.ts'
import type { CalendarSession } from '../model/placed-sessions.ts'
import { DaySummary } from '../summaries/day-summary.tsx'
import { BoundaryChips } from './boundary-chips.tsx'
import { dayMarks, isOnDay } from './day-marks.ts'
import { LooseSessionChip, SlotCard } from './slot-card.tsx'

/** One day hour by hour, what can be done with it, and its summary. */
export function DayView({ date }: { date: string }) {
  const shown = useShownCalendar()
  const { calendar, readOnly } = shown
  const rows = dayTimeline(calendar.day(date))
  return (
    <>
      <div className="day-view">
        {/* biome-ignore lint/a11y/noStaticElementInteractions: the move bar has a button for the keyboard */}
        {/* biome-ignore lint/a11y/useKeyWithClickEvents: the same */}
        <div
          {...dayMarks(shown, date, 'day-timeline')}
          onClick={event => getPageState().move && isOnDay(event) && chooseDay(date)}
        >
          <BoundaryChips date={date} />
          {rows.map(row =>
            isSlot(row) ? <SlotRow key={slotKey(row)} slot={row} /> : <LooseRow key={row.id} session={row} />,
          )}
          {!rows.length && <p className="day-timeline-empty">No hay nada programado este día.</p>}
          {!readOnly && <AddButtons date={date} />}
        </div>
        {!readOnly && calendar.teams.length > 0 && (
          <aside className="kcard day-panel">
            {calendar.selected ? (
              <DayMenuRows team={calendar.selected} date={date} onDate={cd => patchCalendarStore({ cd })} />
            ) : (
              <p className="summary-hint">Elige un equipo arriba para ver las opciones de este día.</p>
            )}
          </aside>
        )}
      </div>
      <DaySummary
        date={date}
        onShowSlot={slot =>
          document.getElementById(rowId(slot))?.scrollIntoView({ block: 'center', behavior: glide() })
        }
      />
    </>
  )
}

function rowId(slot: DaySlot): string {
  return `slot-${slotKey(slot)}`
}

function SlotRow({ slot }: { slot: DaySlot }) {
  return (
    <div id={rowId(slot)} className="day-timeline-row">
      <p>{whenAndWhere(slot).a || '·'}</p>
      <SlotCard slot={slot} />
    </div>
  )
}

function LooseRow({ session }: { session: CalendarSession }) {
  const { readOnly } = useShownCalendar()
  return (
    <div className="day-timeline-row">
      <p>{session.ts || <small>Sin hora</small>}</p>
      <LooseSessionChip session={session} />
      {!readOnly && (
        <Button tipo="contorno" onClick={() => openDialog({ k: 'time', id: session.id })}>
          {session.ts ? 'Cambiar hora' : 'Poner hora'}
        </Button>
      )}
    </div>
  )
}

function AddButtons({ date }: { date: string }) {
  const app = useApp()
  const { calendar } = useShownCalendar()
  const teams = [...new Set(calendar.day(date).s.map(slot => slot.q))]
  const spot = { iso: date, team: (teams.length === 1 ? teams[0] : calendar.selected)?.n ?? '' }
  return (
    <div className="day-timeline-buttons">
      {teams.length ? (
        <Button tipo="contorno" onClick={() => openDialog({ k: 'add', spot: { ...spot, x: true } })}>
          <span className="plus-text">+ Añadir otro entrenamiento</span>
        </Button>
      ) : (
        <>
          <Button tipo="contorno" onClick={() => startNewSession(app, spot)}>
            <span className="plus-text">+ Nuevo entrenamiento</span>
          </Button>
          <Button tipo="contorno" onClick={() => startPick(app, spot)}>
            Asignar uno ya creado
          </Button>
        </>
      )}
    </div>
  )
}
