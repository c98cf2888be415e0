import { type FirebaseApp, onLog } from 'firebase/app'
import {
  CACHE_SIZE_UNLIMITED,
  type CollectionReference,
  collection,
  connectFirestoreEmulator,
  type DocumentSnapshot,
  doc,
  type Firestore,
  type FirestoreLocalCache,
  getCountFromServer,
  getDocFromCache,
  getDocFromServer,
  getDocsFromCache,
  getDocsFromServer,
  initializeFirestore,
  memoryLocalCache,
  memoryLruGarbageCollector,
  onSnapshot,
  persistentLocalCache,
  persistentMultipleTabManager,
  persistentSingleTabManager,
  query,
  runTransaction,
  type SnapshotMetadata,
  Timestamp,
  terminate,
  waitForPendingWrites,
  where,
} from 'firebase/firestore'
import { isConnectionLost } from '../../../common/safari-database.ts'
import { clearCopy, ENDS_ANSWERS, heardAt, letClose, neverAnswers } from './client-workarounds.ts'
import { CloudError, codeOf, failure } from './cloud-error.ts'
import type { DbClient, DbDoc, QueuedWrite } from './db-client.ts'
import { directClient } from './direct-client.ts'
import { STAMP_FIELD } from './encode.ts'
import { outlastGeneralRefusals, reconnect } from './general-refusal.ts'
import { lastingClient, type OwnClient } from './lasting-client.ts'
import { sentMarks, stamped } from './sent-marks.ts'

/** How the copy on the device is shared: a browser has tabs, the native shell has one page. */
export type Tabs = 'several' | 'one'

/** Opens the hosted database, or the local cloud in its place. */
export function openDatabase(
  app: FirebaseApp,
  tabs: Tabs,
  /** The path of the account's marks; see `sent-marks.ts`. */
  marksPath: string,
  /** Who is signed in, for the requests that don't go through the database's own client. */
  idToken: () => Promise<string>,
  /** Called after the database's own client has ended, or was refused everything: nothing is followed any more. */
  followAnew: () => void,
  localCloud?: string,
): DbClient {
  let persistent = 'indexedDB' in globalThis
  const direct = directClient(app.options, idToken, localCloud)
  const tryWriting = () => direct.writeEmpty(`${marksPath}/trial`)
  const open = () => {
    const db = initializeFirestore(app, {
      localCache: persistent ? deviceCache(tabs) : pageCache(),
      experimentalForceLongPolling: ENDS_ANSWERS,
    })
    if (localCloud) {
      const { hostname, port } = new URL(localCloud)
      connectFirestoreEmulator(db, hostname, Number(port))
    }
    return clientOf(db, marksPath, tryWriting, followAnew)
  }
  const { client, hearEnd } = lastingClient(open, () => persistent, followAnew)
  // Whether the device refuses storage, or has none left, shows only later, and only in what the client logs; its end, too.
  onLog(({ message }) => {
    if (message.includes('Falling back to memory cache')) persistent = false
    if (message.includes('INTERNAL UNHANDLED ERROR')) hearEnd()
  })
  // On iPhones, the device's storage sometimes never opens, or another tab that sleeps has it locked: the client waits for ever.
  if (tabs === 'several')
    neverAnswers(client.cache.doc('none/none'), () => direct.ids(`${marksPath}/none/none`)).then(isStuck => {
      if (!isStuck || !persistent) return
      persistent = false
      hearEnd()
    })
  return {
    ...client,
    ...direct,
    tryWriting,
    persistent: () => persistent,
  }
}

function deviceCache(tabs: Tabs): FirestoreLocalCache {
  return persistentLocalCache({
    tabManager:
      tabs === 'one'
        ? // A page that the phone has killed still counts as the copy's owner for 5 s.
          persistentSingleTabManager({ forceOwnership: true })
        : persistentMultipleTabManager(),
    // With a limit the copy would lose old sessions, and each look for changes would read everything again.
    cacheSizeBytes: CACHE_SIZE_UNLIMITED,
  })
}

function pageCache(): FirestoreLocalCache {
  return memoryLocalCache({ garbageCollector: memoryLruGarbageCollector() })
}

