import type { StoredRecord } from '../base/stored.ts'

/**
 * What the planner needs of the cloud's document database and of its copy on the device.
 * Reads see the device's own writes at once, also those that are still to be uploaded.
 */
export interface DbClient {
  /** Whether the copy and the waiting writes outlive the page. It may turn false later, when the device refuses storage. */
  persistent(): boolean
  /** Fails with the code `unavailable` when the server can't be reached. */
  readonly server: DbReader
  /**
   * Fails with the code `unavailable` for a document never read on this device, but not for one that the server has
   * reported as missing. A collection is whatever documents of it are known, possibly none.
   */
  readonly cache: DbReader
  /** When data last arrived from the server, even if only a part of an answer; 0 for never. */
  heardAt(): number
  /** The documents of a collection that the server stamped at `time` (in milliseconds) or later. */
  stampedSince(collection: string, time: number): Promise<DbDoc[]>
  /**
   * Finds documents at any depth below `path`, in collections named `collection`, whose `field` has one of the `texts`. They
   * come without their content.
   */
  findBelow(path: string, collection: string, field: string, texts: readonly string[]): Promise<FoundDoc[]>
  /** The ids of the documents that the collection has on the server, without their content. */
  ids(collection: string): Promise<string[]>
  /**
   * Keeps the device's copy of a document, or of a collection's documents that were stamped at `since` (in milliseconds) or
   * later, up to date until the returned function is called, or the server refuses. `heard` gets each change that the copy
   * didn't have. While connected, `server` answers from memory for what is followed.
   */
  follow(
    path: string,
    heard: (changed: readonly DbDoc[]) => void,
    refused: () => void,
    since?: number,
  ): () => void
  /** Begins a new connection, for a device that has slept: the old one may be dead without anybody having noticed. */
  reconnect(): Promise<void>
  /** How many documents the collection has on the server. */
  count(collection: string): Promise<number>

  /**
   * Replaces whole documents and has them stamped, or deletes them: all or none. Settles once the device has queued that;
   * fails with the code `velmar/device-full` when it has no room, with `velmar/device-lost` when the page has lost its
   * storage.
   */
  commit(writes: readonly DbWrite[]): Promise<QueuedWrite>
  /** Deletes documents on the server, but not in the device's copy. Use it only for documents that the copy doesn't have. */
  erase(paths: readonly string[]): Promise<void>
  /** Writes an empty document that nobody reads, past the queue. Fails with the server's reason if that is refused. */
  tryWriting(): Promise<void>
  /**
   * Reads a document on the server and replaces it, unless somebody wrote in between: then `change` runs again. It is
   * never queued, and doesn't change the device's copy.
   */
  transact(path: string, change: (before: DbDoc) => StoredRecord | undefined): Promise<void>
  /** Settles when the server has answered every write queued so far. */
  uploaded(): Promise<void>

  close(): Promise<void>
  /** After closing: forgets the copy and the waiting writes. */
  clear(): Promise<void>
}

/**
 * Without a document, the write deletes the one at the path. With `mustExist`, the whole commit is refused if the document
 * is gone when the server gets it.
 */
export type DbWrite<T = StoredRecord> = readonly [path: string, document?: T, mustExist?: boolean]

export interface QueuedWrite {
  /** Settles when the server has taken the write or refused it. */
  readonly uploaded: Promise<void>
}

export interface DbReader {
  doc(path: string): Promise<DbDoc>
  collection(path: string): Promise<DbDoc[]>
}

export interface FoundDoc {
  readonly path: string
  /** As in `DbDoc`: a copy on the device with the same stamp is up to date. */
  readonly stamp: number
}

export interface DbDoc {
  readonly id: string
  /** The fields as stored; absent when the document doesn't exist. */
  readonly stored: StoredRecord | undefined
  /** The document's fields before another device deleted it. */
  readonly last?: StoredRecord | undefined
  /** When the server took the last write, in milliseconds; 0 when it still has to. */
  readonly stamp: number
  /** A write of this device is still to be uploaded. */
  readonly pending: boolean
}
