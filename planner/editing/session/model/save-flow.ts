import type { Block } from '../../../core/blocks/block.ts'
import { isDeviceFull } from '../../../core/cloud/cloud-error.ts'
import { getFolderStore } from '../../../core/folders/folder-store.ts'
import { flattenFolders } from '../../../core/folders/folder-tree.ts'
import { popToast } from '../../../shell/dialogs/toast.ts'
import { dropDestination, type EditorHost } from '../../editor/editor-host.ts'
import type { SyncItem } from '../../editor/library-sync.ts'
import type { Recovery } from '../../editor/recovery.ts'
import type { WorkingCopy } from '../../editor/working-copy.ts'
import { drawingEnded } from '../../frames/drawing.ts'
import { createLibraryWatch } from './library-changes.ts'
import { filingTeam, type MoveOrCopy } from './session-filing.ts'
import { type SaveResult, type SessionSaver, withSaveResults } from './session-saver.ts'
import { type SaveForm, type SessionScreen, TEAM_FOLDER } from './session-screen.ts'
import { isSessionDirty, type SessionEditorState } from './session-state.ts'

interface SaveFlowParts {
  readonly host: EditorHost
  readonly copy: WorkingCopy<SessionEditorState>
  readonly screen: SessionScreen
  readonly write: SessionSaver
  readonly recovery: Recovery
  /** Leaves the editor, but asks first if something was edited while the save ran. */
  requestLeave(): void
  discardAndLeave(): void
}

const NOTHING_TO_SAVE = 'No hay ejercicios que guardar.'

