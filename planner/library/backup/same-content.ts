import { normalizeBlocks } from '../../core/blocks/block.ts'
import { readToOpen } from '../../core/cloud/patient-read.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { bodyOf } from '../../core/exercises/exercise-library.ts'
import { blocksOf, openSessionBlocks, readKnownBlocks } from '../../core/sessions/session-blocks.ts'
import { areSameBlocks } from '../filing/session-copies.ts'
import type { BackupEntry } from './backup-file.ts'

/** Whether the profile's item has the same content as the file's; false when it can't be read. */
export async function hasSameContent(
  store: CloudStore,
  tree: string,
  entry: BackupEntry,
  { id, savedAt }: { readonly id: string; readonly savedAt: number },
): Promise<boolean> {
  const compare = async (onlyCopy: boolean) => {
    if ('blocks' in entry) {
      const { docs } = await (onlyCopy ? readKnownBlocks : openSessionBlocks)(store, tree, id)
      return areSameBlocks(blocksOf(docs), normalizeBlocks(entry.blocks))
    }
    const body = store.doc(`${tree}/exb/${id}`)
    const here = bodyOf(await (onlyCopy ? body.getFromCache() : readToOpen(body)))
    // The caller has compared the names. The exercise's part (`type`) is that of its summary: `exb` may have an older one.
    const data = { ...entry.exb, name: here.name, type: entry.ex.type }
    return areSameBlocks([here], normalizeBlocks([{ id, data }]))
  }
  // For an item that hasn't been saved since the backup, the device's copy may do, without a download.
  const isUntouched = savedAt === ('meta' in entry ? entry.meta : entry.ex).savedAt
  return (isUntouched && (await compare(true).catch(() => false))) || compare(false).catch(() => false)
}
