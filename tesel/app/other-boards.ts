import { session } from '../model/session.ts'
import { leaveToPlanner } from './embed/leave.ts'
import { openLibrary } from './library/open-library.tsx'

/** Where the other boards are: in the planner's exercise, or in the library. */
export function openOtherBoards(): void {
  if (session.embed) void leaveToPlanner()
  else openLibrary()
}
