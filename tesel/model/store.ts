import { type DBSchema, type IDBPDatabase, type IDBPObjectStore, openDB } from 'idb'
import '../../common/safari-database.ts'
import { deepClone } from './records.ts'
import { sanitizeBoard } from './sanitize.ts'
import type { Board } from './types.ts'

/** Where the library's boards and a few named values are kept, as copies made at the call. Nothing throws. */
interface BoardStore {
  /** Something could not be read: what looks empty may not be. */
  readonly readFailed: boolean
  open(): Promise<void>
  all(): Promise<Board[]>
  find(id: string): Promise<Board | undefined>
  /** False when the board will be gone with the page. */
  put(board: Board): Promise<boolean>
  del(id: string): Promise<void>
  get(key: string): Promise<unknown>
  /** False when the value will be gone with the page. */
  set(key: string, value: unknown): Promise<boolean>
  /** Hears what other windows of the app keep here from now on. */
  follow(heard: (news: StoreNews) => void): void
}

/** A board that was put or is gone, or a named value. */
export type StoreNews = { board: Board } | { gone: string } | { key: string; value: unknown }

/** Whether the planner shows this page in a frame. */
export const embedded = new URLSearchParams(globalThis.location?.search).get('embed') === '1'

/** In the planner's frame nothing outlasts the page: the planner keeps its boards itself. */
export const boardStore: BoardStore = embedded ? createMemoryStore() : createIndexedStore('velmar-tesel')

export function createMemoryStore(): BoardStore {
  const memory = memoryMaps()
  return {
    ...memory,
    readFailed: false,
    async open() {},
    follow() {},
    async put(board) {
      await memory.put(board)
      return true
    },
    async set(key, value) {
      if (key !== 'draft') await memory.set(key, value)
      return true
    },
  }
}

interface Tables extends DBSchema {
  boards: { key: string; value: Board }
  meta: { key: string; value: unknown }
}

/** Keeps everything in the device's database; while that cannot be had, in memory. */
export function createIndexedStore(name: string): BoardStore {
  const memory = memoryMaps()
  let connection: Promise<IDBPDatabase<Tables> | undefined> = Promise.resolve(undefined)
  let readFailed = false
  const windows = channelTo(name)

  const openTables = async () =>
    openDB<Tables>(name, 1, {
      upgrade(database) {
        database.createObjectStore('boards', { keyPath: 'id' })
        database.createObjectStore('meta')
      },
      // The browser may close a database under its page, when storage is cleared or the phone runs short.
      terminated() {
        connection = connect()
      },
    })

  /** Safari may need a second try after that. */
  const connect = () =>
    openTables()
      .catch(openTables)
      .catch(() => undefined)

  /** What a read answers; nothing when it fails, which `readFailed` remembers. */
  async function read<T>(reading: Promise<T>): Promise<T | undefined> {
    try {
      return await reading
    } catch {
      readFailed = true
    }
  }

  /** Whether a change of a table succeeds; the other windows then hear of it. */
  async function write<Table extends 'boards' | 'meta'>(
    database: IDBPDatabase<Tables>,
    table: Table,
    change: (records: IDBPObjectStore<Tables, [Table], Table, 'readwrite'>) => Promise<unknown>,
    news: StoreNews,
  ): Promise<boolean> {
    try {
      const transaction = database.transaction(table, 'readwrite')
      const changed = change(transaction.store)
      // At once: a page that is being left would not live to do it.
      transaction.commit()
      await Promise.all([changed, transaction.done])
    } catch {
      return false
    }
    windows?.postMessage(news)
    return true
  }

  /** One unreadable record must not hide the others. */
  async function readOneByOne(database: IDBPDatabase<Tables>): Promise<Board[]> {
    const keys = (await read(database.getAllKeys('boards'))) ?? []
    const boards = await Promise.all(keys.map(key => read(database.get('boards', key))))
    return boards.filter(board => board !== undefined)
  }

  return {
    get readFailed() {
      return readFailed
    },
    async open() {
      connection = connect()
      await connection
    },
    async all() {
      const database = await connection
      if (!database) return memory.all()
      const boards = await database.getAll('boards').catch(() => readOneByOne(database))
      return boards.map(sanitizeBoard)
    },
    async find(id) {
      const database = await connection
      if (!database) return memory.find(id)
      const board = await read(database.get('boards', id))
      return board && sanitizeBoard(board)
    },
    async put(board) {
      const copy = deepClone(board)
      const database = await connection
      if (!database) return memory.put(copy)
      return write(database, 'boards', boards => boards.put(copy), { board: copy })
    },
    async del(id) {
      const database = await connection
      if (!database) return memory.del(id)
      await write(database, 'boards', boards => boards.delete(id), { gone: id })
    },
    async get(key) {
      const database = await connection
      return database ? read(database.get('meta', key)) : memory.get(key)
    },
    async set(key, value) {
      const copy = deepClone(value)
      const database = await connection
      if (!database) return memory.set(key, copy)
      return write(database, 'meta', meta => meta.put(copy, key), { key, value: copy })
    },
    follow(heard) {
      if (windows) windows.onmessage = ({ data }) => heard(data)
    },
  }
}

/** Browsers that refuse a page its database may refuse this too. */
function channelTo(name: string): BroadcastChannel | undefined {
  try {
    return new BroadcastChannel(name)
  } catch {
    return
  }
}

function memoryMaps(): Omit<BoardStore, 'open' | 'readFailed' | 'follow'> {
  const boards = new Map<string, Board>()
  const meta = new Map<string, unknown>()
  return {
    all: async () => [...boards.values()],
    find: async id => boards.get(id),
    async put(board) {
      boards.set(board.id, deepClone(board))
      return false
    },
    async del(id) {
      boards.delete(id)
    },
    get: async key => meta.get(key),
    async set(key, value) {
      meta.set(key, deepClone(value))
      return false
    },
  }
}
