import { sameJson } from '../base/same-json.ts'
import type { StoredRecord } from '../base/stored.ts'
import type { DbClient, DbDoc } from './db-client.ts'
import { STAMP_FIELD } from './encode.ts'

/**
 * Follows documents and collections, and tells what others change in them from what this page has written itself. `since`
 * says from which stamp on a collection is followed, if it isn't in full.
 */
export function createFollowing(
  client: DbClient,
  since: (path: string) => number | undefined,
  onNews: (path: string, changed: readonly DbDoc[]) => void,
) {
  const followed = new Map<string, { followers: number; end(): void }>()
  const refused = new Set<string>()
  /** This page's last writes, until they come back. */
  const own = new Map<string, StoredRecord | undefined>()

  const isFollowed = (path: string) =>
    [path, path.slice(0, path.lastIndexOf('/'))].some(one => followed.has(one) && !refused.has(one))

  function isNews(path: string, { stored, pending }: DbDoc): boolean {
    if (pending) return false
    const isOwn = own.has(path) && sameJson(own.get(path), withoutStamp(stored))
    own.delete(path)
    return !isOwn
  }

  function begin(path: string): () => void {
    const isDocument = path.split('/').length % 2 === 0
    const hear = (changed: readonly DbDoc[]) => {
      const news = changed.filter(doc => isNews(isDocument ? path : `${path}/${doc.id}`, doc))
      if (news.length) onNews(path, news)
    }
    refused.delete(path)
    return client.follow(path, hear, () => refused.add(path), isDocument ? undefined : since(path))
  }

  return {
    /** Until the answer is called. */
    follow(paths: readonly string[]): () => void {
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

    /** Tries again what the server has refused: not everything stays refused. */
    tryAgain(): void {
      for (const path of refused) {
        const { followers = 0 } = followed.get(path) ?? {}
        if (followers) followed.set(path, { followers, end: begin(path) })
      }
    },

    /** To be told of each write that is queued here; without content, of a deletion. */
    noteWrite(path: string, stored?: StoredRecord): void {
      if (isFollowed(path)) own.set(path, stored)
    },
  }
}

function withoutStamp(stored: StoredRecord | undefined): StoredRecord | undefined {
  if (!stored) return undefined
  const { [STAMP_FIELD]: _stamp, ...document } = stored
  return document
}
