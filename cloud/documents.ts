import { Journal } from './journal.ts'
import { ServiceError } from './service-error.ts'
import { checkDocument, documentSize, type Fields, microsToTime, timeToMicros, type Value } from './values.ts'

export interface Document {
  name: string
  fields: Fields
  createTime: string
  updateTime: string
}

/** One write as the client sends it. */
export interface Write {
  update?: { name: string; fields?: Fields }
  delete?: string
  /** A document that a transaction has only read: it is checked, not written. */
  verify?: string
  updateMask?: { fieldPaths?: string[] }
  /** The write is refused unless the document is in this state. */
  currentDocument?: { exists?: boolean; updateTime?: string }
  updateTransforms?: { fieldPath: string; setToServerValue?: string }[]
}

export interface Change {
  name: string
  before?: Document
  after?: Document
}

/** The hosted service's limit. The documents that a commit deletes count, too. */
const MAX_COMMIT_BYTES = 10 * 1024 * 1024

type Entry = { at: number; set?: Document[]; gone?: string[] }

/** Every document by its full name, kept in memory and in a journal. */
export class Documents {
  private readonly collections = new Map<string, Map<string, Document>>()
  private readonly journal: Journal<Entry>
  private readonly listeners = new Set<(changes: Change[]) => void>()
  private lastTime = 0

  constructor(file: string) {
    this.journal = new Journal(file, () => this.entries())
    for (const { at, set = [], gone = [] } of this.journal.read()) {
      this.lastTime = Math.max(this.lastTime, at)
      for (const name of gone) this.collections.get(parentOf(name))?.delete(name)
      for (const document of set) this.put(document)
    }
    this.journal.compact()
  }

  /** The time in microseconds. It always grows, even over a restart: clients ignore what seems older than what they have. */
  now(): number {
    this.lastTime = Math.max(Date.now() * 1000, this.lastTime + 1)
    return this.lastTime
  }

  get(name: string): Document | undefined {
    return this.collections.get(parentOf(name))?.get(name)
  }

  /** The documents directly in a collection. */
  in(collection: string): Document[] {
    return [...(this.collections.get(collection)?.values() ?? [])]
  }

  /** Every document whose name begins with `prefix`. */
  under(prefix: string): Document[] {
    return [...this.collections.values()].flatMap(documents =>
      [...documents.values()].filter(document => document.name.startsWith(prefix)),
    )
  }

  /** Carries out all of `writes` or, when one is refused, none. */
  commit(writes: Write[]) {
    this.checkSize(writes)
    const at = this.now()
    const time = microsToTime(at)
    const results = new Map<string, Document | undefined>()
    const writeResults = writes.map(write => {
      if (write.updateMask?.fieldPaths?.length) {
        throw new ServiceError(
          'UNIMPLEMENTED',
          'The local cloud replaces whole documents, or only stamps them.',
        )
      }
      this.checkUnchanged(write)
      if (write.verify) return {}
      if (write.delete) {
        results.set(write.delete, undefined)
        return {}
      }
      const { name, fields = {} } = write.update!
      // With an empty mask, the write only stamps the document: its fields stay.
      if (write.updateMask) Object.assign(fields, this.get(name)?.fields)
      const stamps = (write.updateTransforms ?? []).map(({ fieldPath, setToServerValue }) => {
        if (setToServerValue !== 'REQUEST_TIME' || !/^\w+$/.test(fieldPath)) {
          throw new ServiceError(
            'UNIMPLEMENTED',
            'The local cloud only stamps fields of the document itself.',
          )
        }
        // In whole milliseconds, like the hosted service's stamps.
        const stamp: Value = { timestampValue: `${time.slice(0, 23)}Z` }
        fields[fieldPath] = stamp
        return stamp
      })
      checkDocument(name, fields)
      const createTime = (results.has(name) ? results.get(name) : this.get(name))?.createTime ?? time
      results.set(name, { name, fields, createTime, updateTime: time })
      return { updateTime: time, ...(stamps.length > 0 && { transformResults: stamps }) }
    })

    const changes = [...results].map(([name, after]) => ({ name, before: this.get(name), after }))
    this.journal.append({
      at,
      set: changes.flatMap(change => change.after ?? []),
      gone: changes.filter(change => !change.after).map(change => change.name),
    })
    for (const { name, after } of changes) {
      if (after) this.put(after)
      else this.collections.get(parentOf(name))?.delete(name)
    }
    for (const listener of this.listeners) listener(changes)
    return { writeResults, commitTime: time }
  }

  onCommit(listener: (changes: Change[]) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  private checkSize(writes: Write[]): void {
    const touched = writes.map(write => (write.delete ? this.get(write.delete) : write.update))
    const bytes = touched.reduce(
      (sum, found) => sum + (found ? documentSize(found.name, found.fields ?? {}) : 0),
      0,
    )
    if (bytes > MAX_COMMIT_BYTES) {
      throw new ServiceError('INVALID_ARGUMENT', 'Transaction too big. Decrease transaction size.')
    }
  }

  private checkUnchanged(write: Write): void {
    if (!write.currentDocument) return
    const { exists = true, updateTime } = write.currentDocument
    const found = this.get(nameOf(write)!)
    const isNewer = found && updateTime && timeToMicros(found.updateTime) !== timeToMicros(updateTime)
    if (exists !== !!found || isNewer) {
      throw new ServiceError('FAILED_PRECONDITION', 'The document has changed since it was read.')
    }
  }

  private put(document: Document) {
    const parent = parentOf(document.name)
    const documents = this.collections.get(parent) ?? new Map()
    this.collections.set(parent, documents.set(document.name, document))
  }

  private *entries(): Generator<Entry> {
    yield { at: this.lastTime }
    for (const documents of this.collections.values()) {
      for (const document of documents.values())
        yield { at: timeToMicros(document.updateTime), set: [document] }
    }
  }
}

export const nameOf = (write: Write) => write.update?.name ?? write.delete ?? write.verify

const parentOf = (name: string) => name.slice(0, name.lastIndexOf('/'))

/** The path of a document or collection within its database: the part of its full name after "/documents/". */
export function pathOf(name: string): string {
  const before = '/documents/'
  return name.includes(before) ? name.slice(name.indexOf(before) + before.length) : ''
}
