import {
  collection,
  type DocumentReference,
  doc,
  type Firestore,
  getDocFromCache,
  getDocFromServer,
  getDocsFromCache,
  type WriteBatch,
  waitForPendingWrites,
  writeBatch,
} from 'firebase/firestore'
import { textsOf } from '../base/stored.ts'
import { codeOf } from './cloud-error.ts'

/**
 * The database's client sends a write again when its page or its line ended before the answer came, and would undo what
 * other devices have done since. So each commit counts up in a document of its own, a mark. The rules of the database
 * refuse a commit whose mark doesn't grow: that one had arrived.
 */
export interface SentMarks {
  /** Commits what `write` puts into a batch. Settles when the server has it, also from an earlier try. */
  commit(paths: readonly string[], write: (batch: WriteBatch) => void): Promise<void>
}

/** Checked by `firestore.rules`. */
const COUNT_FIELD = 'velmarSent'

interface Mark {
  readonly ref: DocumentReference
  readonly count: number
  readonly paths: readonly string[]
}

export function sentMarks(db: Firestore, path: string): SentMarks {
  const marks = collection(db, path)
  /** Whose last commit was answered. Each mark has one under way at most: the client reads all of them at each answer. */
  const free: Pick<Mark, 'ref' | 'count'>[] = []

  /** Whether a refused commit had arrived before. The device's copy has dropped it, and asks for what it wrote. */
  async function hadArrived({ ref, count, paths }: Mark): Promise<boolean> {
    const stored = await getDocFromServer(ref).catch(() => undefined)
    if (stored?.get(COUNT_FIELD) !== count) return false
    await Promise.all(paths.map(path => getDocFromServer(doc(db, path))))
    return true
  }

  /** What earlier pages have left: their last commits are sent now, and their marks are no longer needed. */
  async function settleEarlier(): Promise<void> {
    const earlier = (await getDocsFromCache(marks)).docs
    await waitForPendingWrites(db)
    for (const mark of earlier) {
      const count = mark.get(COUNT_FIELD)
      const kept = await getDocFromCache(mark.ref).catch(() => undefined)
      if (kept?.get(COUNT_FIELD) !== count)
        await hadArrived({ ref: mark.ref, count, paths: textsOf(mark.get('paths')) })
    }
    const deletions = writeBatch(db)
    for (const { ref } of earlier) deletions.delete(ref)
    if (earlier.length) await deletions.commit()
  }
  settleEarlier().catch(() => {})

  return {
    async commit(paths, write) {
      const batch = writeBatch(db)
      write(batch)
      // An account that is deleted keeps none.
      if (paths.some(path => path.startsWith(marks.path))) return batch.commit()
      const { ref, count } = free.pop() ?? { ref: doc(marks), count: 0 }
      const mark = { ref, count: count + 1, paths }
      batch.set(ref, { [COUNT_FIELD]: mark.count, paths })
      await batch.commit().catch(async error => {
        if (codeOf(error) !== 'permission-denied' || !(await hadArrived(mark))) throw error
      })
      free.push(mark)
    },
  }
}
