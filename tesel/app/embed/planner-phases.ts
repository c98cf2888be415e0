import { svg } from '../../../common/markup.ts'
import { confirmBox } from '../../editor/dialogs/boxes.ts'
import type { PhaseBoard, Phases } from '../../editor/overlays/phases-panel.tsx'
import { boardContext } from '../../model/context.ts'
import { boardPhases } from '../library/phases.ts'
import {
  addEmbeddedPhase,
  deleteOpenPhase,
  embeddedExercise,
  embeddedPhaseLabel,
  isNormalExercise,
  nextFreePhaseIndex,
  phaseIndexOf,
  phaseShortLabel,
  switchEmbeddedPhase,
} from './exercise.ts'

/** What the phases panel shows about the planner's exercise, and what its buttons do. */
export function plannerPhases(): Phases | null {
  const { board } = boardContext
  if (!embeddedExercise.on || !board) return null
  const open = phaseIndexOf(board)
  const boards = boardPhases(board)
  const entries: (PhaseBoard & { index: number })[] = [
    ...boards.map(phase => {
      const index = phaseIndexOf(phase)
      return { ...named(index), on: index === open, run: () => switchEmbeddedPhase(phase) }
    }),
    ...embeddedExercise.fotos.map(index => ({
      ...named(index),
      title: `${embeddedPhaseLabel(index)}: es una foto (se cambia en Norba)`,
      disabled: true,
      run() {},
    })),
  ]
  const [title, addLabel, removeLabel] = isNormalExercise()
    ? ['Pizarras', 'Añadir pizarra', 'Borrar esta pizarra']
    : ['Fases', 'Añadir fase', 'Borrar esta fase']
  return {
    title,
    current: phaseShortLabel(open),
    boards: entries.sort((a, b) => a.index - b.index),
    add: { label: addLabel, disabled: nextFreePhaseIndex() === null, run: addEmbeddedPhase },
    remove: {
      label: removeLabel,
      title: `Borrar «${embeddedPhaseLabel(open)}»`,
      disabled: open === 0 || boards.length < 2,
      run: () => void deleteAfterAsking(),
    },
  }
}

function named(index: number) {
  return { index, text: phaseShortLabel(index), label: embeddedPhaseLabel(index) }
}

async function deleteAfterAsking(): Promise<void> {
  const board = boardContext.board!
  const sure = await confirmBox(
    svg`¿Borrar «${embeddedPhaseLabel(phaseIndexOf(board))}»? Las demás pizarras del ejercicio se quedan.`,
    [
      { t: 'Cancelar', v: false, cls: 'ghost' },
      { t: 'Borrar', v: true, cls: 'primary' },
    ],
  )
  if (sure && boardContext.board === board) deleteOpenPhase()
}
