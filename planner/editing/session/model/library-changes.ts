import { uniqueName } from '../../../core/base/text.ts'
import type { Block } from '../../../core/blocks/block.ts'
import { isChanged, libraryNameOf, replacesOther, sharedText } from '../../../core/blocks/shared-fields.ts'
import { readToSave } from '../../../core/cloud/patient-read.ts'
import { bodyOf } from '../../../core/exercises/exercise-library.ts'
import { getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import { type EditorHost, loadMissingExercises } from '../../editor/editor-host.ts'
import type { SyncItem } from '../../editor/library-sync.ts'
import type { Versions } from '../../editor/working-copy.ts'
import type { SessionEditorState } from './session-state.ts'

/**
 * Finds the blocks that were changed in this editor and differ from their library exercises. Blocks that weren't changed
 * here don't count: they may differ because the library's exercise was improved since, or because the coach has decided
 * to keep a change to this session.
 */
export function createLibraryWatch({ store, tree }: EditorHost) {
  /** Blocks as they were before the changes about which the coach still has to be asked. */
  const former = new Map<string, Block>()
  /** Blocks as they came into the editor, or as the library last took them over: going back to that is no change. */
  const agreed = new Map<string, Block>()

  function changeOf(b: Block, seen: Block | undefined, body: Block | undefined): SyncItem[] {
    const { exs } = getExerciseStore()
    const entry = exs.find(exercise => exercise.id === b.xid)
    if (!entry || !body) return []

    const was = seen ?? body
    const first = agreed.get(b.id) ?? was
    const name = libraryNameOf(b)
    const isRenamed = libraryNameOf(first) !== name && !namesAgree(entry.name, name)
    const isRewritten = sharedText(b) !== sharedText(body)
    if (!isRenamed && !isRewritten) return []
    const nn = isRenamed ? uniqueName(name, exs, entry.id) : entry.name
    // A block with another name and another content has become another exercise, unless it had no name before.
    const isOther = isRenamed && isRewritten && !!first.name.trim()
    const differs = isOther || replacesOther(body, was, b, first)
    return [{ xid: entry.id, b, was: { ...was, name: first.name }, nn, inLibrary: body, differs, sess: [] }]
  }

  /** Finds nothing if the exercise is gone, or can't be read. */
  const readBody = async ({ id, xid }: Block) => {
    const body = readToSave(store.doc(`${tree}/exb/${xid}`)).then(bodyOf)
    return [id, await body.catch(() => undefined)] as const
  }

  return {
    /** Begins to read the changed blocks' library exercises during the save. The returned function compares them. */
    lookUp({ state, clean, picked = [] }: Versions<SessionEditorState>) {
      const seen = new Map([...picked, ...(clean?.blocks ?? [])].map(block => [block.id, block]))
      for (const [id, block] of former) seen.set(id, block)
      // The blocks of a copied session are linked to new exercises: what was `agreed` about the old ones no longer holds.
      for (const [id, block] of seen) if (agreed.get(id)?.xid !== block.xid) agreed.set(id, block)
      const changed = state.blocks.filter(
        block => block.xid && [seen, agreed].every(versions => isChanged(block, versions.get(block.id))),
      )
      const reading = Promise.all(changed.map(readBody))
      return async (currentBlocks: readonly Block[]): Promise<SyncItem[]> => {
        if (changed.length) await loadMissingExercises(store, tree)
        const bodies = new Map(await reading)
        const items = currentBlocks.flatMap(block =>
          changeOf(block, seen.get(block.id), bodies.get(block.id)),
        )
        former.clear()
        for (const { b, was } of items) former.set(b.id, was)
        // An exercise that couldn't be read, as may happen offline, is compared at the next save.
        for (const { id } of changed) if (!bodies.get(id) && seen.has(id)) former.set(id, seen.get(id)!)
        return items.map((item, at) => ({
          ...item,
          differs: item.differs || isSecond(item, items.slice(0, at)),
        }))
      }
    },

    /** Call this when another device has saved the session: it remembers the blocks as they were before the changes here. */
    rememberFormer({ state, clean }: Versions<SessionEditorState>): void {
      for (const was of clean?.blocks ?? []) {
        const made = state.blocks.find(({ id }) => id === was.id)
        const isEdited = made && made !== was && isChanged(made, was)
        if (isEdited && !former.has(was.id)) former.set(was.id, was)
      }
    },

    /** Call this when the library has taken over these changes. */
    updated(items: readonly SyncItem[]): void {
      for (const { b } of items) agreed.set(b.id, b)
    },

    /** Call this when the coach has decided about these changes: he isn't asked again. */
    answered(items: readonly SyncItem[]): void {
      for (const { b } of items) former.delete(b.id)
    },
  }
}

/** Whether a block before this one changes the same exercise in another way: the library can take over only one. */
function isSecond({ xid, b }: SyncItem, before: readonly SyncItem[]): boolean {
  return before.some(other => other.xid === xid && sharedText(other.b) !== sharedText(b))
}

const TRAILING_NUMBER = /\s*\(\d+\)$/

/** The library numbers names that are taken: "Rondo" may be "Rondo (2)" there, and "Rondo (2)" may be "Rondo (3)". */
function namesAgree(libraryName: string, name: string): boolean {
  if (libraryName === name || libraryName.startsWith(`${name} (`)) return true
  const unnumbered = (text: string) => text.replace(TRAILING_NUMBER, '')
  return TRAILING_NUMBER.test(libraryName) && unnumbered(libraryName) === unnumbered(name)
}
