import { useState } from 'react'
import { counted } from '../../core/base/text.ts'
import { DAYS_IN_TRASH } from '../../core/lists/trash.ts'
import { useApp } from '../../core/profile/context.ts'
import { removeClubTeam } from '../../core/teams/team-sync.ts'
import type { TeamRemoval } from '../../library/filing/removal-choices.ts'
import { type TeamUsage, teamUsage } from '../../library/filing/team-usage.ts'
import { messageOf, useTask } from '../../shell/base/use-task.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import { Modal } from '../../shell/dialogs/modal.tsx'
import { popOutcome } from '../../shell/dialogs/toast.ts'
import type { DraftTeam } from '../base/club-draft.ts'
import { editsClubList } from '../base/club-store.ts'
import { archivedSeasonCount } from '../base/season-archive.ts'
import { IconButton } from '../controls/buttons.tsx'
import { Note } from '../seasons/card-parts.tsx'
import { savedTeam } from '../seasons/saved-team.ts'
import { stopCoaching } from './coaching.ts'
import { RemovalOptions, UsageChips } from './removal-options.tsx'
import { discardTeamCard, removeDraftTeam } from './team-cards.ts'

/** The bin on a team's card. It deletes a group, which is a team of the coach's own. A club team becomes a group instead. */
export function RemoveTeamButton({ team, index }: { team: DraftTeam; index: number }) {
  const [asking, setAsking] = useState(false)
  const close = () => setAsking(false)
  const savedName = savedTeam(team)?.n
  const name = savedName ?? team.n.trim()
  const leaveTexts = editsClubList() ? LEAVE_TEXTS.club : LEAVE_TEXTS.profile
  return (
    <>
      <IconButton
        k="tr"
        label={team.of ? leaveTexts.action : 'Quitar el grupo'}
        onClick={() => setAsking(true)}
      />
      {asking && team.of && (
        <LeaveTeamDialog name={name} clubTeamId={team.of} texts={leaveTexts} onClose={close} />
      )}
      {asking && !team.of && (
        <RemoveGroupDialog
          name={name}
          isSaved={!!savedName}
          onRemove={choice => removeDraftTeam(index, choice)}
          onClose={close}
        />
      )}
    </>
  )
}

/** For a club team: `club` if the administrator takes it out of the club's list, `profile` if a coach stops coaching it. */
const LEAVE_TEXTS = {
  club: {
    title: (name: string) => `¿Quitar «${name}» del club?`,
    text: 'A quien lleve este equipo (tú también) se le queda como equipo propio, con sus horarios y días: no se pierde nada. Ya no se podrá elegir de la lista del club.',
    action: 'Quitar del club',
    running: 'Quitando…',
    done: (name: string) => `«${name}» ya no es del club`,
  },
  profile: {
    title: (name: string) => `¿Dejar «${name}»?`,
    text: 'El equipo pasa a ser un equipo propio, con todos sus horarios, mesociclos, días libres y carpetas: no se pierde nada. Dejará de ser un equipo del club para ti y podrás volver a llevarlo cuando quieras.',
    action: 'Dejar el equipo',
    running: 'Dejando…',
    done: (name: string) => `«${name}» ya es un equipo tuyo, sin la etiqueta Admin`,
  },
}

interface LeaveTeamDialogProps {
  name: string
  clubTeamId: string
  texts: typeof LEAVE_TEXTS.club
  onClose: () => void
}

function LeaveTeamDialog({ name, clubTeamId, texts, onClose }: LeaveTeamDialogProps) {
  const app = useApp()
  const { busy, run } = useTask()

  async function leave() {
    const failure = await (editsClubList() ? removeClubTeam(clubTeamId) : stopCoaching(app, clubTeamId))
    popOutcome(failure, texts.done(name))
    if (!failure) discardTeamCard()
  }

  return (
    <ConfirmDialog
      titulo={texts.title(name)}
      texto={texts.text}
      fixed={busy}
      onClose={onClose}
      botones={
        <>
          <Button peligro disabled={busy} onClick={() => run(leave, messageOf)}>
            {busy ? texts.running : texts.action}
          </Button>
          <Button disabled={busy} onClick={onClose}>
            Cancelar
          </Button>
        </>
      }
    />
  )
}

interface RemoveGroupDialogProps {
  name: string
  /** A group that was never saved has nothing filed, even if it bears a saved team's name. */
  isSaved: boolean
  onRemove: (choice: TeamRemoval) => void
  onClose: () => void
}

const NO_USAGE: TeamUsage = { folders: [], items: [], days: 0 }

function RemoveGroupDialog({ name, isSaved, onRemove, onClose }: RemoveGroupDialogProps) {
  const [usage] = useState(() => (isSaved ? teamUsage(name) : NO_USAGE))
  const [choice, setChoice] = useState<TeamRemoval>('days')
  const [confirming, setConfirming] = useState(false)
  const seasons = isSaved ? archivedSeasonCount(name) : 0

  if (confirming)
    return (
      <ConfirmDialog
        titulo="¿Seguro que quieres quitar también sus entrenamientos?"
        texto={`Los entrenamientos de la carpeta del equipo irán a la papelera durante ${DAYS_IN_TRASH} días y podrás recuperarlos desde ahí. Se aplica al momento.`}
        onClose={onClose}
        botones={
          <>
            <Button tipo="acento" peligro onClick={() => onRemove('all')}>
              Sí, quitar el equipo y sus entrenamientos
            </Button>
            <Button onClick={onClose}>Cancelar</Button>
          </>
        }
      />
    )
  return (
    <Modal onClose={onClose}>
      <h3>¿Quitar el grupo{name && ` «${name}»`}?</h3>
      {usage.items.length + usage.days > 0 ? (
        <>
          <UsageChips usage={usage} all />
          <RemovalOptions usage={usage} choice={choice} onChange={setChoice}>
            {choice === 'all' && 'Te pedirá confirmar.'}
          </RemovalOptions>
        </>
      ) : (
        <p className="svm">Se borrarán también sus mesociclos y horarios.</p>
      )}
      {seasons > 0 && (
        <Note>
          También se borrará lo guardado de {counted(seasons, 'temporada anterior', 'temporadas anteriores')}{' '}
          (mesociclos y horarios).
        </Note>
      )}
      <div className="nmbtns">
        <Button peligro onClick={() => (choice === 'all' ? setConfirming(true) : onRemove(choice))}>
          Quitar equipo
        </Button>
        <Button onClick={onClose}>Cancelar</Button>
      </div>
    </Modal>
  )
}
