import { session } from '../model/session.ts'
import { leaveToPlanner } from './embed/leave.ts'
import { libraryLoaded } from './library/loading.ts'
import { openLibrary } from './library/open-library.tsx'

/** Where the other boards are: in the planner's exercise, or in the library, which may still be loading. */
export async function openOtherBoards(): Promise<void> {
  if (session.embed) return leaveToPlanner()
  await libraryLoaded()
  openLibrary()
}
