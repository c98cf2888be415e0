import { Lock } from 'lucide'
import { useEffect, useRef, useState } from 'react'
import './archived-season-banner.css'
import { requestTeamCard } from '../../club/base/team-card-request.ts'
import { patchCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { isEditor } from '../../core/profile/roles.ts'
import { Button } from '../../shell/controls/button.tsx'
import { SvgIcon } from '../../shell/pictures/icons.tsx'
import { openDialog } from '../actions/page-state.ts'
import { useShownCalendar } from '../actions/shown-calendar.ts'
import { useSelectedTeam } from './season-selector.tsx'

const STAYS_MS = 5000

/**
 * Says that a past season can only be read, and offers to leave it. The banner soon folds to a button. Give it the season as
 * its `key`, so that it is unfolded again for another season.
 */
export function ArchivedSeasonBanner() {
  const { prof, go } = useApp()
  const { archived } = useShownCalendar().calendar
  const team = useSelectedTeam()
  const cardView = useCalendarStore(state => state.sv?.ficha)
  const [isOpen, setIsOpen] = useState(true)
  const folding = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => {
    folding.current = setTimeout(() => setIsOpen(false), STAYS_MS)
    return () => clearTimeout(folding.current)
  }, [])
  if (!archived || !team) return null

  const goBack = () => {
    patchCalendarStore({ sv: undefined })
    if (!cardView) return
    requestTeamCard(team.n)
    go(cardView)
  }
  return (
    <div className="archived-banner" role="status">
      <button
        type="button"
        className="calendar-icon-button"
        aria-label={`Temporada ${archived.t} en solo lectura`}
        aria-expanded={isOpen}
        onClick={() => {
          clearTimeout(folding.current)
          setIsOpen(!isOpen)
        }}
      >
        <SvgIcon d={Lock} size={20} />
      </button>
      {isOpen && (
        <>
          <p>
            Solo lectura · <span className="archived-banner-wide">temporada </span>
            {archived.t}
          </p>
          <Button title={cardView ? 'Volver a la ficha del equipo' : `Volver a ${team.t}`} onClick={goBack}>
            {cardView ? '‹ Volver a Configuración' : `Volver a ${team.t}`}
          </Button>
          {isEditor(prof) && (
            <Button
              tipo="acento"
              title="Activar esta temporada"
              onClick={() => openDialog({ k: 'activate', team: team.n, t: archived.t, cur: team.t })}
            >
              <span>
                Activar<span className="archived-banner-wide"> esta</span>
              </span>
            </Button>
          )}
        </>
      )}
    </div>
  )
}
