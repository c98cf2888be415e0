import { createStore } from 'zustand/vanilla'
import { newExerciseId } from '../../core/base/ids.ts'
import { until } from '../../core/base/pace.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { stableJson } from '../../core/base/stable-json.ts'
import { isRecord, recordOf } from '../../core/base/stored.ts'
import { uniqueName } from '../../core/base/text.ts'
import { type Block, newBlock, normalizeBlocks } from '../../core/blocks/block.ts'
import { seenBlock } from '../../core/blocks/seen-block.ts'
import { isChanged } from '../../core/blocks/shared-fields.ts'
import { isDeviceFull } from '../../core/cloud/cloud-error.ts'
import { readNews, readToOpen } from '../../core/cloud/patient-read.ts'
import { bodyOf, saveBlockAsExercise, saveExerciseChange } from '../../core/exercises/exercise-library.ts'
import { exerciseStore, getExerciseStore, type LibraryExercise } from '../../core/exercises/exercise-store.ts'
import { moveItemsToFolder } from '../../core/folders/folder-store.ts'
import type { WorkKey } from '../../core/profile/device-work.ts'
import { newWorkKey } from '../../core/profile/editor-handover.ts'
import { defaultMinutes } from '../../core/profile/prefs.ts'
import { formatDateDMY, todayIso } from '../../core/time/dates.ts'
import { mergeFields } from '../../core/trees/list-changes.ts'
import { popWarning } from '../../shell/dialogs/toast.ts'
import { exerciseChangeLabel } from '../editor/change-labels.ts'
import {
  dropDestination,
  type EditorHost,
  leaveEditor,
  loadMissingExercises,
  loadMissingLists,
} from '../editor/editor-host.ts'
import { followNews } from '../editor/follow-news.ts'
import { formerBlock, formerFields } from '../editor/former-block.ts'
import { type SyncItem, USES_UNKNOWN, withUses } from '../editor/library-sync.ts'
import { createRecovery } from '../editor/recovery.ts'
import { createWorkingCopy, type Versions } from '../editor/working-copy.ts'
import { drawingCount, drawingEnded } from '../frames/drawing.ts'

/** What the exercise editor holds and does, apart from its components. */
export type ExerciseController = ReturnType<typeof createExerciseController>

type ExerciseDialog =
  | { readonly k: 'leave' | 'leaveName' | 'cats' | 'mats' }
  | { readonly k: 'name'; readonly asCopy?: boolean }
  | { readonly k: 'sync'; readonly items: readonly SyncItem[]; onUpdated(): void; onDone(): void }

interface ExerciseScreen {
  /** The library exercise; empty until the first save. */
  readonly id: string
  readonly note: string
  readonly dialog: ExerciseDialog | undefined
  readonly saving: boolean
  /** The coach wants to leave as soon as the save has ended. */
  readonly leaving: boolean
}

/** Fails when the exercise can't be read. */
export async function openExerciseEditor(host: EditorHost): Promise<ExerciseController> {
  const { id = '' } = host.opening
  const { key = newWorkKey('ex', host.tree), state: recovered } = host.opening.recovered ?? {}
  const body = id ? host.store.doc(`${host.tree}/exb/${id}`) : undefined
  const [stored] = await Promise.all([body && readToOpen(body), loadMissingLists(host)])
  // Unsaved work becomes a new exercise, with all that it had, if the server itself says that the old one is gone.
  const isGone = !!recovered && stored?.exists === false && !stored.fromCache
  const clean = stored && !isGone ? bodyOf(stored) : newExercise(host)
  const work = isGone ? { ...recovered, xid: clean.xid, former: undefined } : recovered
  const state = work ? mergeRecoveredWork(work, clean) : clean
  const first = { state, clean, key, isFromCache: stored?.fromCache }
  return createExerciseController(host, isGone ? '' : id, first)
}

/**
 * Applies the changes of unsaved work to the exercise as it is stored now. Work of earlier versions of the app lacks
 * `former`: it replaces the whole exercise.
 */
function mergeRecoveredWork(work: object, stored: Block): Block {
  const [made] = normalizeBlocks([{ id: stored.id, data: work }])
  const { former } = recordOf(work)
  return withLatest(isRecord(former) ? formerBlock(made!, former) : stored, stored)(made!)
}

