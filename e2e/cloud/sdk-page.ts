import { deleteApp, type FirebaseApp, initializeApp } from 'firebase/app'
import * as auth from 'firebase/auth'
import * as db from 'firebase/firestore'

/** What tests use in the page as `sdk`: the hosted service's own clients, connected to the local cloud as in the app. */
const tools = {
  ...auth,
  ...db,
  app: undefined as unknown as FirebaseApp,
  auth: undefined as unknown as auth.Auth,
  db: undefined as unknown as db.Firestore,

  open() {
    const port = (globalThis as { velmarCloudPort?: number }).velmarCloudPort!
    tools.app = initializeApp({ apiKey: 'local', projectId: 'demo-local', authDomain: 'local.invalid' })
    tools.auth = auth.initializeAuth(tools.app, { persistence: auth.indexedDBLocalPersistence })
    auth.connectAuthEmulator(tools.auth, `http://127.0.0.1:${port}`, { disableWarnings: true })
    tools.openDatabase(port)
  },

  openDatabase(port = (globalThis as { velmarCloudPort?: number }).velmarCloudPort!) {
    const localCache = db.persistentLocalCache({
      tabManager: db.persistentMultipleTabManager(),
      cacheSizeBytes: db.CACHE_SIZE_UNLIMITED,
    })
    tools.db = db.initializeFirestore(tools.app, { localCache })
    db.connectFirestoreEmulator(tools.db, '127.0.0.1', port)
  },

  close: () => deleteApp(tools.app),

  /** A document in the signed-in account's own tree. */
  myDoc: (path: string) => db.doc(tools.db, `data/users/${tools.auth.currentUser!.uid}/${path}`),
  myCollection: (path: string) =>
    db.collection(tools.db, `data/users/${tools.auth.currentUser!.uid}/${path}`),
}

export type Sdk = typeof tools
declare global {
  var sdk: Sdk
}
globalThis.sdk = tools
