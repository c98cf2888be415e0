import { takeEntryAway } from '../../../common/history-entry.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { oneAtATime } from '../one-at-a-time.ts'
import { type BoardPrefs, validatePrefs } from '../valid-profile.ts'
import type { PlannerInit } from './init.ts'

/** What the board tells the planner around it. */
export type ToPlanner =
  | { type: 'ready' | 'close' }
  | { type: 'prefs'; prefs: BoardPrefs }
  /** Unsaved work, with the fields of the `init` message that will bring it back. */
  | { type: 'keep'; work: PlannerInit }
  | { type: 'save'; board: Board; image: string; title: string }
  | { type: 'save'; fases: SavedPhase[]; title: string }

export interface SavedPhase {
  /** Which of the exercise's pictures it is, from 0. */
  n: number
  board: Board
  /** A PNG as a data URL. */
  image: string
}

export function postToPlanner(message: ToPlanner): void {
  if (window.parent === window) return
  try {
    window.parent.postMessage({ source: 'velmar-tesel', ...message }, location.origin)
  } catch {
    // The planner is gone; there is nobody to tell.
  }
}

/** Asks the planner to remove the frame, after taking this page's own entry out of the browser's history. */
export const postClose = oneAtATime(async () => {
  await takeEntryAway()
  postToPlanner({ type: 'close' })
})

export function postPrefs(): void {
  postToPlanner({ type: 'prefs', prefs: validatePrefs(session.profile) })
}
