import { type ReactNode, useState } from 'react'
import './seasons-section.css'
import { patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { counted } from '../../core/base/text.ts'
import { useApp } from '../../core/profile/context.ts'
import { getTeamStore } from '../../core/teams/team-store.ts'
import type { Season } from '../../core/time/seasons.ts'
import type { FolderRemoval } from '../../library/filing/removal-choices.ts'
import { removeTeamFolder } from '../../library/filing/remove-folders.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Badge } from '../../shell/controls/badge.tsx'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { popToast, popWarning } from '../../shell/dialogs/toast.ts'
import { queueForTree } from '../../shell/frame/follow-teams.ts'
import { openAfresh } from '../../shell/views/scroll-memory.tsx'
import { clubLeaveGuard } from '../base/club-saving.ts'
import {
  archivedSeasonsOf,
  deleteArchivedSeason,
  orphanArchiveTeams,
  renameArchiveTeams,
  tellOnceArchived,
} from '../base/season-archive.ts'
import { useClubStore } from '../base/shown-club.ts'
import { IconButton, LinkButton } from '../controls/buttons.tsx'
import { CardGroup, Note } from './card-parts.tsx'
import { DeleteArchivedSeasonDialog } from './delete-dialogs.tsx'
import { NewSeasonDialog } from './new-season-dialog.tsx'
import { missingStep, shownTeam } from './saved-team.ts'
import { longSpan } from './season-texts.ts'
import type { TeamEditing } from './team-editing.ts'

interface SeasonsSectionProps extends TeamEditing {
  /** Whether the dialog for a new season shows. */
  starting: boolean
  onStarting: (starting: boolean) => void
  /** Makes a season the team's current one. Returns an empty text, or why that failed. */
  onSeason: (season: Season) => Promise<string>
}

export function SeasonsSection({ team, edit, starting, onStarting, onSeason }: SeasonsSectionProps) {
  useClubStore()
  const [activating, setActivating] = useState<{ season: Season; current: string }>()
  const name = shownTeam(team)?.n
  const archived = name ? archivedSeasonsOf(name) : []
  const seasons = [team, ...archived].sort((x, y) => x.ta.localeCompare(y.ta) || x.t.localeCompare(y.t))

  async function activate(season: Season) {
    const err = await onSeason(season)
    setActivating(undefined)
    if (err) edit(edited => Object.assign(edited, { err }))
    else popToast(`Temporada ${season.t} activada`)
  }

  return (
    <CardGroup title="Temporadas" className="seasons-section">
      <ul className="team-rows">
        {seasons.map(season =>
          season === team || !name ? (
            <li key="current">
              <SeasonText season={season} mark={<Badge tono="ok">Actual</Badge>} />
            </li>
          ) : (
            <ArchivedSeasonRow
              key={season.t}
              teamName={name}
              season={season}
              onActivate={() => setActivating({ season, current: team.t })}
            />
          ),
        )}
      </ul>
      {name ? (
        <>
          <OrphanArchives teamName={name} />
          <Button tipo="contorno" onClick={() => onStarting(true)}>
            + Empezar nueva temporada
          </Button>
        </>
      ) : (
        <Note>{missingStep(team)} para poder empezar una nueva temporada.</Note>
      )}
      {name && starting && (
        <NewSeasonDialog team={team} savedName={name} onCreate={onSeason} onClose={() => onStarting(false)} />
      )}
      {activating && (
        <ActivationDialog
          label={activating.season.t}
          current={activating.current}
          onConfirm={() => activate(activating.season)}
          onClose={() => setActivating(undefined)}
        />
      )}
    </CardGroup>
  )
}

function SeasonText({ season: { t, ta, tb, s, ms }, mark }: { season: Season; mark: ReactNode }) {
  return (
    <span className="team-row-text">
      <b>{t}</b>
      {mark}
      <small>
        {longSpan(ta, tb)} · {counted(ms.length, 'mesociclo', 'mesociclos')} ·{' '}
        {counted(s.length, 'sesión', 'sesiones')}
      </small>
    </span>
  )
}

interface ArchivedSeasonRowProps {
  teamName: string
  season: Season
  onActivate: () => void
}

function ArchivedSeasonRow({ teamName, season, onActivate }: ArchivedSeasonRowProps) {
  const { store, view, go } = useApp()
  const [deleting, setDeleting] = useState(false)
  const { t, ta } = season

  function showInCalendar() {
    // The calendar opens at the first month of this past season, and leads back to the view `ficha`.
    const ficha = view === 'setteams' ? view : 'setclub'
    patchCalendarStore({ ct: teamName, sv: { team: teamName, t, ficha }, cd: ta, cv: 'm', keepCd: true })
    openAfresh()
    go('cal')
    window.scrollTo(0, 0)
  }

  function remove(choice: FolderRemoval) {
    setDeleting(false)
    const failure = deleteArchivedSeason(teamName, t)
    if (failure) return popWarning(failure)
    void tellOnceArchived(`Temporada ${t} eliminada`)
    const { tree } = getTeamStore()
    queueForTree(store, tree, () => removeTeamFolder(store, tree, teamName, t, '', choice)).catch(error =>
      popWarning(`No se pudo quitar la carpeta de la temporada${messageOf(error)}`),
    )
  }

  return (
    <li>
      <SeasonText season={season} mark={<Badge>Solo lectura</Badge>} />
      <span className="seasons-actions">
        {/* Changes the calendar only after the question about unsaved changes: the user may decide to stay here. */}
        <Button onClick={() => clubLeaveGuard(showInCalendar) || showInCalendar()}>Ver</Button>
        <Button onClick={onActivate}>Activar</Button>
        <IconButton
          k="tr"
          label={`Eliminar la temporada ${t}`}
          title="Eliminar temporada"
          onClick={() => setDeleting(true)}
        />
      </span>
      {deleting && (
        <DeleteArchivedSeasonDialog
          teamName={teamName}
          label={t}
          onConfirm={remove}
          onClose={() => setDeleting(false)}
        />
      )}
    </li>
  )
}

function OrphanArchives({ teamName }: { teamName: string }) {
  function assign(orphan: string) {
    const failure = renameArchiveTeams(new Map([[orphan, teamName]]))
    if (failure) popWarning(failure)
    else void tellOnceArchived(`Temporadas de «${orphan}» asignadas a «${teamName}»`)
  }
  return orphanArchiveTeams().map(orphan => (
    <Note key={orphan}>
      Hay temporadas guardadas de «{orphan}»:{' '}
      <LinkButton onClick={() => assign(orphan)}>Asignarlas a este equipo</LinkButton>
    </Note>
  ))
}

interface ActivationDialogProps {
  label: string
  current: string
  onConfirm: () => Promise<void>
  onClose: () => void
}

function ActivationDialog({ label, current, onConfirm, onClose }: ActivationDialogProps) {
  const { busy, run } = useTask()
  return (
    <ConfirmDialog
      titulo={`Activar la temporada ${label}`}
      texto={`La temporada actual (${current}) pasará a solo lectura y se guardará. La ${label} será la actual, con sus fechas, mesociclos y horarios editables. Podrás volver a activar la anterior cuando quieras.`}
      fixed={busy}
      onClose={onClose}
      botones={
        <Button tipo="acento" disabled={busy} onClick={() => run(onConfirm, messageOf)}>
          {busy ? 'Guardando…' : 'Activar'}
        </Button>
      }
      segunda={
        <Button disabled={busy} onClick={onClose}>
          Cancelar
        </Button>
      }
    />
  )
}
