import type { FirebaseApp } from 'firebase/app'
import {
  CACHE_SIZE_UNLIMITED,
  clearIndexedDbPersistence,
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
  persistentLocalCache,
  persistentMultipleTabManager,
  persistentSingleTabManager,
  query,
  runTransaction,
  serverTimestamp,
  setDoc,
  Timestamp,
  terminate,
  waitForPendingWrites,
  where,
  writeBatch,
} from 'firebase/firestore'
import type { StoredRecord } from '../base/stored.ts'
import type { DbClient, DbDoc } from './db-client.ts'
import { directClient } from './direct-client.ts'
import { STAMP_FIELD } from './encode.ts'

/** How the copy on the device is shared: a browser has tabs, the native shell has one page. */
export type Tabs = 'several' | 'one'

/** Opens the hosted database, or the local cloud in its place. */
export function openDatabase(
  app: FirebaseApp,
  tabs: Tabs,
  /** Who is signed in, for the requests that don't go through the database's own client. */
  idToken: () => Promise<string>,
  localCloud?: string,
): DbClient {
  const persistent = 'indexedDB' in globalThis
  const db = initializeFirestore(app, { localCache: persistent ? deviceCache(tabs) : pageCache() })
  if (localCloud) {
    const { hostname, port } = new URL(localCloud)
    connectFirestoreEmulator(db, hostname, Number(port))
  }
  return { ...clientOf(db, persistent), ...directClient(app.options, idToken, localCloud) }
}

function deviceCache(tabs: Tabs): FirestoreLocalCache {
  return persistentLocalCache({
    tabManager: tabs === 'one' ? persistentSingleTabManager({}) : persistentMultipleTabManager(),
    // With a limit the copy would lose old sessions, and each look for changes would read everything again.
    cacheSizeBytes: CACHE_SIZE_UNLIMITED,
  })
}

function pageCache(): FirestoreLocalCache {
  return memoryLocalCache({ garbageCollector: memoryLruGarbageCollector() })
}

function clientOf(db: Firestore, persistent: boolean): Omit<DbClient, 'ids' | 'erase'> {
  const documentsOf = async (answer: Promise<{ docs: DocumentSnapshot[] }>) => (await answer).docs.map(docOf)

  const stamped = (document: StoredRecord) => ({ ...document, [STAMP_FIELD]: serverTimestamp() })

  return {
    persistent,
    server: {
      doc: async path => docOf(await getDocFromServer(doc(db, path))),
      collection: path => documentsOf(getDocsFromServer(collection(db, path))),
    },
    cache: {
      doc: async path => docOf(await getDocFromCache(doc(db, path))),
      collection: path => documentsOf(getDocsFromCache(collection(db, path))),
    },
    stampedSince: (path, time) =>
      documentsOf(
        getDocsFromServer(
          query(collection(db, path), where(STAMP_FIELD, '>=', Timestamp.fromMillis(Math.floor(time)))),
        ),
      ),
    count: async path => (await getCountFromServer(collection(db, path))).data().count,

    set: (path, document) => setDoc(doc(db, path), stamped(document)),
    transact: (path, change) =>
      runTransaction(db, async transaction => {
        const next = change((await transaction.get(doc(db, path))).data())
        if (next) transaction.set(doc(db, path), stamped(next))
      }),
    delete(paths) {
      const deletions = writeBatch(db)
      for (const path of paths) deletions.delete(doc(db, path))
      return deletions.commit()
    },
    uploaded: () => waitForPendingWrites(db),

    close: () => terminate(db),
    clear: () => clearIndexedDbPersistence(db),
  }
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
