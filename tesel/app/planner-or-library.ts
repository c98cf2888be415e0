import { ArrowLeft } from 'lucide'
import { iconDrawing, outlineIcon } from '../../common/outline-icon.ts'
import { UI_ICONS } from '../editor/controls/icons.ts'
import { session } from '../model/session.ts'
import { leaveToPlanner } from './embed/leave.ts'
import { saveToPlanner } from './embed/save.ts'
import { openLibrary } from './library/open-library.tsx'
import { saveCommand } from './library/save-board.ts'

/** If the planner shows this page, boards belong to its exercise, otherwise to the library of this device. */

const BACK = outlineIcon(iconDrawing(ArrowLeft), 1.9)
/** The button that leads to the other boards, or back to the exercise. */
export const OTHER_BOARDS = session.embed
  ? { title: 'Volver al ejercicio', icon: BACK, onClick: leaveToPlanner }
  : { title: 'Mis pizarras', icon: UI_ICONS.boards, onClick: openLibrary }

export function saveOpenBoard(): void {
  void (session.embed ? saveToPlanner() : saveCommand())
}
