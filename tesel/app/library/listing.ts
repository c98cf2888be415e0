import { foldText } from '../../../common/text.ts'
import { session } from '../../model/session.ts'
import type { Board } from '../../model/types.ts'
import { filterBoards, type LibraryFilter, newestFirst } from './filters.ts'
import { boardFolder } from './folders.ts'
import { exerciseCards } from './phases.ts'

/** What the library lists. It is worked out at each rendering, because boards are changed in place. */
export interface Listing {
  /** The templates whose title matches the search, the newest first. */
  templates: readonly Board[]
  /** The other boards that match the search and the filters; of each exercise, only one phase. */
  boards: readonly Board[]
  /** The same boards by the folder they lie in; null is the root. */
  byFolder: BoardsByFolder
}

type BoardsByFolder = ReadonlyMap<string | null, readonly Board[]>

export function listLibrary(query: string, filter: LibraryFilter, openId?: string): Listing {
  const found = findBoards(query)
  const passing = filterBoards(
    found.filter(({ tpl }) => !tpl),
    filter,
  )
  const boards = exerciseCards(passing, openId)
  return { templates: found.filter(({ tpl }) => tpl), boards, byFolder: groupByFolder(boards) }
}

/** Boards and templates whose title holds the words, the newest first. */
export function findBoards(query: string, boards: Iterable<Board> = session.saved.values()): Board[] {
  const wanted = foldText(query)
  return [...boards].filter(({ title }) => foldText(title).includes(wanted)).sort(newestFirst)
}

export function groupByFolder(boards: Iterable<Board>): BoardsByFolder {
  const folders = new Map<string | null, Board[]>()
  for (const board of boards) {
    const folder = boardFolder(board)
    const content = folders.get(folder)
    if (content) content.push(board)
    else folders.set(folder, [board])
  }
  return folders
}
