import { session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { copyBoardsToFolder, moveLibraryItems } from './board-commands.ts'
import { chooseFolderPanel } from './choosers.tsx'
import { boardDescendantFolders, boardFolderName } from './folders.ts'
import { type Panel, stopSelecting } from './panel.ts'
import { boardPhases, phasesByExercise } from './phases.ts'

/** Adds all other phases of the boards' exercises, as the phases of an exercise always move together. */
export function expandToExercises(ids: Iterable<string>): string[] {
  const exercises = phasesByExercise()
  const together = [...ids].flatMap(id => {
    const board = session.saved.get(id)
    if (!board) return []
    const phases = board.tpl ? [] : boardPhases(board, exercises)
    return phases.length ? phases.map(({ id }) => id) : id
  })
  return [...new Set(together)]
}

/** Asks where boards and folders should go, and takes them there; boards alone can be copied instead. */
export async function moveOrCopyItems(
  panel: Panel,
  boards: readonly string[],
  folders: readonly string[],
): Promise<void> {
  const answer = await chooseFolderPanel(describe(boards, folders), {
    off: new Set(folders.flatMap(id => [id, ...boardDescendantFolders(id)])),
    canCopy: !folders.length,
  })
  if (!answer) return
  if (answer.copy) await copyBoardsToFolder(boards, answer.folder)
  else await moveLibraryItems(boards, folders, answer.folder)
  if (panel.state.getState().selecting) stopSelecting(panel)
  bumpRev()
}

function describe(boards: readonly string[], folders: readonly string[]): string {
  const exercises = new Set(boards.map(id => session.saved.get(id)?.ex ?? id))
  if (!folders.length && exercises.size === 1)
    return `mover o copiar «${session.saved.get(boards[0]!)?.title}»`
  if (!boards.length && folders.length === 1) return `mover la carpeta «${boardFolderName(folders[0])}»`
  return `mover ${boards.length + folders.length} elementos`
}
