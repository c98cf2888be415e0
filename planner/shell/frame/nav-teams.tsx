import type { CSSProperties } from 'react'
import { setCalendarTeam, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { useApp, type View } from '../../core/profile/context.ts'
import { classes } from '../base/classes.ts'
import { teamColour } from '../display/folder-look.ts'
import { Icon } from '../pictures/icons.tsx'
import { useNamedTeams } from '../views/nav-lists.ts'
import { guardPickLeave } from './pick-guard.tsx'

/** A button for each team, which shows the calendar of that team alone. */
export function TeamRows({ view, onChosen }: { view: View; onChosen: () => void }) {
  const { go } = useApp()
  const shown = useCalendarStore(state => state.ct)
  const show = (team: string) =>
    guardPickLeave('cal', () => {
      if (view !== 'cal') go('cal')
      setCalendarTeam(team, true)
      window.scrollTo({ top: 0 })
      onChosen()
    })
  return useNamedTeams().map(team => (
    <div
      key={team.id}
      className={classes('nav-row', view === 'cal' && shown === team.n && 'on')}
      style={{ '--fc': teamColour(team) } as CSSProperties}
    >
      <button type="button" className="nav-row-button" onClick={() => show(team.n)}>
        <Icon k="ca" z={16} />
        <span className="nav-row-name">{team.n}</span>
      </button>
    </div>
  ))
}
