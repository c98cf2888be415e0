import { initializeApp } from 'firebase/app'
import {
  browserLocalPersistence,
  browserSessionPersistence,
  connectAuthEmulator,
  indexedDBLocalPersistence,
  initializeAuth,
  type Persistence,
} from 'firebase/auth'
import { hasLocalRoom, removeLocalWhere } from '../../../common/local-storage.ts'
import { native } from '../../../common/native.ts'
import { hasSafariEngine } from '../../../common/safari.ts'
import '../../../common/safari-database.ts'
import { settings } from '../../../common/settings.ts'
import { sleep } from '../base/pace.ts'
import type { StoredRecord } from '../base/stored.ts'
import { codeOf } from './cloud-error.ts'
import type { DbClient } from './db-client.ts'
import { SYNC_KEY_PREFIX } from './read-progress.ts'
import type { CloudStore } from './store.ts'
import { ANSWER_MS, inTime, LONGEST_WAIT_MS, SECOND } from './waiting-times.ts'

/** The cloud's app, its sign-in client, and the database that is open while somebody is signed in. */
const { local, ...project } = settings.cloud

const cloudApp = initializeApp(project, 'norba')

/**
 * Before each request, the sign-in client reads a database with usage statistics for Google, and would wait for ever if the
 * device's databases are stuck. Without this part, it sends none.
 */
const { container } = cloudApp as unknown as { container: { providers: Map<string, unknown> } }
container.providers.delete('heartbeat')

/**
 * Where it is kept who is signed in, the best place first. On iPhones the device's databases get stuck, and the sign-in client
 * then takes everybody for signed out. The local storage always answers, but all three apps fill it, and other browsers than
 * Safari write it to the disk too late: if one was killed soon after a sign-out, the next start would be signed in again.
 */
export function lastingPlaces(): [Persistence, Persistence] {
  return hasSafariEngine() && hasLocalRoom()
    ? [browserLocalPersistence, indexedDBLocalPersistence]
    : [indexedDBLocalPersistence, browserLocalPersistence]
}

interface Place {
  _get(key: string): Promise<unknown>
  _set(key: string, value: unknown): Promise<void>
}
/**
 * When the sign-in client stores a renewed sign-in, only its database makes sure that nobody has signed out meanwhile in another
 * tab. This does the same for the local storage.
 */
Object.assign((browserLocalPersistence as unknown as { prototype: Place }).prototype, {
  async _setIf(this: Place, key: string, value: unknown, isMeant: (existing: unknown) => boolean) {
    const existingValue = await this._get(key)
    const persisted = isMeant(existingValue)
    if (persisted) await this._set(key, value)
    return { persisted, existingValue }
  },
})

/**
 * The sign-in client starts without the helper for popups and redirects: on phones, the helper loads a foreign script
 * first, and the app wouldn't start if that request hung. Calls that open a popup or leave the page pass the helper.
 */
export const cloudAuth = initializeAuth(cloudApp, {
  // At each start, the client moves the sign-in to the first of these.
  persistence: [...lastingPlaces(), browserSessionPersistence],
})
cloudAuth.languageCode = 'es'
if (local) connectAuthEmulator(cloudAuth, local, { disableWarnings: true })

/** What `onCloudEvent` reports: a write that the cloud refused, or a document or collection that must be read again. */
export interface CloudEvents {
  'velmar-cloud-error': { path: string; code: string }
  'velmar-cloud-synced': { path: string }
}

let database: DbClient | undefined
let opened: CloudStore | undefined

/** Fetches the database's client. It is half of the code at the start, so the login screen doesn't wait for it. */
export const fetchDatabaseCode = () => Promise.all([import('./firestore-client.ts'), import('./store.ts')])

let closedTree = ''

/** Refuses to save below a tree from now on: its profile was deleted, or the open profile may no longer change it. */
export function closeTree(tree: string): void {
  closedTree = tree
}

/** The path of the marks that go with each write of an account's devices; see `sent-marks.ts`. */
export function sentMarksPath(uid: string): string {
  return `data/users/${uid}/sent/marks`
}

/** Opens the database after a sign-in; a second call changes nothing. Fails if the client's code can't be fetched. */
export async function openCloud(): Promise<void> {
  const [{ openDatabase }, { createCloudStore, LARGE_COLLECTIONS }] = await fetchDatabaseCode()
  if (opened) return
  const marks = sentMarksPath(cloudAuth.currentUser?.uid ?? '')
  const followAnew = () => void cloudStore.followAnew()
  const client = openDatabase(cloudApp, native ? 'one' : 'several', marks, idToken, followAnew, local)
  database = client
  opened = createCloudStore(client, {
    isClosed: path => !!closedTree && `${path}/`.startsWith(`${closedTree}/`),
    // What is refused after a sign-out doesn't concern the next account.
    onWriteError: (...failure) => database === client && onCloudWriteError(...failure),
    incrementalCollections: LARGE_COLLECTIONS,
    onChanged: path => tell('velmar-cloud-synced', { path }),
  })
  window.addEventListener('beforeunload', holdPage)
}

