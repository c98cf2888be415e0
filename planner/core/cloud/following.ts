import { sameJson } from '../base/same-json.ts'
import type { StoredRecord } from '../base/stored.ts'
import type { createCollections } from './collections.ts'
import type { DbClient, DbDoc } from './db-client.ts'
import { lastSegment, STAMP_FIELD } from './encode.ts'
import { ANSWER_MS, ageOf } from './waiting-times.ts'

/** Follows documents and collections, and tells changes made by others apart from what this page has written itself. */
export function createFollowing(client: DbClient, collections: ReturnType<typeof createCollections>) {
  const followed = new Map<string, { followers: number; end(): void }>()
  const refused = new Set<string>()
  /** This page's last writes, until the server reports them as changes. */
  const ownWrites = new Map<string, StoredRecord | undefined>()
  /** Reads of whole collections that are about to begin. */
  const collectionReads = new Map<string, Promise<DbDoc[]>>()
  /** When the device last began to follow changes. For a while after that, it may still lack earlier ones. */
  let followedSince = 0

  const isFollowed = (path: string) =>
    [path, collectionPathOf(path)].some(one => followed.has(one) && !refused.has(one))

  /** Whether others made this change. Forgets this page's write at the path, as the server reports each write only once. */
  function isNews(path: string, { stored, pending }: DbDoc): boolean {
    if (pending) return false
    const isOwn = ownWrites.has(path) && sameJson(ownWrites.get(path), withoutStamp(stored))
    ownWrites.delete(path)
    return !isOwn
  }

  function begin(path: string): () => void {
    const isDocument = path.split('/').length % 2 === 0
    const hear = (changed: readonly DbDoc[]) => {
      const news = changed.filter(doc => isNews(isDocument ? path : `${path}/${doc.id}`, doc))
      if (news.length) collections.hear(path, news)
    }
    refused.delete(path)
    const since = isDocument ? undefined : collections.stampToFollow(path)
    return client.follow(path, hear, () => refused.add(path), since)
  }

  return {
    /** Follows documents and collections until the returned function is called. */
    follow(paths: readonly string[]): () => void {
      followedSince = Date.now()
      for (const path of paths) {
        const { followers, end } = followed.get(path) ?? { followers: 0, end: begin(path) }
        followed.set(path, { followers: followers + 1, end })
      }
      return () => {
        for (const path of paths) {
          const { followers, end } = followed.get(path)!
          if (followers > 1) followed.set(path, { followers: followers - 1, end })
          else {
            followed.delete(path)
            end()
          }
        }
      }
    },

    isFollowed,

    /** Whether the path is followed, and the device's copy has had time to catch up. */
    isCaughtUp: (path: string) => isFollowed(path) && ageOf(followedSince) >= ANSWER_MS,

    /**
     * Reads a document from the server. If its collection is followed, this reads the whole collection instead: the client
     * answers that from memory, but not a single document.
     */
    async doc(path: string): Promise<DbDoc> {
      const collection = collectionPathOf(path)
      // Of a large collection only the latest documents are followed.
      if (!isFollowed(collection) || collections.stampToFollow(collection)) return client.server.doc(path)
      // Reads that begin together share one answer; a later read may come after a write, and needs a new one.
      const all =
        collectionReads.get(collection) ??
        Promise.resolve().then(() => {
          collectionReads.delete(collection)
          return client.server.collection(collection)
        })
      collectionReads.set(collection, all)
      const id = lastSegment(path)
      return (await all).find(doc => doc.id === id) ?? { id, stored: undefined, stamp: 0, pending: false }
    },

    /** Follows everything over a new connection, and retries what the server has refused: that may have been temporary. */
    async followAnew(): Promise<void> {
      followedSince = Date.now()
      await client.reconnect().catch(() => {})
      for (const path of refused) {
        const { followers = 0 } = followed.get(path) ?? {}
        if (!followers) continue
        followed.set(path, { followers, end: begin(path) })
        // The device's copy may have changed meanwhile, as by another tab. The client doesn't report that.
        collections.hear(path, [])
      }
      await collections.lookAgain(isFollowed)
    },

    /** To be called for each write that this page queues; without `stored`, for a deletion. */
    noteWrite(path: string, stored?: StoredRecord): void {
      if (isFollowed(path)) ownWrites.set(path, stored)
    },
  }
}

const collectionPathOf = (path: string) => path.slice(0, path.lastIndexOf('/'))

function withoutStamp(stored: StoredRecord | undefined): StoredRecord | undefined {
  if (!stored) return undefined
  const { [STAMP_FIELD]: _stamp, ...document } = stored
  return document
}
