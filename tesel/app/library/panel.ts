import { createContext, useContext } from 'react'
import { createStore } from '../../model/create-store.ts'
import type { Board, BoardFolder } from '../../model/types.ts'
import { useRev } from '../../model/ui-store.ts'
import { beginAtTop } from '../sheets/begin-at-top.ts'
import { type LibraryFilter, noFilter } from './filters.ts'
import { findFolder } from './folders.ts'

/** What the library panel is showing. It begins anew each time the panel opens. */
interface PanelState {
  /** The folder whose content is listed; null is the root. */
  folder: string | null
  /** What stands in the search field. Once the coach stops typing, it becomes the `query` for which the list is searched. */
  typed: string
  query: string
  /** A tap on a card marks it, instead of opening it. */
  selecting: boolean
  boards: ReadonlySet<string>
  folders: ReadonlySet<string>
  filter: LibraryFilter
  showsFilters: boolean
  showsTree: boolean
  /** What a finger is carrying to another folder. */
  dragged: Dragged | null
}

interface Dragged {
  /** Where the finger is. */
  x: number
  y: number
  label: string
  thumb: string | undefined
  /** The panel shows no place where a card can be dropped into the root folder, so one has to be added. */
  needsRoot: boolean
}

export interface Panel {
  state: ReturnType<typeof createPanelState>
  /** If set, the coach marks which of these boards go into a backup. `done` is called once it is saved. */
  backup: { boards: readonly Board[]; done: () => void } | null
  /** The element that scrolls. */
  body: { current: HTMLDivElement | null }
  close: () => void
}

export function createPanel(backup: Panel['backup'], close: () => void): Panel {
  const state = createPanelState(backup ? { selecting: true, boards: idsOf(backup.boards) } : {})
  return { state, backup, body: { current: null }, close }
}

export function idsOf(boards: readonly Board[]): ReadonlySet<string> {
  return new Set(boards.map(({ id }) => id))
}

export const PanelContext = createContext<Panel | null>(null)

export function usePanel(): Panel {
  return useContext(PanelContext)!
}

/** Shows the list of a folder from its top. If it is another folder than before, the filters are cleared. */
export function showFolder(panel: Panel, folder: string | null): void {
  const { state } = panel
  if (folder !== state.getState().folder) state.setState({ folder, filter: noFilter, showsFilters: false })
  beginAtTop(panel.body.current)
}

/** The folder that is shown, or the root (null) if that folder has been deleted. */
export function shownFolder({ state }: Panel): string | null {
  return findFolder(state.getState().folder)?.id ?? null
}

export function useShownFolder(): BoardFolder | undefined {
  const folder = usePanel().state(state => state.folder)
  useRev()
  return findFolder(folder)
}

/** Shows a folder that was chosen in the tree, and ends the search. */
export function jumpToFolder(panel: Panel, folder: string | null): void {
  panel.state.setState({ showsTree: false, typed: '', query: '' })
  showFolder(panel, folder)
}

const nothing: ReadonlySet<string> = new Set()

export function startSelecting({ state }: Panel): void {
  state.setState({ selecting: true, boards: nothing, folders: nothing })
}

export function stopSelecting({ state }: Panel): void {
  state.setState({ selecting: false, boards: nothing, folders: nothing })
}

export function clearMarks({ state }: Panel): void {
  state.setState({ boards: nothing, folders: nothing })
}

export function toggleMark({ state }: Panel, kind: 'boards' | 'folders', id: string): void {
  const marked = new Set(state.getState()[kind])
  if (!marked.delete(id)) marked.add(id)
  state.setState({ [kind]: marked })
}

function createPanelState(begin: Partial<PanelState>) {
  return createStore<PanelState>()(() => ({
    folder: null,
    typed: '',
    query: '',
    selecting: false,
    boards: nothing,
    folders: nothing,
    filter: noFilter,
    showsFilters: false,
    showsTree: false,
    dragged: null,
    ...begin,
  }))
}
