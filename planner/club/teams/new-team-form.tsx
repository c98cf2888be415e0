import { useState } from 'react'
import { sameJson } from '../../core/base/same-json.ts'
import { addClubTeam } from '../../core/teams/save-teams.ts'
import { firstFreeTeamColour } from '../../core/teams/team-lists.ts'
import type { TeamBasics } from '../../core/teams/team-model.ts'
import { clubTeams } from '../../core/teams/team-store.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { useUnsavedGuard } from '../../shell/dialogs/edit-guard.tsx'
import { FloatingOkCancel } from '../../shell/dialogs/floating-ok-cancel.tsx'
import { TeamFields } from './team-fields.tsx'

/** Adds a team to the club's list. `onClose` gets its id, or nothing when none was made. */
export function NewTeamForm({ onClose }: { onClose: (id?: string) => void }) {
  const [untouched] = useState<TeamBasics>(() => ({ n: '', m: '', k: firstFreeTeamColour(clubTeams()) }))
  const [team, setTeam] = useState(untouched)
  const { busy, error, setError, run } = useTask()
  const name = team.n.trim()

  const changed = () => !sameJson({ ...team, n: name }, untouched)
  // Once the team is being saved, it is too late to cancel.
  const cancel = () => busy || onClose()
  const create = () =>
    run(async () => {
      const added = await addClubTeam(team)
      if (typeof added === 'string') setError(added)
      else onClose(added.id)
    }, messageOf)

  const { zona, aviso } = useUnsavedGuard({
    activo: !busy,
    cambiado: changed,
    guardar: create,
    descartar: cancel,
    que: name ? `«${name}»` : 'el equipo nuevo',
  })

  return (
    <div ref={zona} className="team-stack new-team-form">
      <TeamFields
        team={team}
        nameLabel="Nombre del equipo"
        error={error}
        onChange={patch => setTeam({ ...team, ...patch })}
        onEnter={create}
      />
      <FloatingOkCancel
        ok={busy ? 'Guardando…' : 'Crear equipo'}
        cambiado={() => !busy && changed()}
        onOk={create}
        onCancel={cancel}
      />
      {aviso}
    </div>
  )
}
