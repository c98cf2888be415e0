import { useRef, useState } from 'react'
import { useStore } from 'zustand'
import './season-selector.css'
import { archivedSeasonsOf, seasonArchive } from '../../club/base/season-archive.ts'
import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { isEditor } from '../../core/profile/roles.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { classes } from '../../shell/base/classes.ts'
import { useOutsideClose } from '../../shell/base/outside-press.ts'
import { ListBox } from '../../shell/controls/list-box.tsx'
import { Icon } from '../../shell/pictures/icons.tsx'
import { useNamedTeams } from '../../shell/views/nav-lists.ts'
import { startNewSeason } from '../actions/season-actions.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'

/** Chooses among the selected team's current season and its past ones. */
export function SeasonSelector() {
  const app = useApp()
  const { archived } = useShownCalendar().calendar
  const team = useSelectedTeam()
  const box = useRef<HTMLDivElement>(null)
  const [isOpen, setIsOpen] = useState(false)
  const close = () => setIsOpen(false)
  useOutsideClose(box, isOpen, close)
  // Renders this again when the archive changes, which `archivedSeasonsOf` reads.
  useStore(seasonArchive)
  if (!team) return null

  const shown = (archived ?? team).t
  const seasons = [team, ...archivedSeasonsOf(team.n).filter(({ t }) => t !== team.t)].sort(
    (one, other) => one.ta.localeCompare(other.ta) || one.t.localeCompare(other.t),
  )
  const show = (t: string) => {
    close()
    patchCalendarStore({ sv: t === team.t ? undefined : { team: team.n, t } })
  }
  return (
    <div ref={box} className="tmw season-selector">
      <button
        type="button"
        className={classes(archived && 'past')}
        aria-label="Temporada"
        aria-haspopup="listbox"
        aria-expanded={isOpen}
        onClick={() => setIsOpen(!isOpen)}
      >
        <small>Temporada</small> <b>{shown}</b>
        <Icon k="cd" z={18} />
      </button>
      {isOpen && (
        <>
          <div className="season-selector-backdrop" aria-hidden="true" onClick={close} />
          <ListBox label="Temporada" onLeave={close}>
            {seasons.map(({ t }) => (
              <button
                key={t}
                type="button"
                role="option"
                className={classes(t === shown && 'on')}
                aria-selected={t === shown}
                onClick={() => show(t)}
              >
                {t}
                {t === team.t && ' · actual'}
                {t === shown && <Icon k="ck" z={18} />}
              </button>
            ))}
            {isEditor(app.prof) && (
              <button
                type="button"
                role="option"
                className="season-selector-new"
                aria-selected={false}
                onClick={() => startNewSeason(app, team.n)}
              >
                + Empezar nueva temporada…
              </button>
            )}
          </ListBox>
        </>
      )}
    </div>
  )
}

/** The team that is selected in the calendar, with its current season even while a past one is shown. */
export function useSelectedTeam(): Team | undefined {
  const { selected } = useShownCalendar().calendar
  return useNamedTeams().find(team => team.n === selected?.n)
}
