import { stableJson } from '../../../core/base/stable-json.ts'
import { uniqueName } from '../../../core/base/text.ts'
import { type Block, normalizeBlocks, serializeBlock } from '../../../core/blocks/block.ts'
import type { DocSnapshot } from '../../../core/cloud/store.ts'
import { readToSave } from '../../../core/cloud/update-doc.ts'
import { getExerciseStore } from '../../../core/exercises/exercise-store.ts'
import type { EditorHost } from '../../editor/editor-host.ts'
import type { SyncItem } from '../../editor/library-sync.ts'

/** Finds the blocks that differ from their library exercises, but for changes that the coach has kept to the session. */
export function createLibraryWatch({ store, tree }: EditorHost) {
  const refusals = new Map<string, string>()

  function changeOf(b: Block, stored: DocSnapshot | undefined): SyncItem[] {
    const { exs } = getExerciseStore()
    const entry = exs.find(exercise => exercise.id === b.xid)
    if (!entry || !stored?.exists || refusals.get(b.id) === refusalText(b)) return []

    const [body] = normalizeBlocks([{ id: b.id, data: stored.data() }])
    const name = libraryNameOf(b)
    if (namesAgree(entry.name, name) && libraryCompareText(b) === libraryCompareText(body!)) return []
    return [{ xid: entry.id, b, nn: uniqueName(name, exs, entry.id), sess: [] }]
  }

  const readBody = async (xid: string) => [xid, await readToSave(store.doc(`${tree}/exb/${xid}`))] as const

  return {
    /** Begins to read the exercises that the blocks are linked to, which takes as long as saving does. */
    lookUp(blocks: readonly Block[]): (blocksByNow: readonly Block[]) => Promise<SyncItem[]> {
      const reading = Promise.allSettled(blocks.flatMap(({ xid }) => (xid ? [readBody(xid)] : [])))
      return async blocksByNow => {
        const read = (await reading).flatMap(result => (result.status === 'fulfilled' ? [result.value] : []))
        const bodies = new Map(read)
        return blocksByNow.flatMap(block => changeOf(block, bodies.get(block.xid ?? '')))
      }
    },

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
