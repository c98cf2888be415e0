import type { DBSchema, IDBPDatabase } from 'idb'
import { deviceDatabase } from '../../common/device-database.ts'
import { deepClone } from './records.ts'
import { sanitizeBoard } from './sanitize.ts'
import type { Board } from './types.ts'

/** Keeps the library's boards and a few named values, each copied at the time of the call. No method throws. */
interface BoardStore {
  /** Something could not be read: what looks empty may not be. */
  readonly readFailed: boolean
  open(): Promise<void>
  all(): Promise<Board[]>
  find(id: string): Promise<Board | undefined>
  /** False if the board is only kept until the page is closed. */
  put(board: Board): Promise<boolean>
  del(id: string): Promise<void>
  get(key: string): Promise<unknown>
  /** False if the value is only kept until the page is closed. */
  set(key: string, value: unknown): Promise<boolean>
  /** Calls `heard` with whatever other windows of the app store from now on. */
  follow(heard: (news: StoreNews) => void): void
}

/** A board that was stored, the id of one that was deleted, or a named value that was set. */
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
    // `put` and `set` return true, though nothing lasts here: the planner keeps the boards.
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

/** Keeps everything in the device's database or, while that can't be opened, in memory. */
export function createIndexedStore(name: string): BoardStore {
  const memory = memoryMaps()
  let readFailed = false
  const device = deviceDatabase<Tables, StoreNews>(name, database => {
    database.createObjectStore('boards', { keyPath: 'id' })
    database.createObjectStore('meta')
  })

  /** The result of `reading`; nothing if it fails, which `readFailed` remembers. */
  async function read<T>(reading: Promise<T>): Promise<T | undefined> {
    try {
      return await reading
    } catch {
      readFailed = true
    }
  }

  /** Tells other windows of a change once it is stored. */
  async function tellOf(writing: Promise<boolean>, news: StoreNews): Promise<boolean> {
    const isStored = await writing
    if (isStored) device.tell(news)
    return isStored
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
      await device.openDatabase()
    },
    async all() {
      const database = await device.openDatabase()
      if (!database) return memory.all()
      const boards = await database.getAll('boards').catch(() => readOneByOne(database))
      return boards.map(sanitizeBoard)
    },
    async find(id) {
      const database = await device.openDatabase()
      if (!database) return memory.find(id)
      const board = await read(database.get('boards', id))
      return board && sanitizeBoard(board)
    },
    async put(board) {
      const copy = deepClone(board)
      if (!(await device.openDatabase())) return memory.put(copy)
      return tellOf(
        device.write('boards', boards => boards.put(copy)),
        { board: copy },
      )
    },
    async del(id) {
      if (!(await device.openDatabase())) return memory.del(id)
      await tellOf(
        device.write('boards', boards => boards.delete(id)),
        { gone: id },
      )
    },
    async get(key) {
      const database = await device.openDatabase()
      return database ? read(database.get('meta', key)) : memory.get(key)
    },
    async set(key, value) {
      const copy = deepClone(value)
      if (!(await device.openDatabase())) return memory.set(key, copy)
      return tellOf(
        device.write('meta', meta => meta.put(copy, key)),
        { key, value: copy },
      )
    },
    follow: device.follow,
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
