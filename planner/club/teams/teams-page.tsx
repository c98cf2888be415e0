import './teams-page.css'
import { useApp } from '../../core/profile/context.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { PageHeader } from '../../shell/controls/page-header.tsx'
import { useClubDraft } from '../base/club-draft.ts'
import { saveClubTeams } from '../base/club-saving.ts'
import { IconButton } from '../controls/buttons.tsx'
import { LeaveDialog } from '../controls/leave-dialog.tsx'
import { CoachTeamsSection } from './coach-teams-section.tsx'

export function TeamsPage() {
  const { go } = useApp()
  const draft = useClubDraft()
  const { busy, run } = useTask()
  return (
    <>
      <PageHeader
        volver="Calendario"
        onVolver={() => go('cal')}
        titulo="Equipos y horarios"
        derecha={
          <span className="teams-page-save">
            <IconButton
              k="sa"
              label="Guardar"
              disabled={busy}
              onClick={() => run(saveClubTeams, messageOf)}
            />
          </span>
        }
      />
      {draft && <CoachTeamsSection />}
      <LeaveDialog
        texto="Hay cambios sin guardar en tus equipos. Si sales ahora, se perderán."
        save={saveClubTeams}
      />
    </>
  )
}
