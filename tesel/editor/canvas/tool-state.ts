import { renderBoard } from '../../model/render-board.ts'
import { selectItem, session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'
import { clearSelection } from '../items/selection.ts'
import { cancelGesture } from './gesture.ts'
import { paintLayer } from './stage-layers.ts'

/** The active tool, and the full-screen tray that it comes from. */

/** Activates a tool. Null, or the tool already active, goes back to selecting. */
export function pickTool(key: string | null): void {
  const before = session.tool
  const tool = !key || key === before ? 'select' : key
  // Drops what the last tool had only begun.
  cancelGesture()
  session.tool = tool
  session.conePick = []
  paintLayer('gTemp')
  if (tool !== 'select' || before !== 'select') selectItem(null)
  renderBoard()
  // When a tool is put away in full screen, the dock comes back with its tray closed.
  if (!session.fs || tool !== 'select' || before === 'select') return
  session.trayCat = ''
  if (session.fsmin) setTrayCollapsed(false, 'tab')
  else bumpRev()
}

/** Folds or unfolds dock and tray in full screen. Unfolding clears the selection, unless a hovering mouse did it. */
export function setTrayCollapsed(collapsed: boolean, opener: 'tab' | 'hover' = 'tab'): void {
  if (!collapsed && opener !== 'hover') clearSelection()
  if (!session.fs) return
  session.fsmin = collapsed
  session.fsOpenBy = collapsed ? null : opener
  bumpRev()
}

/** Folds the tray to make room for the popover. Called at each render, so it must do nothing if the tray is folded. */
export function collapseTray(): void {
  if (session.fs && !session.fsmin && session.fsOpenBy !== 'hover') setTrayCollapsed(true)
}

/** Lines, zones and measures are drawn from one point to another. */
export function isDragTool(): boolean {
  return /^(line|zone|meas):/.test(session.tool)
}

export function isConeTool(): boolean {
  return session.tool.startsWith('cone:')
}