function clientOf(
  db: Firestore,
  marksPath: string,
  tryWriting: () => Promise<unknown>,
  followAnew: () => void,
): OwnClient {
  const marks = sentMarks(db, marksPath)
  const isGeneralRefusal = outlastGeneralRefusals(db, tryWriting, followAnew)
  /** While the server refuses everything, this fails as if it couldn't be reached. */
  const askServer = <T>(path: string, ask: () => Promise<T>) =>
    marks.settled(path, ask).catch(async error => {
      if (await isGeneralRefusal(error)) throw failure('unavailable')
      if (codeOf(error) !== 'permission-denied') throw error
      // The server may have refused an old token, and `isGeneralRefusal` has got a new one.
      return ask()
    })
  const documentsOf = async (answer: Promise<{ docs: DocumentSnapshot[] }>) => (await answer).docs.map(docOf)

  /**
   * The client says when the server has a write, not when the device has. But it does one thing after the other: a read
   * from the cache that follows a write is answered once the write is queued. Writes made together share one such read.
   */
  let reading: Promise<unknown> | undefined
  function cacheRead(): Promise<unknown> {
    reading ??= Promise.resolve().then(() => {
      reading = undefined
      return getDocFromCache(doc(db, 'none/none')).catch(() => {})
    })
    return reading
  }

  async function queued(uploaded: Promise<void>): Promise<QueuedWrite> {
    await Promise.race([uploaded, cacheRead()]).catch(error => {
      // This code doesn't come from the server: the device couldn't store the write, and the client has given it up.
      if (codeOf(error) !== 'unavailable') return
      throw new CloudError(isConnectionLost(error) ? 'velmar/device-lost' : 'velmar/device-full')
    })
    return { uploaded }
  }

  return {
    server: {
      doc: path => askServer(path, async () => docOf(await getDocFromServer(doc(db, path)))),
      collection: path => askServer(path, () => documentsOf(getDocsFromServer(collection(db, path)))),
    },
    cache: {
      doc: async path => docOf(await getDocFromCache(doc(db, path))),
      collection: path => documentsOf(getDocsFromCache(collection(db, path))),
    },
    heardAt,
    stampedSince: (path, time) => documentsOf(getDocsFromServer(stampedSince(collection(db, path), time))),
    follow(path, heard, refused, since) {
      const refuse = (error: unknown) => {
        refused()
        void isGeneralRefusal(error)
      }
      let isFirst = true
      /** The first call brings the device's copy, which is no change; without a copy, it brings the server's documents. */
      const hear = ({ fromCache }: SnapshotMetadata, changed: readonly DbDoc[]) => {
        const isNews = !isFirst || (!fromCache && changed.some(({ stored }) => stored))
        isFirst = false
        if (isNews && changed.length) heard(changed)
      }
      if (path.split('/').length % 2 === 0)
        return onSnapshot(doc(db, path), one => hear(one.metadata, [docOf(one)]), refuse)
      const all = collection(db, path)
      return onSnapshot(
        since ? stampedSince(all, since) : all,
        answer =>
          hear(
            answer.metadata,
            answer.docChanges().map(({ type, doc }) => ({
              ...docOf(doc),
              ...(type === 'removed' && { stored: undefined, last: doc.data() }),
            })),
          ),
        refuse,
      )
    },
    reconnect: () => reconnect(db),
    count: async path => (await getCountFromServer(collection(db, path))).data().count,

    commit: writes => queued(marks.commit(writes)),
    transact: (path, change) =>
      runTransaction(db, async transaction => {
        const next = change(docOf(await transaction.get(doc(db, path))))
        if (next) transaction.set(doc(db, path), stamped(next))
      }),
    uploaded: () => waitForPendingWrites(db),

    close() {
      letClose(db)
      return terminate(db)
    },
    clear: () => clearCopy(db),
  }
}

function stampedSince(collection: CollectionReference, time: number) {
  return query(collection, where(STAMP_FIELD, '>=', Timestamp.fromMillis(Math.floor(time))))
}

function docOf(snapshot: DocumentSnapshot): DbDoc {
  const stored = snapshot.data()
  const stamp = stored?.[STAMP_FIELD]
  return {
    id: snapshot.id,
    stored,
    stamp: stamp instanceof Timestamp ? stamp.toMillis() : 0,
    pending: snapshot.metadata.hasPendingWrites,
  }
}