export function defaultExerciseName(): string {
  return `Ejercicio 1 ${formatDateDMY(todayIso())}`
}

export function isExerciseDirty({ state, clean }: Versions<Block>): boolean {
  return !sameJson(state, clean)
}

/**
 * A new exercise already has the id that it will have in the library, also in its recovery snapshot. So if the app is closed
 * during the first save, and the coach saves again, this makes no second exercise.
 */
function newExercise(host: EditorHost): Block {
  return { ...newBlock('principal', defaultMinutes(host.prefs)), xid: newExerciseId() }
}

/** Returns a function that brings any version of an exercise from `before` to `latest`, but keeps what was changed in it. */
function withLatest(before: Block, latest: Block) {
  return (block: Block): Block =>
    block.id === before.id ? mergeFields(latest, seenBlock(before, latest, block), block) : block
}

function createExerciseController(
  host: EditorHost,
  id: string,
  first: Versions<Block> & { key: WorkKey; isFromCache: boolean | undefined },
) {
  const { store, tree } = host
  const copy = createWorkingCopy(first, exerciseChangeLabel, host.readOnly)
  const screen = createStore<ExerciseScreen>(() => ({
    id,
    note: '',
    dialog: undefined,
    saving: false,
    leaving: false,
  }))
  /** The folder for the first exercise that is created in this editor. Later ones aren't put into a folder. */
  let targetFolder = host.opening.folder
  const recovery = createRecovery(first.key, () => {
    const { state, clean } = copy.versions.getState()
    const { id } = screen.getState()
    // While the coach draws for a new exercise, it is kept even if empty: otherwise the drawing couldn't be recovered.
    const isDrawn = !id && drawingCount.getState() > 0
    if (!isDirty() && !isDrawn) return undefined
    const former = id && clean && formerFields(clean, state)
    return {
      id,
      name: state.name || 'Ejercicio sin nombre',
      state: { ...state, ...(former && { former }) },
      folder: targetFolder,
      by: host.by,
    }
  })
  /**
   * The block that is linked to the library's exercise `id`. Undo can bring back the block from before "Nuevo": that must
   * not be saved over the new exercise.
   */
  let link = { blockId: first.state.id, id }
  /** The exercise as sessions still have it, without the changes that the coach hasn't sent them. */
  let former: Block | undefined
  let isOpen = true

  const isDirty = () => !host.readOnly && isExerciseDirty(copy.versions.getState())
  const openDialog = (dialog: ExerciseDialog | undefined) => screen.setState({ dialog })

  copy.versions.subscribe(({ state }) => {
    const id = state.id === link.blockId ? link.id : ''
    if (id === screen.getState().id) return
    screen.setState({ id })
  })

  /** With `leaving`, a successful save closes the editor, but first asks about the sessions that use the exercise. */
  async function save(asCopy = false, name = copy.get().name, leaving = false): Promise<void> {
    if (host.readOnly || screen.getState().saving) return dropDestination()
    if (!name.trim()) return openDialog({ k: 'name', asCopy })
    screen.setState({ saving: true, leaving, note: '', dialog: undefined })
    recovery.flush()
    let note = ''
    const items = await write(name, asCopy).catch(error => {
      note = isDeviceFull(error) ? error.message : 'No se pudo guardar el ejercicio.'
    })
    screen.setState({ saving: false })
    await drawingEnded()

    const goOn = () => screen.getState().leaving && requestLeave()
    const onUpdated = () => {
      former = undefined
    }
    const onDone = () => {
      openDialog(undefined)
      goOn()
    }
    if (!items) {
      dropDestination()
      screen.setState({ note })
    } else if (items.length) {
      // Finding the sessions takes time: a dialog that was opened meanwhile is finished first.
      await until(screen, ({ dialog }) => !dialog)
      openDialog({ k: 'sync', items, onUpdated, onDone })
    } else goOn()
  }

  /** Overwrites the exercise, or creates a new one. Returns what sessions could take over from it. */
  async function write(name: string, asCopy: boolean): Promise<SyncItem[]> {
    const before = copy.get()
    const { clean } = copy.versions.getState()
    const overId = asCopy ? '' : screen.getState().id
    const newId = asCopy ? undefined : before.xid
    await loadMissingExercises(store, tree)
    const made = {
      ...before,
      name: uniqueName(name, getExerciseStore().exs, overId || newId),
      xid: undefined,
    }
    const seen = clean ?? made
    const stored = (overId && (await saveExerciseChange(store, tree, overId, seen, made))) || made
    const xid = overId || (await saveBlockAsExercise(store, tree, { ...made, xid: newId }))
    takeOver(before, stored, xid)
    if (!overId) await fileNewExercise(xid)
    const was = former?.id === made.id ? former : seen
    // Sessions have something to take over only if the exercise differs from its last save and from what they got last.
    if (!overId || ![seen, was].every(block => isChanged(made, block))) return []
    former = was
    return withUses(store, tree, [{ xid, b: stored, was, nn: stored.name, sess: [] }]).catch(() => {
      // The exercise is saved all the same.
      popWarning(USES_UNKNOWN)
      return []
    })
  }

  /** Shows the exercise as it was `stored`. What was edited while the save ran stays, and is still to be saved. */
  function takeOver(before: Block, stored: Block, xid: string): void {
    copy.history.amend(withLatest(before, stored))
    // "Nuevo" was pressed while the save ran: the editor has another exercise now.
    if (copy.get().id !== before.id) return
    link = { blockId: stored.id, id: xid }
    copy.setClean(stored)
    recovery.flush()
  }

  async function readLatest(clean: Block): Promise<Block> {
    const stored = bodyOf(await readNews(store.doc(`${tree}/exb/${screen.getState().id}`)))
    return { ...stored, id: clean.id }
  }

  function findEntry({ tree: shown, exs } = getExerciseStore()): LibraryExercise | undefined {
    return shown === tree ? exs.find(({ id }) => id === screen.getState().id) : undefined
  }

  function listedVersion(state: ReturnType<typeof getExerciseStore>): string {
    const entry = findEntry(state)
    return entry ? stableJson([entry.savedAt, entry.name, entry.type]) : ''
  }

  async function fileNewExercise(xid: string): Promise<void> {
    const folder = targetFolder
    targetFolder = ''
    if (folder) await moveItemsToFolder(store, tree, 'ex', [xid], folder).catch(() => {})
  }

  function requestLeave(): void {
    if (screen.getState().saving) screen.setState({ leaving: true })
    else if (drawingCount.getState()) void drawingEnded().then(requestLeave)
    else if (isDirty()) openDialog({ k: 'leave' })
    else discardAndLeave()
  }

  function discardAndLeave(): void {
    if (!isOpen) return
    isOpen = false
    recovery.clear()
    leaveEditor(host)
  }

  return {
    host,
    copy,
    screen,
    recovery,
    isDirty,
    openDialog,
    save,
    requestLeave,
    discardAndLeave,
    setNote: (note: string) => screen.setState({ note }),

    start(): () => void {
      const endKeeping = recovery.follow(copy.versions)
      const endNews = followNews(host, {
        copy,
        screen,
        lists: exerciseStore,
        listedVersion,
        isFromCache: first.isFromCache,
        readLatest,
        follow: withLatest,
      })
      return () => {
        isOpen = false
        endKeeping()
        endNews()
      }
    },

    cancelDialog(): void {
      dropDestination()
      openDialog(undefined)
    },

    /** Naming a new exercise, or a copy, saves it. */
    async rename(typed: string, asCopy = false): Promise<void> {
      copy.edit(block => ({ ...block, name: typed || defaultExerciseName() }))
      openDialog(undefined)
      if (asCopy || !screen.getState().id) await save(asCopy)
    },

    async saveAndLeave(name = copy.get().name): Promise<void> {
      if (name.trim()) await save(false, name, true)
      else openDialog({ k: 'leaveName' })
    },

    /** For "Nuevo". Undo brings back the previous exercise, which is then saved as a new one. */
    resetToNewExercise(): void {
      const fresh = newExercise(host)
      link = { blockId: fresh.id, id: '' }
      copy.edit(() => fresh)
      copy.setClean(fresh)
    },
  }
}
