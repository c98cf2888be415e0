import { normalizeBlocks } from '../../core/blocks/block.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { loadExerciseBody } from '../../core/exercises/exercise-library.ts'
import { blocksOf, openSessionBlocks } from '../../core/sessions/session-blocks.ts'
import { saySame } from '../filing/session-copies.ts'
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
      return saySame(here, normalizeBlocks(entry.blocks))
    }
    // One that came under another name is still the same.
    const here = await loadExerciseBody(store, tree, id)
    return saySame([here], normalizeBlocks([{ id, data: { ...entry.exb, name: here.name } }]))
  } catch {
    return false
  }
}