/** With `clear`, the device's copy is deleted, too, and with it the writes that still wait to be sent. */
export async function closeCloud(clear = false): Promise<void> {
  const closing = database
  database = undefined
  opened = undefined
  // Stuck storage can't be closed. The next account needn't wait for that.
  if (closing) await inTime(closing.close(), ANSWER_MS).catch(() => {})
  if (!clear) return
  // The copy holds every account that was used on this device, so the read progress of all of them is deleted.
  removeLocalWhere(key => key.startsWith(SYNC_KEY_PREFIX))
  // Stuck storage deletes the copy once it answers, and only then opens another.
  if (closing) await inTime(closing.clear(), ANSWER_MS).catch(() => {})
}

/** The store of the account that is signed in. This object stays the same, whoever signs in or out. */
export const cloudStore: CloudStore = {
  doc: path => openStore().doc(path),
  writeDocs: async writes => openStore().writeDocs(writes),
  deleteDocs: async paths => openStore().deleteDocs(paths),
  eraseDocs: async paths => openStore().eraseDocs(paths),
  emptyCollections: async paths => openStore().emptyCollections(paths),
  follow: paths => opened?.follow(paths) ?? (() => {}),
  followAnew: async () => opened?.followAnew(),
  persistent: () => opened?.persistent() ?? false,
  hold: change => opened?.hold(change) ?? change,
  isSaving: () => opened?.isSaving() ?? false,
  pendingWrites: async () => (await opened?.pendingWrites()) ?? false,
  flush: async milliseconds => opened?.flush(milliseconds),
  hearServer: async (path, patience) => (await opened?.hearServer(path, patience)) ?? false,
}

/** What the server itself says of a document; `undefined` when it doesn't answer. */
export async function readServerDoc(
  path: string,
  milliseconds?: number,
): Promise<{ exists: boolean; data?: StoredRecord } | undefined> {
  try {
    const answer = await opened?.doc(path).getToldByServer(milliseconds)
    return answer && { exists: answer.exists, data: answer.data() as StoredRecord | undefined }
  } catch {
    return undefined
  }
}

/** Listens to one kind of cloud event until the returned function is called. */
export function onCloudEvent<K extends keyof CloudEvents>(
  name: K,
  heard: (detail: CloudEvents[K]) => void,
): () => void {
  const listener = (event: Event) => heard((event as CustomEvent<CloudEvents[K]>).detail)
  window.addEventListener(name, listener)
  return () => window.removeEventListener(name, listener)
}

function onCloudWriteError(error: unknown, path: string): void {
  console.warn('[nube] No se pudo subir un cambio', path, error)
  tell('velmar-cloud-error', { path, code: codeOf(error) })
}

/** Has the browser ask before it closes a page with changes that would be lost. */
function holdPage(leaving: Event): void {
  if (cloudStore.isSaving()) leaving.preventDefault()
}

/**
 * After "back", browsers may show a page as it was left. On iPhones the database's client no longer works then, so the page
 * is reloaded; elsewhere it just goes on. `release` stores unsaved work on the device and lets the page reload without a
 * question: a user who stayed could save nothing any more.
 */
export async function reloadIfCloudStopped(
  { persisted }: PageTransitionEvent,
  release: () => Promise<void>,
): Promise<void> {
  if (!persisted || !opened || (await answers(opened))) return
  // Without a network the reload would fail, and take away what is still on the screen.
  const isUnreachable = () =>
    fetch(location.href, {
      method: 'HEAD',
      cache: 'no-store',
      signal: AbortSignal.timeout(10 * SECOND),
    }).then(
      () => false,
      () => true,
    )
  while (await isUnreachable()) await sleep(SECOND)
  await release()
  window.removeEventListener('beforeunload', holdPage)
  location.reload()
}

/** Whether the client still answers, even if only that it doesn't have the document. */
function answers(store: CloudStore): Promise<boolean> {
  // The client stops only on iPhones and in Safari 14 to 16, which match. Elsewhere it may just be busy, and gets more time.
  const patience = /(?:Version|Mobile)\/1[456]/.test(navigator.userAgent) ? 2 * SECOND : LONGEST_WAIT_MS
  return inTime(store.doc('none/none').getFromCache(), patience).then(
    () => true,
    error => codeOf(error) !== 'velmar/timeout',
  )
}

/** The database refuses a token from before the e-mail was confirmed: this gets a new one. */
export async function idToken(): Promise<string> {
  const { currentUser } = cloudAuth
  if (!currentUser) return ''
  const { claims, token } = await currentUser.getIdTokenResult()
  return claims.email_verified ? token : currentUser.getIdToken(true)
}

function openStore(): CloudStore {
  if (!opened) throw new Error('La nube no está abierta (no hay sesión)')
  return opened
}

function tell<K extends keyof CloudEvents>(name: K, detail: CloudEvents[K]): void {
  try {
    window.dispatchEvent(new CustomEvent(name, { detail }))
  } catch {
    // Without a page there is nobody to tell.
  }
}
