import { stableJson } from '../../../core/base/stable-json.ts'
import { uniqueName } from '../../../core/base/text.ts'
import { type Block, normalizeBlocks, serializeBlock } from '../../../core/blocks/block.ts'
import { getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import type { SyncItem } from '../../editor/library-sync.ts'

/** Finds the blocks that differ from their library exercises, but for changes that the coach has kept to the session. */
export function createLibraryWatch({ store, tree }: EditorHost) {
  const refusals = new Map<string, string>()

  async function changeOf(b: Block): Promise<SyncItem[]> {
    const { exs } = getExerciseStore()
    const entry = exs.find(exercise => exercise.id === b.xid)
    if (!entry || refusals.get(b.id) === refusalText(b)) return []
    const stored = await store.doc(`${tree}/exb/${entry.id}`).get()
    if (!stored.exists) return []

    const [body] = normalizeBlocks([{ id: b.id, data: stored.data() }])
    const name = libraryNameOf(b)
    if (namesAgree(entry.name, name) && libraryCompareText(b) === libraryCompareText(body!)) return []
    return [{ xid: entry.id, b, nn: uniqueName(name, exs, entry.id), sess: [] }]
  }

  return {
    changesOf: async (blocks: readonly Block[]) => (await Promise.all(blocks.map(changeOf))).flat(),

    /** Until these blocks change again. */
    refuse(items: readonly SyncItem[]): void {
      for (const { b } of items) refusals.set(b.id, refusalText(b))
    },
  }
}

/** Minutes and repetitions are each session's own. */
function libraryCompareText(block: Block): string {
  const { ord, name, xid, dur, vars, ...shared } = serializeBlock(block, 0)
  return stableJson(shared)
}

function refusalText(block: Block): string {
  return `${libraryCompareText(block)}|${libraryNameOf(block)}`
}

function libraryNameOf(block: Block): string {
  return block.name.trim() || 'Ejercicio'
}

const TRAILING_NUMBER = /\s*\(\d+\)$/

/** The library numbers names that are taken: "Rondo" may be "Rondo (2)" there, and "Rondo (2)" may be "Rondo (3)". */
function namesAgree(libraryName: string, name: string): boolean {
  if (libraryName === name || libraryName.startsWith(`${name} (`)) return true
  const unnumbered = (text: string) => text.replace(TRAILING_NUMBER, '')
  return TRAILING_NUMBER.test(libraryName) && unnumbered(libraryName) === unnumbered(name)
}
