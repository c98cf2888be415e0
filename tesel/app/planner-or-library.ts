import { session } from '../model/session.ts'
import { leaveToPlanner } from './embed/leave.ts'
import { saveToPlanner } from './embed/save.ts'
import { openLibrary } from './library/open-library.tsx'
import { saveCommand } from './library/save-board.ts'

/** Boards belong to the planner's exercise when it shows this page, and else to the library. */

export function openOtherBoards(): void {
  if (session.embed) void leaveToPlanner()
  else openLibrary()
}

export function saveOpenBoard(): void {
  void (session.embed ? saveToPlanner() : saveCommand())
}
