import { sameJson } from '../../core/base/same-json.ts'
import { type Block, normalizeBlocks, serializeBlock } from '../../core/blocks/block.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { loadExerciseBody } from '../../core/exercises/exercise-library.ts'
import { blocksOf, openSessionBlocks } from '../../core/sessions/session-blocks.ts'
import type { BackupEntry } from './backup-file.ts'

/** Whether the profile's item says what the file's says. Not as far as anybody can tell when it can't be read. */
export async function hasSameContent(
  store: CloudStore,
  tree: string,
  entry: BackupEntry,
  id: string,
): Promise<boolean> {
  try {
    if ('blocks' in entry) {
      const here = blocksOf((await openSessionBlocks(store, tree, id)).docs)
      return sameJson(saidBy(here), saidBy(normalizeBlocks(entry.blocks)))
    }
    const bodies = [await loadExerciseBody(store, tree, id), ...normalizeBlocks([{ id, data: entry.exb }])]
    // One that came under another name is still the same.
    const [here, there] = bodies.map(body => saidBy([{ ...body, name: '' }]))
    return sameJson(here, there)
  } catch {
    return false
  }
}

/** Neither the links to the library, which an import renews, nor the mark that the report leaves. */
function saidBy(blocks: readonly Block[]) {
  return blocks.map((block, at) => serializeBlock({ ...block, xid: undefined, rl: undefined }, at))
}
