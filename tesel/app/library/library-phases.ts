import { svg } from '../../../common/markup.ts'
import { openBoard } from '../../editor/commands/open-board.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import type { Phases } from '../../editor/overlays/phases-panel.tsx'
import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import type { Board } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { oneAtATime } from '../one-at-a-time.ts'
import { deleteBoards } from './board-commands.ts'
import { addPhase, openPhases, phaseBadge, phaseLabel } from './phases.ts'
import { confirmUnsaved, saveBoard } from './save-board.ts'

/** What the phases panel shows about the open board's exercise, and what its buttons do. */
export function libraryPhases(): Phases | null {
  const { board } = boardContext
  if (!board) return null
  const boards = openPhases(board)
  const place = placeOf(board, boards)
  return {
    title: 'Fases',
    current: shortLabel(place),
    boards: boards.map(({ id }, i) => ({
      text: shortLabel(i),
      label: phaseLabel(i),
      on: i === place,
      run: () => void switchPhase(id),
    })),
    add: { label: 'Añadir fase', run: () => void addPhaseFromEditor() },
    remove: {
      label: 'Borrar esta pizarra del ejercicio',
      disabled: boards.length < 2,
      run: () => void deletePhaseBoard(),
    },
  }
}

/** Opens a board of the library, and stores its id as the last one opened. */
export function openFromLibrary(board: Board): void {
  openBoard(board)
  void boardStore.set('lastId', board.id)
}

async function switchPhase(id: string): Promise<void> {
  if (id === boardContext.board?.id || !session.saved.has(id) || !(await confirmUnsaved())) return
  const board = session.saved.get(id)
  if (board) openFromLibrary(board)
}

/** Saves the open board and opens a copy of it as the next phase. */
const addPhaseFromEditor = oneAtATime(async () => {
  const { board } = boardContext
  if (!board) return
  if (board.tpl) return showToast('Las plantillas no tienen fases: crea una pizarra desde ella')
  if (!(await saveBoard(false))) return
  const phase = await addPhase(session.saved.get(board.id)!)
  if (!phase) return
  openFromLibrary(phase)
  showToast(`${phaseBadge(phase)} creada: es una copia de la anterior, mueve lo que cambia`)
})

/** Deletes the open board and opens the phase before it or, if it was the first, the one after. */
async function deletePhaseBoard(): Promise<void> {
  const board = boardContext.board!
  const phases = openPhases(board)
  const place = placeOf(board, phases)
  const next = phases[place - 1] ?? phases[place + 1]
  if (!next) return
  const label = phaseLabel(place)
  const sure = await confirmBox(
    svg`¿Borrar «${label}»? Las demás pizarras del ejercicio se quedan. No se puede deshacer.`,
    [
      { t: 'Cancelar', v: false, cls: 'ghost' },
      { t: 'Borrar', v: true, cls: 'primary' },
    ],
  )
  if (!sure || boardContext.board !== board) return
  await deleteBoards([board])
  openFromLibrary(next)
  showToast(`${label} borrada`)
}

function shortLabel(place: number): string {
  return place ? String(place) : 'Ini'
}

function placeOf({ id }: Board, phases: readonly Board[]): number {
  return phases.findIndex(phase => phase.id === id)
}