/** What the buttons that save do: they open the dialogs that are needed, and save the session. */
export function createSaveFlow({
  host,
  copy,
  screen,
  write,
  recovery,
  requestLeave,
  discardAndLeave,
}: SaveFlowParts) {
  const library = createLibraryWatch(host)
  const libraryChanges = () => library.lookUp(copy.versions.getState())(copy.get().blocks)

  /** Returns whether the session was saved. `quiet` leaves out the question about the library. */
  async function saveSession({ asCopy = false, quiet = false, folder = '' } = {}): Promise<boolean> {
    if (host.readOnly || screen.getState().saving || refusesEmpty()) return false
    const before = copy.get()
    screen.setState({ saving: true, leaving: false, note: '' })
    recovery.flush()
    const changesOf = quiet || asCopy ? undefined : library.lookUp(copy.versions.getState())
    let changes: readonly SyncItem[] = []
    try {
      const { clean } = copy.versions.getState()
      const result = await write(before, { clean, asCopy, targetFolder: folder, askMoveOrCopy })
      if (!result) return false
      takeOver(before, result)
      if (result.copiedTo) popToast(`Copia creada en «${result.copiedTo}»`)
      if (result.unplaced) throw result.unplaced
      // Awaited before "Guardado" shows, so that a coach who leaves as soon as it does is still asked about the library.
      changes = (await changesOf?.(copy.get().blocks)) ?? []
    } catch (error) {
      screen.setNote(isDeviceFull(error) ? error.message : 'No se pudo guardar el entrenamiento.')
      if (screen.getState().leaving) dropDestination()
      return false
    } finally {
      screen.setState({ saving: false })
    }
    if (!quiet) await checkLibraryChanges(changes, screen.getState().leaving ? requestLeave : undefined)
    return true
  }

  copy.versions.subscribe(({ state, clean }, before) => {
    const { note, saving } = screen.getState()
    if (state.blocks.length && note === NOTHING_TO_SAVE) screen.setNote('')
    // While no save runs here, the blocks of `clean` change only because another device has saved them.
    if (clean !== before.clean && !saving) library.rememberFormer(before)
  })

  function refusesEmpty(): boolean {
    if (copy.get().blocks.length) return false
    screen.cancelDialog()
    screen.setNote(NOTHING_TO_SAVE)
    return true
  }

  async function askMoveOrCopy(path: string): Promise<MoveOrCopy> {
    await drawingEnded()
    return new Promise(resolve => {
      const answer = (choice: MoveOrCopy) => {
        screen.openDialog(undefined)
        resolve(choice)
      }
      screen.openDialog({ k: 'move', path, answer })
    })
  }

  /** Brings the editor and its undo history up to date after a save; `before` is the session as the save began. */
  function takeOver(before: SessionEditorState, { saved, stored }: SaveResult): void {
    copy.setClean(stored)
    copy.history.amend(withSaveResults(before, saved))
    screen.setState({ targetFolder: '' })
    // Stores the recovery snapshot without the usual pause: the coach may leave the editor at once.
    recovery.flush()
  }

  /**
   * Asks whether the library should take over the exercises that were changed here, and then calls `goOn`: at once if there
   * is nothing to ask, and not at all if the dialog is closed without a choice.
   */
  async function checkLibraryChanges(
    changes: readonly SyncItem[] | Promise<readonly SyncItem[]>,
    goOn?: () => unknown,
    onDiscard?: () => void,
  ): Promise<void> {
    const dialogBefore = screen.getState().dialog
    const items = await changes
    await drawingEnded()
    // If another dialog was opened meanwhile, the coach is busy with something else, and isn't asked.
    const { dialog } = screen.getState()
    if (dialog && (dialog !== dialogBefore || !goOn)) {
      // Without `goOn`, this save wasn't to close the editor: a destination then belongs to the other dialog, and is kept.
      if (goOn) dropDestination()
      return
    }

    const onDone = () => {
      library.answered(items)
      screen.openDialog(undefined)
      return goOn?.()
    }
    if (items.length) screen.openDialog({ k: 'sync', items, onUpdated: library.updated, onDone, onDiscard })
    else await onDone()
  }

  function openSaveDialog(leaving: boolean): void {
    const { targetFolder } = screen.getState()
    // Another device may have deleted the folder, or switched its team off.
    const isListed = flattenFolders(getFolderStore(), 'tr').some(({ folder }) => folder.id === targetFolder)
    const fid = isListed ? targetFolder : filingTeam(copy.get()) && TEAM_FOLDER
    screen.openDialog({ k: 'save', form: { name: copy.get().title, fid, leaving } })
  }

  return {
    saveSession,

    /** Remembers blocks that were just added from the library: only later changes of them are asked about. */
    notePicked(blocks: readonly Block[]): void {
      copy.versions.setState(({ picked = [] }) => ({ picked: [...picked, ...blocks] }))
    },

    /** For the save button in the editor's bar. */
    async save(): Promise<void> {
      if (refusesEmpty()) return
      if (!copy.get().cur) openSaveDialog(false)
      else if (isSessionDirty(copy.versions.getState())) await saveSession()
    },

    /** For "Guardar" in the dialog that asks about unsaved changes. */
    async saveAndLeave(): Promise<void> {
      if (refusesEmpty()) return
      if (!copy.get().cur) return openSaveDialog(true)
      if (screen.getState().saving) return screen.cancelDialog()
      // On a slow network the library takes a while to answer: the bar shows that something is going on.
      screen.setState({ dialog: undefined, saving: true })
      const changes = libraryChanges().finally(() => screen.setState({ saving: false }))
      const goOn = async () => {
        const isSaved = await saveSession({ quiet: true })
        await drawingEnded()
        if (isSaved) requestLeave()
        else dropDestination()
      }
      await checkLibraryChanges(changes, goOn, discardAndLeave)
    },

    /** For "Guardar" in the dialog that asks for name and folder. */
    async saveNew(form: SaveForm): Promise<void> {
      const { next, title } = copy.get()
      const name = form.name.trim() || title
      // Naming the session is part of the save, which can't be undone: so it makes no step in the history.
      copy.history.amend(state =>
        state.next === next && state.title === title ? { ...state, title: name } : state,
      )
      screen.openDialog({ k: 'save', form, status: 'busy' })
      const changes = libraryChanges()
      const isSaved = await saveSession({ quiet: true, folder: form.fid === TEAM_FOLDER ? '' : form.fid })
      if (isSaved) await checkLibraryChanges(changes, form.leaving ? requestLeave : dropDestination)
      // The session is saved, only its day isn't; the note already reports the failure.
      else if (copy.get().cur) screen.cancelDialog()
      else screen.openDialog({ k: 'save', form, status: 'failed' })
    },
  }
}
