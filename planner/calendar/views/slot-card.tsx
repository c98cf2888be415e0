import type { ReactNode } from 'react'
import './slot-card.css'
import { counted } from '../../core/base/text.ts'
import { useApp } from '../../core/profile/context.ts'
import { slotTimeText } from '../../core/time/dates.ts'
import { classes } from '../../shell/base/classes.ts'
import { ColourDot, colourStyle } from '../../shell/controls/colour-dot.tsx'
import { teamColour } from '../../shell/display/folder-look.ts'
import { Icon } from '../../shell/pictures/icons.tsx'
import { openDialog } from '../actions/page-state.ts'
import { openPlacedSession, spotOf, unassign } from '../actions/session-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { type DaySlot, isPrepared, whenAndWhere } from '../model/days.ts'
import { type CalendarSession, sessionName } from '../model/placed-sessions.ts'
import { sessionColour } from '../model/teams-in-view.ts'
import { dotted } from '../model/texts.ts'
import { isFound } from './day-marks.ts'

/** A slot of the timetable with its sessions. Its border is dashed while it has none. */
export function SlotCard({ slot }: { slot: DaySlot }) {
  const shown = useShownCalendar()
  const { q: team, tr: sessions } = slot
  const timeAndField = whenAndWhere(slot)
  return (
    <div
      className={classes(
        'slot-card',
        isPrepared(slot) && 'prepared',
        sessions.some(session => isFound(shown, session)) && 'cbus-s',
      )}
      style={colourStyle(teamColour(team))}
    >
      <button type="button" className="slot-card-head" onClick={() => openDialog({ k: 'slot', slot })}>
        <b>{slotTimeText(timeAndField) || 'Sin hora'}</b>{' '}
        <span className="slot-card-place">
          <span>
            <ColourDot colour={teamColour(team)} />
            {team.n}
          </span>{' '}
          {timeAndField.c && <small>{timeAndField.c}</small>}
        </span>{' '}
        {isPrepared(slot) && (
          <span className="slot-card-mark">
            <Icon k="ck" z={17} />
            Preparada
          </span>
        )}
      </button>
      {sessions.map(session => (
        <PlacedSession
          key={session.id}
          session={session}
          detail={dotted(
            ...(sessions.length > 1 ? [session.ts, session.fc] : []),
            session.count && counted(session.count, 'ejercicio', 'ejercicios'),
          )}
        >
          <Icon k="ck" z={14} />
        </PlacedSession>
      ))}
      {!isPrepared(slot) && !shown.readOnly && (
        <button
          type="button"
          className="slot-card-add"
          onClick={() => openDialog({ k: 'add', spot: spotOf(slot) })}
        >
          <span className="plus-text">+ Añadir entrenamiento</span>
        </button>
      )}
    </div>
  )
}

/** A session that is in no slot of the timetable. */
export function LooseSessionChip({ session }: { session: CalendarSession }) {
  const { calendar } = useShownCalendar()
  const { ts, te, team, total } = session
  return (
    <div className="loose-session" style={colourStyle(sessionColour(calendar, session))}>
      <PlacedSession session={session} detail={dotted(team, total && `${total} min`)}>
        {ts && `${slotTimeText({ a: ts, b: te })} · `}
      </PlacedSession>
    </div>
  )
}

interface PlacedSessionProps {
  session: CalendarSession
  detail: string
  /** Shown before the session's name. */
  children?: ReactNode
}

function PlacedSession({ session, detail, children }: PlacedSessionProps) {
  const app = useApp()
  const shown = useShownCalendar()
  const name = sessionName(session)
  return (
    <div className="placed-session">
      <button
        type="button"
        className="placed-session-open"
        onClick={() => openPlacedSession(app, session.id)}
      >
        <b>
          {children}
          <span className={classes(isFound(shown, session) && 'cbus-t')}>{name}</span>
        </b>{' '}
        {detail && <small>{detail}</small>}
      </button>
      {!shown.readOnly && (
        <button
          type="button"
          className="placed-session-remove"
          title="Quitar de este día"
          aria-label={`Quitar «${name}» de este día`}
          onClick={() => unassign(app, session)}
        >
          <Icon k="x" z={18} />
        </button>
      )}
    </div>
  )
}
