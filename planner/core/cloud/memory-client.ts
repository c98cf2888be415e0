import { sleep } from '../base/pace.ts'
import { isRecord, type StoredRecord } from '../base/stored.ts'
import { CloudError, codeOf, failure } from './cloud-error.ts'
import type { DbClient, DbDoc, DbReader, DbWrite, QueuedWrite } from './db-client.ts'
import { lastSegment, STAMP_FIELD } from './encode.ts'
import { type CloudStore, type CloudStoreOptions, createCloudStore, LARGE_COLLECTIONS } from './store.ts'

/**
 * A cloud for tests that run without a browser: one server, and any number of devices, each behaving as the database's
 * own client does. `device()` adds a device.
 */
export class MemoryServer {
  /** What is stored, by path, stamps included. */
  readonly documents = new WatchedMap<StoredRecord>(() => this.tell())
  /** Called after every change. */
  readonly followers = new Set<() => void>()
  readonly log: { kind: LogKind; path: string }[] = []
  private readonly rules = new Set<Rule>()

  device(options: CloudStoreOptions = {}): MemoryDevice {
    const client = new MemoryClient(this)
    const storage = new MemoryStorage()
    return {
      client,
      storage,
      store: createCloudStore(client, {
        storage,
        isOnline: () => client.online,
        incrementalCollections: LARGE_COLLECTIONS,
        ...options,
      }),
    }
  }

  /** Puts a rule in force until the returned function is called. */
  rule(rule: Rule): () => void {
    this.rules.add(rule)
    return () => this.rules.delete(rule)
  }

  /** As if another device had written it. */
  write(path: string, document: object): void {
    this.documents.set(path, { ...structuredClone(document), [STAMP_FIELD]: new Date() })
  }

  /** The document without its stamp. */
  read(path: string): StoredRecord | undefined {
    const stored = this.documents.get(path)
    if (!stored) return undefined
    const { [STAMP_FIELD]: _stamp, ...document } = stored
    return document
  }

  /** Paths of the documents below a path. */
  below(path: string): string[] {
    return [...this.documents.keys()].filter(key => key.startsWith(`${path}/`))
  }

  private tell(): void {
    for (const hear of this.followers) hear()
  }

  reads(path: string): number {
    return this.log.filter(entry => entry.path === path && READS.has(entry.kind)).length
  }

  /** Logs a request, and delays or refuses it if a rule says so. */
  async pass(kind: LogKind, path: string): Promise<void> {
    this.log.push({ kind, path })
    const access = READS.has(kind) ? 'read' : 'write'
    for (const rule of [...this.rules]) {
      if (rule.only && rule.only !== access) continue
      if (rule.path && path !== rule.path && !path.startsWith(`${rule.path}/`)) continue
      if (rule.delay) await new Promise(resolve => setTimeout(resolve, rule.delay))
      if (rule.silent) await new Promise(() => {})
      if (rule.refuse) throw failure(rule.refuse)
    }
  }
}

export interface MemoryDevice {
  readonly client: MemoryClient
  readonly store: CloudStore
  readonly storage: Storage
}

class WatchedMap<T> extends Map<string, T> {
  constructor(private readonly onChange: () => void) {
    super()
  }

  override set(key: string, value: T): this {
    super.set(key, value)
    this.onChange?.()
    return this
  }

  override delete(key: string): boolean {
    const isThere = super.delete(key)
    if (isThere) this.onChange()
    return isThere
  }

  override clear(): void {
    super.clear()
    this.onChange()
  }
}

type LogKind = 'doc' | 'collection' | 'query' | 'ids' | 'count' | 'follow' | 'write' | 'delete'

const READS: ReadonlySet<LogKind> = new Set<LogKind>(['doc', 'collection', 'query', 'ids', 'count', 'follow'])

export interface Rule {
  /** A document or collection with all below it; without one, everything. */
  path?: string
  only?: 'read' | 'write'
  /** Milliseconds. */
  delay?: number
  /** The code of the failure, such as "permission-denied". */
  refuse?: string
  /** The server never answers. */
  silent?: true
}

interface WaitingWrite {
  writes: ReadonlyMap<string, StoredRecord | undefined>
  mustExist: readonly string[]
  uploaded: Promise<void>
}

export class MemoryClient implements DbClient {
  /** Milliseconds that the device takes to queue a write. */
  queueMs = 0
  /** Milliseconds that this device waits for each answer of the server. */
  answerMs = 0
  /** Whether data keep arriving from the server, as the parts of a long answer do. */
  isHearing = false
  /** The device has no room for another write. */
  isFull = false
  /** Whether the queue outlives the page. */
  isPersistent = true
  /** What this device has read; `undefined` is a document known to be missing. */
  private known = new Map<string, StoredRecord | undefined>()
  private queue: WaitingWrite[] = []
  private queued = Promise.resolve()
  private reachable = Promise.resolve()
  private reachAgain = () => {}
  private connected = true
  /** The path that each follower keeps up to date: '' until the server answers, and if it follows only newer documents. */
  private readonly followed = new Map<() => void, string>()

