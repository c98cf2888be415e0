import './card-parts.css'
import { counted } from '../../core/base/text.ts'
import type { Mesocycle } from '../../core/time/seasons.ts'
import type { FolderRemoval } from '../../library/filing/removal-choices.ts'
import { teamFolderInfo } from '../../library/filing/team-usage.ts'
import { Button } from '../../shell/controls/button.tsx'
import { ConfirmDialog } from '../../shell/dialogs/confirm-dialog.tsx'
import type { DraftTeam } from '../base/club-draft.ts'
import { savedTeam } from './saved-team.ts'
import { slotsOf } from './timetable.ts'

/** Deleting a mesocycle or a season asks what becomes of the sessions in its folder. */

const EMPTY_FOLDER = 'Su carpeta, que está vacía, se borrará también. '
const DAYS_STAY = 'Los entrenamientos puestos en días no se borran.'

interface DeleteDialogProps {
  onConfirm: (choice: FolderRemoval) => void
  onClose: () => void
}

export function DeleteMesocycleDialog({
  team,
  cycle,
  onConfirm,
  onClose,
}: DeleteDialogProps & { team: DraftTeam; cycle: Mesocycle }) {
  const saved = savedTeam(team)
  const savedCycle = saved?.ms.find(({ id }) => id === cycle.id)
  const folder = saved && savedCycle && teamFolderSummary(saved.n, saved.t, savedCycle.n)
  const name = cycle.n.trim()
  const folderText = folder?.content
    ? `Su carpeta tiene ${folder.content}. ¿Qué hacemos con su contenido? `
    : folder && EMPTY_FOLDER
  return (
    <ConfirmDialog
      titulo={name ? `¿Eliminar «${name}»?` : '¿Eliminar el mesociclo?'}
      texto={
        lostSlotsText(slotsOf(team, cycle).filter(({ m }) => m.length === 1).length) +
        (folderText ?? '') +
        DAYS_STAY
      }
      onClose={onClose}
      botones={<Choices folder={folder} plain="Eliminar" onConfirm={onConfirm} />}
      segunda={<Button onClick={onClose}>Cancelar</Button>}
    />
  )
}

function lostSlotsText(count: number): string {
  if (!count) return ''
  return count === 1
    ? 'Se borrará también la sesión que solo vale en este mesociclo. '
    : `Se borrarán también las ${count} sesiones que solo valen en este mesociclo. `
}

export function DeleteArchivedSeasonDialog({
  teamName,
  label,
  onConfirm,
  onClose,
}: DeleteDialogProps & { teamName: string; label: string }) {
  const folder = teamFolderSummary(teamName, label, '')
  const folderText = folder?.content
    ? `Su carpeta tiene ${folder.content} (contando los mesociclos). ¿Qué hacemos con su contenido? `
    : folder && EMPTY_FOLDER
  return (
    <ConfirmDialog
      titulo={`Eliminar la temporada ${label}`}
      texto={`Se eliminará la temporada ${label} con sus mesociclos y horarios. ${folderText ?? ''}${DAYS_STAY} No se puede deshacer.`}
      onClose={onClose}
      botones={<Choices folder={folder} plain="Sí, eliminar" onConfirm={onConfirm} />}
      segunda={<Button onClick={onClose}>No, volver</Button>}
    />
  )
}

interface ChoicesProps extends Pick<DeleteDialogProps, 'onConfirm'> {
  folder: FolderSummary | undefined
  /** The text of the only button, when there is nothing to choose. */
  plain: string
}

function Choices({ folder, plain, onConfirm }: ChoicesProps) {
  if (!folder?.content)
    return (
      <Button peligro onClick={() => onConfirm('keep')}>
        {plain}
      </Button>
    )
  return (
    <div className="team-buttons">
      <Button peligro onClick={() => onConfirm('all')}>
        Borrar también los entrenamientos
      </Button>
      <Button onClick={() => onConfirm('keep')}>
        {folder.parent ? `Conservarlos en «${folder.parent}»` : 'Conservarlos sueltos'}
      </Button>
    </div>
  )
}

interface FolderSummary {
  /** "3 entrenamientos y 1 subcarpeta"; empty for an empty folder. */
  readonly content: string
  readonly parent: string
}

function teamFolderSummary(teamName: string, label: string, cycleName: string): FolderSummary | undefined {
  const folder = teamFolderInfo(teamName, label, cycleName)
  if (!folder) return undefined
  const [sessions, subfolders] = [folder.items.length, folder.normales.length]
  const content =
    counted(sessions, 'entrenamiento', 'entrenamientos') +
    (subfolders ? ` y ${counted(subfolders, 'subcarpeta', 'subcarpetas')}` : '')
  return { content: sessions || subfolders ? content : '', parent: folder.parentName }
}
