import { batchesOf, eachOf } from '../base/pace.ts'
import { CloudError, failWithoutData, isUnreachable } from './cloud-error.ts'
import type { DbClient } from './db-client.ts'
import { normaliseDocPath } from './encode.ts'
import type { Reading } from './reading.ts'
import { inTime, MINUTE, SECOND } from './waiting-times.ts'
import { DELETIONS_PER_COMMIT, type Writing } from './writing.ts'

/** How long a wipe waits for each of its commits. */
const COMMIT_WAIT_MS = 20 * SECOND

/** Deletions that settle only once the server has done them, also of documents that the device doesn't know. */
export function createWiping(client: DbClient, { isOnline }: Reading, { queueDeletions, flush }: Writing) {
  async function eraseDocs(paths: readonly string[]): Promise<void> {
    const commits = queueDeletions(paths).map(async commit => (await commit).uploaded)
    // The loop passes on only the first failure: the others must not count as unhandled.
    void Promise.allSettled(commits)
    for (const commit of commits) await inTime(commit, COMMIT_WAIT_MS, 'velmar/pending')
  }

  async function readIds(path: string): Promise<string[]> {
    if (!isOnline()) throw new CloudError('velmar/offline-no-data')
    // The list must include what this device has just written.
    await flush(MINUTE)
    return inTime(client.ids(path), MINUTE).catch(failWithoutData)
  }

  /** Only documents that the device has a copy of are deleted through its queue, which is slow with thousands of them. */
  async function emptyCollections(paths: readonly string[]): Promise<void> {
    const copied: string[] = []
    const others: string[] = []
    await eachOf(paths.map(normaliseDocPath), 16, async path => {
      const copies = new Set((await client.cache.collection(path)).map(doc => doc.id))
      for (const id of await readIds(path)) (copies.has(id) ? copied : others).push(`${path}/${id}`)
    })
    await eraseDocs([...copied, ...(await eraseDirectly(others))])
  }

  /** Returns what is left to delete when the network fails. */
  async function eraseDirectly(paths: readonly string[]): Promise<string[]> {
    const left: string[] = []
    await eachOf(batchesOf(paths, DELETIONS_PER_COMMIT), 6, async batch => {
      if (left.length) return void left.push(...batch)
      await inTime(client.erase(batch), COMMIT_WAIT_MS).catch(error => {
        if (!isUnreachable(error)) throw error
        left.push(...batch)
      })
    })
    return left
  }

  return { eraseDocs, emptyCollections, readIds }
}