  constructor(private readonly remote: MemoryServer) {}

  get online(): boolean {
    return this.connected
  }

  set online(online: boolean) {
    if (online === this.connected) return
    this.connected = online
    if (online) {
      this.reachAgain()
      void this.reconnect()
    } else
      this.reachable = new Promise(resolve => {
        this.reachAgain = resolve
      })
  }

  persistent = () => this.isPersistent

  readonly server: DbReader = {
    doc: async path => {
      if (this.isFollowed(path)) return this.look(path)
      await this.ask('doc', path)
      this.known.set(path, this.remote.documents.get(path))
      return this.look(path)
    },
    collection: async path => {
      if (this.isFollowed(path)) return this.list(path)
      await this.ask('collection', path)
      for (const key of this.known.keys())
        if (isIn(path, key)) this.known.set(key, this.remote.documents.get(key))
      for (const [key, stored] of this.remote.documents) if (isIn(path, key)) this.known.set(key, stored)
      return this.list(path)
    },
  }

  readonly cache: DbReader = {
    doc: async path => {
      if (!this.known.has(path) && !this.queue.some(({ writes }) => writes.has(path)))
        throw failure('unavailable')
      return this.look(path)
    },
    collection: async path => this.list(path),
  }

  heardAt = () => (this.isHearing ? Date.now() : 0)

  async stampedSince(collection: string, time: number): Promise<DbDoc[]> {
    await this.ask('query', collection)
    // The real client looks up the documents that only its cache has, and so learns that they were deleted.
    for (const [path, stored] of this.known)
      if (isIn(collection, path) && stampOf(stored) >= time)
        this.known.set(path, this.remote.documents.get(path))
    for (const [path, stored] of this.remote.documents)
      if (isIn(collection, path) && stampOf(stored) >= time) this.known.set(path, stored)
    // A write still to be stamped counts as later than every stamp.
    return this.list(collection).filter(({ stored, stamp }) => !stored?.[STAMP_FIELD] || stamp >= time)
  }

  async findBelow(path: string, collection: string, field: string, texts: readonly string[]) {
    await this.ask('query', `${path}/${collection}`)
    const { documents } = this.remote
    return this.remote
      .below(path)
      .filter(found => found.split('/').at(-2) === collection)
      .filter(found => texts.includes(documents.get(found)?.[field] as string))
      .map(found => ({ path: found, stamp: stampOf(documents.get(found)) }))
  }

  follow(path: string, heard: (changed: readonly DbDoc[]) => void, refused: () => void, since = 0) {
    const isDocument = path.split('/').length % 2 === 0
    const { documents, followers } = this.remote
    const isMeant = (key: string) => (isDocument ? key === path : isIn(path, key))
    /** The documents as `heard` last got them; at first, the device's copy. */
    let seen = new Map<string, StoredRecord | undefined>(
      [...this.known].filter(([key, stored]) => isMeant(key) && stampOf(stored) >= since),
    )
    const hear = async () => {
      await this.ask('follow', path)
      const now = new Map([...documents].filter(([key, stored]) => isMeant(key) && stampOf(stored) >= since))
      const changed = [...new Set([...seen.keys(), ...now.keys()])].filter(
        key => seen.get(key) !== now.get(key),
      )
      for (const key of isDocument ? [path] : changed) this.known.set(key, documents.get(key))
      const news = changed.map(key => ({ ...this.look(key), last: seen.get(key) }))
      seen = now
      this.followed.set(listen, since ? '' : path)
      if (news.length) heard(news)
    }
    const end = () => {
      followers.delete(listen)
      this.followed.delete(listen)
    }
    const listen = () =>
      void hear().catch(error => {
        if (codeOf(error) === 'unavailable') return
        end()
        refused()
      })
    followers.add(listen)
    this.followed.set(listen, '')
    listen()
    return end
  }

  async reconnect(): Promise<void> {
    for (const listen of this.followed.keys()) {
      this.followed.set(listen, '')
      listen()
    }
  }

  async ids(collection: string): Promise<string[]> {
    await this.ask('ids', collection)
    return [...this.remote.documents.keys()].filter(path => isIn(collection, path)).map(lastSegment)
  }

  async count(collection: string): Promise<number> {
    await this.ask('count', collection)
    return [...this.remote.documents.keys()].filter(path => isIn(collection, path)).length
  }

  async transact(path: string, change: Parameters<DbClient['transact']>[1]): Promise<void> {
    await this.ask('doc', path)
    const stored = this.remote.documents.get(path)
    const before = { id: lastSegment(path), stored: structuredClone(stored), stamp: stampOf(stored) }
    const next = change({ ...before, pending: false })
    if (!next) return
    assertStorable(next, false)
    await this.ask('write', path)
    if (this.remote.documents.get(path) !== stored) return this.transact(path, change)
    this.remote.write(path, next)
  }

  async erase(paths: readonly string[]): Promise<void> {
    for (const path of paths) {
      await this.ask('delete', path)
      this.remote.documents.delete(path)
    }
  }

