/**
 * Mends three faults of Safari's engine for every database that the page opens. Imported before the first is opened.
 *
 * When the phone ends the engine's storage process in the background, the page can't reach a database any more until it
 * is loaded anew. A new frame can: once an open has failed for that, the next ones go through a frame.
 */
export function isConnectionLost(error: Error | null): boolean {
  return !!error?.message.includes('Connection to Indexed Database server lost')
}

/**
 * The engine keeps a page that is left for another one as it is, with the transactions that it was at, and until somebody
 * goes back to it nobody else gets at their database. They are given up instead, but for those that need nothing more from
 * the page. The cloud's client, which starts one when it is left, tries them again once the page is back.
 */
const unfinished = new Set<IDBTransaction>()
let isLeft = false
if (globalThis.navigator?.vendor?.startsWith('Apple')) {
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

if ('IDBFactory' in globalThis) mend(globalThis)

function mend(realm: Realm): void {
  const { open } = realm.IDBFactory.prototype
  realm.IDBFactory.prototype.open = function (...named) {
    const request = open.apply(this, named)
    request.addEventListener('error', () => {
      if (this === indexedDB && isConnectionLost(request.error)) connectAnew()
    })
    return request
  }

  // On a full device a transaction is aborted without an error, and whoever looks for one takes that for success.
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
  // Not at once: whoever still waits for an answer in there would never hear of the failure.
  setTimeout(() => lost?.remove(), 10_000)
  frame = document.createElement('iframe')
  frame.hidden = true
  document.documentElement.append(frame)
  const realm = frame.contentWindow as unknown as Realm
  mend(realm)
  // What comes out of the frame is still an `instanceof` the page's own classes.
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
