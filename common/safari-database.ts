import { hasSafariEngine } from './safari.ts'

/**
 * Works around three faults of Safari's engine, in every database that the page opens. Import it before opening one.
 *
 * When the phone ends the engine's storage process in the background, the page can't reach any database until it is
 * reloaded. A new frame can, so after an `open` has failed that way, the next ones go through a hidden frame.
 */
export function isConnectionLost(error: Error | null): boolean {
  return !!error?.message.includes('Connection to Indexed Database server lost')
}

/**
 * The engine keeps a page in memory after it was left, and its open transactions lock the database for all other pages.
 * So they are aborted, except those that are already being committed. The cloud's client starts one more while the page is
 * being left. That is aborted, too, and the client repeats it once the page is back.
 */
const unfinished = new Set<IDBTransaction>()
let isLeft = false
if (hasSafariEngine()) {
  addEventListener('pagehide', ({ persisted }) => {
    isLeft = persisted
    if (isLeft) unfinished.forEach(giveUp)
  })
  addEventListener('pageshow', () => {
    isLeft = false
  })
}

function giveUp(transaction: IDBTransaction): void {
  try {
    transaction.abort()
  } catch {
    // It is being committed.
  }
}

type Realm = typeof globalThis

if ('IDBFactory' in globalThis) patchDatabases(globalThis)

function patchDatabases(realm: Realm): void {
  const { open } = realm.IDBFactory.prototype
  realm.IDBFactory.prototype.open = function (...named) {
    const request = open.apply(this, named)
    request.addEventListener('error', () => {
      if (this === indexedDB && isConnectionLost(request.error)) connectAnew()
    })
    return request
  }

  // On a full device a transaction is aborted without an error: code that looks at `error` would take that for success.
  const { transaction } = realm.IDBDatabase.prototype
  realm.IDBDatabase.prototype.transaction = function (...named) {
    const started = transaction.apply(this, named)
    unfinished.add(started)
    started.addEventListener('complete', () => unfinished.delete(started))
    if (isLeft) queueMicrotask(() => giveUp(started))
    started.addEventListener('abort', () => {
      unfinished.delete(started)
      if (started.error) return
      const value = new DOMException('The device is full', 'QuotaExceededError')
      Object.defineProperty(started, 'error', { value })
    })
    return started
  }
}

let frame: HTMLIFrameElement | undefined

function connectAnew(): void {
  const lost = frame
  // The old frame isn't removed at once: requests that still wait in it would never report that they have failed.
  setTimeout(() => lost?.remove(), 10_000)
  frame = document.createElement('iframe')
  frame.hidden = true
  document.documentElement.append(frame)
  const realm = frame.contentWindow as unknown as Realm
  patchDatabases(realm)
  // Makes objects from the frame pass `instanceof` with the page's own classes.
  for (const name of CLASSES) Object.setPrototypeOf(realm[name].prototype, globalThis[name].prototype)
  Object.defineProperty(globalThis, 'indexedDB', { value: realm.indexedDB, configurable: true })
}

const CLASSES = [
  'IDBRequest',
  'IDBDatabase',
  'IDBTransaction',
  'IDBObjectStore',
  'IDBIndex',
  'IDBCursor',
] as const