  async tryWriting(): Promise<void> {
    await this.ask('write', '')
  }

  async uploaded(): Promise<void> {
    await Promise.allSettled(this.queue.map(write => write.uploaded))
  }

  async close(): Promise<void> {
    for (const listen of this.followed.keys()) this.remote.followers.delete(listen)
    this.followed.clear()
  }

  async clear(): Promise<void> {
    this.known = new Map()
    this.queue = []
  }

  private isFollowed(path: string): boolean {
    return this.connected && [...this.followed.values()].includes(path)
  }

  private async ask(kind: LogKind, path: string): Promise<void> {
    if (kind !== 'follow') assertPath(path, kind === 'doc' || !READS.has(kind))
    if (!this.connected) throw failure('unavailable')
    if (this.answerMs) await sleep(this.answerMs)
    await this.remote.pass(kind, path)
    if (!this.connected) throw failure('unavailable')
  }

  async commit(writes: readonly DbWrite[]): Promise<QueuedWrite> {
    for (const [path, document] of writes) {
      assertPath(path, true)
      if (document) assertStorable(document, false)
    }
    const { queueMs, isFull } = this
    if (queueMs) this.queued = this.queued.then(() => sleep(queueMs))
    const { queued } = this
    if (isFull) {
      await queued
      throw new CloudError('velmar/device-full')
    }
    const before = this.queue.at(-1)?.uploaded
    const write: WaitingWrite = {
      writes: new Map(writes.map(([path, document]) => [path, document])),
      mustExist: writes.flatMap(([path, , mustExist]) => (mustExist ? path : [])),
      uploaded: Promise.resolve(),
    }
    write.uploaded = this.upload(write, Promise.allSettled([before, queued]))
    this.queue.push(write)
    // Keeps a refusal from ending the test as an unhandled error. Callers that await `uploaded` still get it.
    write.uploaded.catch(() => {})
    await queued
    return write
  }

  private async upload(write: WaitingWrite, before: Promise<unknown>): Promise<void> {
    await before
    await this.reachable
    if (this.answerMs) await sleep(this.answerMs)
    try {
      const writes = [...write.writes]
      await Promise.all(
        writes.map(([path, document]) => this.remote.pass(document ? 'write' : 'delete', path)),
      )
      if (!write.mustExist.every(path => this.remote.documents.has(path))) throw failure('not-found')
      for (const [path, document] of writes) {
        if (document) this.remote.write(path, document)
        else this.remote.documents.delete(path)
        this.known.set(path, this.remote.documents.get(path))
      }
    } finally {
      this.queue = this.queue.filter(other => other !== write)
    }
  }

  /** A document as this device sees it: its own waiting write, else what was read. */
  private look(path: string): DbDoc {
    const write = this.queue.findLast(({ writes }) => writes.has(path))
    const written = write?.writes.get(path)
    const stored = write ? written && { ...written, [STAMP_FIELD]: null } : this.known.get(path)
    return {
      id: lastSegment(path),
      stored: structuredClone(stored),
      stamp: stampOf(stored),
      pending: write !== undefined,
    }
  }

  private list(collection: string): DbDoc[] {
    const paths = new Set([...this.known.keys(), ...this.queue.flatMap(({ writes }) => [...writes.keys()])])
    return [...paths]
      .filter(path => isIn(collection, path))
      .sort()
      .map(path => this.look(path))
      .filter(doc => doc.stored)
  }
}

/** Its entries are properties, as a browser's are. */
class MemoryStorage implements Storage {
  [key: string]: unknown

  get length() {
    return Object.keys(this).length
  }
  key(index: number) {
    return Object.keys(this)[index] ?? null
  }
  getItem(key: string) {
    return (this[key] as string) ?? null
  }
  setItem(key: string, value: string) {
    this[key] = String(value)
  }
  removeItem(key: string) {
    delete this[key]
  }
  clear() {
    for (const key of Object.keys(this)) delete this[key]
  }
}

function isIn(collection: string, path: string): boolean {
  return path.startsWith(`${collection}/`) && !path.includes('/', collection.length + 1)
}

function stampOf(stored: StoredRecord | undefined): number {
  const stamp = stored?.[STAMP_FIELD]
  return stamp instanceof Date ? stamp.getTime() : 0
}

/** Documents lie in collections, and collections in documents. */
function assertPath(path: string, isDocument: boolean): void {
  if ((path.split('/').length % 2 === 0) !== isDocument) throw failure('invalid-argument')
}

/**
 * Fails for what the database's own client refuses at once: `undefined`, a list in a list, and field names that are empty or
 * reserved.
 */
function assertStorable(value: unknown, inList: boolean): void {
  if (value === undefined || (Array.isArray(value) && inList)) throw failure('invalid-argument')
  if (Array.isArray(value)) for (const element of value) assertStorable(element, true)
  if (!isRecord(value)) return
  for (const [name, field] of Object.entries(value)) {
    if (!name || /^__.*__$/.test(name)) throw failure('invalid-argument')
    assertStorable(field, false)
  }
}
