import { clearSelection } from '../../editor/items/selection.ts'
import { boardContext } from '../../model/context.ts'
import type { Board } from '../../model/types.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { embeddedExercise, embeddedPhaseBoards, renderPhaseThumbs } from '../embed/exercise.ts'
import { openSheet } from '../sheets/open-sheet.tsx'
import { ExportDialog } from './export-dialog.tsx'

/** Opens the dialog for the open board or, inside the planner, for all boards of the exercise. */
export function exportWhatIsOpen(): void {
  if (!embeddedExercise.on) {
    clearSelection()
    openExportDialog([boardContext.board!])
    return
  }
  const boards = embeddedPhaseBoards()
  openExportDialog(boards)
  if (boards.length > 1) void renderPhaseThumbs(boards).then(bumpRev)
}

export function openExportDialog(boards: readonly Board[]): void {
  void openSheet('export', close => <ExportDialog boards={boards} close={close} />)
}
