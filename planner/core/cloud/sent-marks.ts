import {
  collection,
  type DocumentData,
  type DocumentReference,
  type DocumentSnapshot,
  doc,
  type Firestore,
  getDocFromCache,
  getDocFromServer,
  getDocsFromCache,
  serverTimestamp,
  waitForPendingWrites,
  writeBatch,
} from 'firebase/firestore'
import { batchesOf, eachOf, sleep } from '../base/pace.ts'
import { DAY_MS } from '../time/day-numbers.ts'
import { codeOf } from './cloud-error.ts'
import type { DbWrite } from './db-client.ts'
import { STAMP_FIELD } from './encode.ts'

/**
 * If the page or the connection ends before a write is answered, the database's client repeats it later, and would undo
 * what other devices have done since. So each document is written together with a mark, a document that counts up. If its
 * count doesn't grow, the commit had arrived before: `firestore.rules` refuse it if others have written there since.
 *
 * The rules can look up only few documents. What lies below another document of the commit needs no mark: a change to a
 * session's exercise always writes the session, too.
 */
interface SentMarks {
  /**
   * Asks the server. The client's answer includes the device's waiting writes, even those that will be refused. If an
   * earlier page has left some at `path`, this asks again once they are answered, or after a while.
   */
  settled<T>(path: string, ask: () => Promise<T>): Promise<T>
  /** Sends the writes in one commit. Settles when the server has them, even if an earlier try brought them there. */
  commit(writes: readonly DbWrite[]): Promise<void>
}

/** `firestore.rules` read this field, and the mark's `path`, `deletes` and stamp. Its `parts` are paths below `path`. */
const COUNT_FIELD = 'velmarSent'

const writtenWith = (mark: DocumentSnapshot): string[] => [mark.get('path'), ...mark.get('parts')]

const DELETION_PAUSE_MS = 5000
const TRY_AGAIN_MS = 2000
const SETTLED_MS = 3000

export const stamped = (document: DocumentData) => ({ ...document, [STAMP_FIELD]: serverTimestamp() })

export function sentMarks(db: Firestore, marksPath: string): SentMarks {
  const marks = collection(db, marksPath)
  /**
   * Marks to use again, since their commits have been answered. If waiting commits shared a mark, the client would read all
   * of them at each answer.
   */
  const free: { ref: DocumentReference; count: number }[] = []

  /** After a refused write, the device's copy has to learn what the server has instead. Tries until the server answers. */
  async function learn(ref: DocumentReference): Promise<DocumentSnapshot> {
    for (;;) {
      try {
        return await getDocFromServer(ref)
      } catch (error) {
        if (codeOf(error) !== 'unavailable') throw error
        await sleep(TRY_AGAIN_MS)
      }
    }
  }

  /** The marks that earlier pages have left. */
  const earlier = getDocsFromCache(marks).then(
    ({ docs }) => docs,
    () => [],
  )
  /** The marks of writes that those pages made and the server hasn't answered. */
  const waiting = earlier.then(docs => docs.filter(({ metadata }) => metadata.hasPendingWrites))

  /** Waits for the writes of earlier pages. If the server has refused one, this fetches the server's documents instead. */
  async function settleEarlier(): Promise<void> {
    const sent = await waiting
    if (!sent.length) return
    await waitForPendingWrites(db)
    await eachOf(sent, 8, async mark => {
      const now = await getDocFromCache(mark.ref).catch(() => undefined)
      const isRefused = now?.get(COUNT_FIELD) !== mark.get(COUNT_FIELD)
      if (isRefused) await Promise.all(writtenWith(mark).map(path => learn(doc(db, path))))
    })
  }
  let isSettled = false
  const settling = settleEarlier()
    .catch(() => {})
    .then(() => {
      isSettled = true
    })

  /**
   * Deletes the marks of earlier pages, except those younger than a day, which another tab may still use. It deletes a few
   * at a time, so that the user's own writes come first.
   */
  async function deleteOld(): Promise<void> {
    const old = (await earlier).filter(mark => mark.get(STAMP_FIELD)?.toMillis() < Date.now() - DAY_MS)
    for (const some of batchesOf(old, 50)) {
      await sleep(DELETION_PAUSE_MS)
      const deletions = writeBatch(db)
      for (const { ref } of some) deletions.delete(ref)
      await deletions.commit()
    }
  }
  settling.then(deleteOld).catch(() => {})

  return {
    async settled(path, ask) {
      if (isSettled) return ask()
      // Asks the server and the device at once, so that neither has to wait for the other.
      const [answer, sent] = await Promise.all([ask(), waiting])
      if (!sent.flatMap(writtenWith).some(written => `${written}/`.startsWith(`${path}/`))) return answer
      await Promise.race([settling, sleep(SETTLED_MS)])
      return ask()
    },

    async commit(writes) {
      const batch = writeBatch(db)
      for (const [path, document, mustExist] of writes) {
        // Only `update` demands that the document exists, but it doesn't replace it: `set` does.
        if (mustExist) batch.update(doc(db, path), stamped({}))
        if (document) batch.set(doc(db, path), stamped(document))
        else batch.delete(doc(db, path))
      }
      const paths = writes.map(([path]) => path)
      const sent = writes.flatMap(([path, document]) => {
        // Deleting the marks themselves, with their account, must not leave new ones.
        const isMarked =
          !path.startsWith(`${marksPath}/`) && !paths.some(other => path.startsWith(`${other}/`))
        if (!isMarked) return []
        const { ref, count } = free.pop() ?? { ref: doc(marks), count: 0 }
        const parts = paths.filter(other => other.startsWith(`${path}/`))
        batch.set(ref, stamped({ [COUNT_FIELD]: count + 1, path, deletes: !document, parts }))
        return { ref, count: count + 1 }
      })
      await batch.commit().catch(async error => {
        if (codeOf(error) !== 'permission-denied' || !sent.length) throw error
        const known = await Promise.all(sent.map(({ ref }) => learn(ref)))
        // If the server has the marks as they were sent, an earlier try had arrived, and the refusal is no failure.
        if (known.some((mark, i) => mark.get(COUNT_FIELD) !== sent[i]?.count)) throw error
        await Promise.all(paths.map(path => learn(doc(db, path))))
      })
      free.push(...sent)
    },
  }
}
