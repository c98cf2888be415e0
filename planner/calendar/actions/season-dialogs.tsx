import { useState } from 'react'
import { useStore } from 'zustand'
import { markSeasonEndHandled, seasonArchive, seasonEndHandled } from '../../club/base/season-archive.ts'
import { nextSeasonLabel } from '../../club/base/season-rules.ts'
import { useApp } from '../../core/profile/context.ts'
import { isEditor } from '../../core/profile/roles.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { useNamedTeams } from '../../shell/views/nav-lists.ts'
import { closeDialog, closing, usePageState } from './page-state.ts'
import { activateSeason, startNewSeason } from './season-actions.ts'
import { useShownCalendar } from './shown-calendar.ts'

export function ActivateSeasonDialog({ team, t, cur }: { team: string; t: string; cur: string }) {
  return (
    <ConfirmDialog
      onClose={closeDialog}
      titulo={`Activar la temporada ${t}`}
      texto={`La temporada actual (${cur}) de ${team} pasará a solo lectura y se guardará. La ${t} será la actual, con sus fechas, mesociclos y horarios editables. Podrás volver a activar la anterior cuando quieras.`}
      botones={
        <Button tipo="acento" onClick={closing(() => activateSeason(team, t))}>
          Activar
        </Button>
      }
      segunda={<Button onClick={closeDialog}>Cancelar</Button>}
    />
  )
}

/** When a team's season is over, asks once whether to start the next one. */
export function SeasonEndPrompt() {
  const app = useApp()
  const { today } = useShownCalendar()
  const isBusy = usePageState(({ dialog, move }) => !!(dialog ?? move))
  // Teams whose question was answered in this visit: it isn't asked again, even if the answer could not be stored.
  const [dismissed, setDismissed] = useState<readonly string[]>([])
  // Renders this again when the archive changes, which `seasonEndHandled` reads.
  useStore(seasonArchive)
  const ended = useNamedTeams().find(
    team =>
      team.tb && team.tb < today && !dismissed.includes(keyOf(team)) && !seasonEndHandled(team.n, team.t),
  )
  if (!ended || isBusy || !isEditor(app.prof)) return null

  const dismiss = () => {
    setDismissed([...dismissed, keyOf(ended)])
    const failure = markSeasonEndHandled(ended.n, ended.t)
    if (failure) popWarning(failure)
  }
  return (
    <ConfirmDialog
      key={keyOf(ended)}
      onClose={dismiss}
      titulo="Temporada terminada"
      texto={
        <>
          La temporada {ended.t} de <b>{ended.n}</b> ya ha terminado. ¿Empezar la {nextSeasonLabel(ended.t)}?
        </>
      }
      botones={
        <>
          <Button
            tipo="acento"
            onClick={() => {
              dismiss()
              startNewSeason(app, ended.n)
            }}
          >
            Empezar nueva temporada
          </Button>
          <Button onClick={dismiss}>Más tarde</Button>
        </>
      }
    />
  )
}

function keyOf({ n, t }: Team): string {
  return `${n}|${t}`
}
