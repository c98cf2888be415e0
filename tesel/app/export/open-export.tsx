import { clearSelection } from '../../editor/selection.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { embeddedExercise, embeddedPhaseBoards, renderPhaseThumbs } from '../embed/exercise.ts'
import { openSheet } from '../sheets/open-sheet.tsx'
import { ExportDialog } from './export-dialog.tsx'

/** The open board, or all boards of the planner's exercise. */
export function exportWhatIsOpen(): void {
  const boards = embeddedExercise.on ? embeddedPhaseBoards() : []
  openExportDialog(boards)
  if (boards.length > 1) void renderPhaseThumbs(boards).then(bumpRev)
}

/** Pictures of the given boards; of the open one without any. */
export function openExportDialog(boards: readonly Board[] = []): void {
  if (!boards.length) clearSelection()
  void openSheet('export', close => <ExportDialog boards={boards} close={close} />)
}
