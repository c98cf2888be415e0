import { useEffect } from 'react'
import './pick-banner.css'
import { useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { patchSessionStore } from '../../core/sessions/session-store.ts'
import { Button } from '../../shell/controls/button.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { endPick } from './pick.ts'
import { dotted, weekdayAndDate } from './texts.ts'

/** Above the list of sessions, while one is being chosen for a day. */
export function CalendarPickBanner() {
  const app = useApp()
  const pick = useCalendarStore(state => state.cpick)
  // The search was only for this day: the lists must not open with it afterwards.
  useEffect(() => () => patchSessionStore({ dq: '' }), [])
  if (!pick) return null
  return (
    <div className="pick-banner" role="status">
      <p>
        <b>Elige el entrenamiento</b>
        Para el {dotted(weekdayAndDate(pick.iso), pick.team)}. Toca «Elegir» en el que quieras; puedes entrar
        en las carpetas.
      </p>
      <Button type="button" disabled={pick.busy} onClick={() => endPick(app)}>
        <Icon k="x" z={18} />
        Cancelar
      </Button>
    </div>
  )
}
