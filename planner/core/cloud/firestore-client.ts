import type { FirebaseApp } from 'firebase/app'
import {
  CACHE_SIZE_UNLIMITED,
  clearIndexedDbPersistence,
  collection,
  connectFirestoreEmulator,
  type DocumentSnapshot,
  deleteDoc,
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
  serverTimestamp,
  setDoc,
  Timestamp,
  terminate,
  waitForPendingWrites,
  where,
  writeBatch,
} from 'firebase/firestore'
import type { DbClient, DbDoc } from './db-client.ts'
import { batchesOf, directClient } from './direct-client.ts'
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

  async function deleteAll(paths: readonly string[]): Promise<void> {
    const commits = batchesOf(paths).map(batch => {
      const deletions = writeBatch(db)
      for (const path of batch) deletions.delete(doc(db, path))
      return deletions.commit()
    })
    await Promise.all(commits)
  }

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

    set: (path, document) => setDoc(doc(db, path), { ...document, [STAMP_FIELD]: serverTimestamp() }),
    delete: paths => (paths.length === 1 ? deleteDoc(doc(db, paths[0]!)) : deleteAll(paths)),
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
