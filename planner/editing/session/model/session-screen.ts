import { createStore } from 'zustand/vanilla'
import { dropDestination } from '../../editor/editor-host.ts'
import type { SyncItem } from '../../editor/library-sync.ts'
import type { MoveOrCopy } from './session-filing.ts'

/** The name and folder of a session that is saved for the first time. */
export interface SaveForm {
  readonly name: string
  /** A folder's id, `TEAM_FOLDER`, or empty for none. */
  readonly fid: string
  /** The editor closes after the save. */
  readonly leaving: boolean
}

/** The automatic folder of the session's team, which may not exist yet. */
export const TEAM_FOLDER = '__team'

export type SessionDialog =
  | { readonly k: 'leave' }
  | { readonly k: 'save'; readonly form: SaveForm; readonly status?: 'busy' | 'failed' }
  | { readonly k: 'move'; readonly path: string; answer(choice: MoveOrCopy): void }
  | {
      readonly k: 'sync'
      readonly items: readonly SyncItem[]
      /** Gets the items that the library has taken over. */
      onUpdated(items: readonly SyncItem[]): void
      onDone(): void
      onDiscard?(): void
    }
  | { readonly k: 'name' | 'cats' | 'mats'; readonly bid: string }

/** What the session editor shows besides the session; none of it is stored or undone. */
interface SessionScreenState {
  readonly note: string
  readonly dialog: SessionDialog | undefined
  readonly saving: boolean
  /** The coach wants to leave as soon as the save has ended. */
  readonly leaving: boolean
  /** Where a new session is to be filed. */
  readonly targetFolder: string
  readonly addMenuOpen: boolean
  /** Ids of blocks. */
  readonly folded: ReadonlySet<string>
}

export function createSessionScreen(
  first: Pick<SessionScreenState, 'note' | 'targetFolder' | 'addMenuOpen'>,
) {
  const store = createStore<SessionScreenState>(() => ({
    ...first,
    dialog: undefined,
    saving: false,
    leaving: false,
    folded: new Set(),
  }))

  return {
    ...store,
    setNote: (note: string) => store.setState({ note }),
    openDialog: (dialog: SessionDialog | undefined) => store.setState({ dialog }),

    /** Closes the dialog; the editor stays open. */
    cancelDialog(): void {
      dropDestination()
      store.setState({ dialog: undefined })
    },

    setFolded(ids: readonly string[], isFolded: boolean): void {
      const others = [...store.getState().folded].filter(id => !ids.includes(id))
      store.setState({ folded: new Set(isFolded ? [...others, ...ids] : others) })
    },
  }
}

export type SessionScreen = ReturnType<typeof createSessionScreen>
