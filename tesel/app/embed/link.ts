import { boardContext } from '../../model/context.ts'
import { draftKeeper } from '../../model/draft.ts'
import { drawingFonts } from '../../model/export-image.ts'
import { renderBoard } from '../../model/render-board.ts'
import { session } from '../../model/session.ts'
import { embeddedExercise, phaseIndexOf, unsavedPhases } from './exercise.ts'
import { applyPlannerInit, type PlannerInit } from './init.ts'
import { stepBackOrLeave } from './leave.ts'
import { postToPlanner } from './messages.ts'

let isListening = false

/** Listens to the planner around this page, and tells it that the board is ready. Returns a function that stops this. */
export function listenToPlanner(): () => void {
  if (isListening) return () => {}
  isListening = true
  window.addEventListener('message', hear)
  window.addEventListener('beforeunload', askBeforeClosing)
  draftKeeper.keep = keepWithPlanner
  // Loaded now, since the network may be gone when the pictures are painted.
  void drawingFonts()
  postToPlanner({ type: 'ready' })
  return () => {
    window.removeEventListener('message', hear)
    window.removeEventListener('beforeunload', askBeforeClosing)
    isListening = false
  }
}

/** Sends unsaved boards to the planner, which keeps them in case this page is closed. */
async function keepWithPlanner(): Promise<void> {
  if (!session.dirty || !embeddedExercise.on) return
  const open = boardContext.board!
  postToPlanner({
    type: 'keep',
    work: { title: open.title, cur: phaseIndexOf(open), fases: unsavedPhases() },
  })
}

/** Makes the browser ask before it closes a page with unsaved boards. */
function askBeforeClosing(event: BeforeUnloadEvent): void {
  if (session.dirty) event.preventDefault()
}

function hear({ source, origin, data }: MessageEvent): void {
  if (source !== window.parent || origin !== location.origin || data?.source !== 'velmar-norba') return
  if (data.type === 'init') applyPlannerInit(data as PlannerInit)
  if (data.type === 'init' && data.unsaved) markUnsaved()
  if (data.type === 'back') stepBackOrLeave()
  if (data.type === 'refused') markUnsaved()
  if (data.type === 'safe') keepClearOf(data as Record<string, unknown>)
  // The height of the phone's keyboard, which this page can't find out inside a frame.
  if (data.type === 'kb') window.__velmarKb?.(pixels(data.px))
}

/** The planner's exercise lacks the open boards: they count as unsaved, so that the coach is asked before leaving. */
function markUnsaved(): void {
  session.dirty = true
  renderBoard()
}

/** Notches and system bars cover edges of the page. A frame can't see them, so the planner sends their sizes. */
function keepClearOf(insets: Record<string, unknown>): void {
  for (const side of ['l', 't', 'r', 'b'])
    document.documentElement.style.setProperty(`--sa-${side}`, `${pixels(insets[side])}px`)
}

function pixels(value: unknown): number {
  return Math.max(0, Number.isFinite(value) ? (value as number) : 0)
}
