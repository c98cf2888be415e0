import {
  type DBSchema,
  type IDBPDatabase,
  type IDBPObjectStore,
  type IDBPTransaction,
  openDB,
  type StoreNames,
} from 'idb'
import './safari-database.ts'

/**
 * A database on the device, for work that must not be lost once the app has said "saved": what was written stays even if
 * the browser is killed. (Local storage reaches the disk up to a minute later.) The app's windows share the database and
 * tell each other of changes. Its functions never throw.
 */
export interface DeviceDatabase<Tables extends DBSchema, News> {
  /** `undefined` while the browser refuses the database. */
  openDatabase(): Promise<IDBPDatabase<Tables> | undefined>
  /** Makes one request and commits at once: a page that is being left has no time for more. Returns whether it succeeded. */
  write<Table extends StoreNames<Tables>>(table: Table, request: Change<Tables, Table>): Promise<boolean>
  /** The same for a change that reads before it writes: no other window can write in between. */
  change<Table extends StoreNames<Tables>>(table: Table, change: Change<Tables, Table>): Promise<boolean>
  /** Sends `news` to the app's other windows. */
  tell(news: News): void
  /** From now on, calls `heard` with the news that other windows send. */
  follow(heard: (news: News) => void): void
}

type Change<Tables extends DBSchema, Table extends StoreNames<Tables>> = (
  records: IDBPObjectStore<Tables, [Table], Table, 'readwrite'>,
) => Promise<unknown>

export function deviceDatabase<Tables extends DBSchema, News>(
  name: string,
  create: (database: IDBPDatabase<Tables>) => void,
): DeviceDatabase<Tables, News> {
  let connection: Promise<IDBPDatabase<Tables> | undefined> | undefined
  const channel = channelTo(name)

  const openTables = async () =>
    openDB<Tables>(name, 1, {
      upgrade: create,
      // The browser may close the database while the page is open: when storage is cleared or the phone runs out of memory.
      terminated() {
        connection = connect()
      },
    })

  /** Tries twice: Safari may refuse the first time after it has closed the database. */
  const connect = () =>
    openTables()
      .catch(openTables)
      .catch(() => undefined)

  function openDatabase() {
    connection ??= connect()
    return connection
  }

  async function transact<Table extends StoreNames<Tables>>(
    table: Table,
    run: (transaction: IDBPTransaction<Tables, [Table], 'readwrite'>) => Promise<unknown>,
  ): Promise<boolean> {
    const database = await openDatabase()
    if (!database) return false
    try {
      const transaction = database.transaction(table, 'readwrite')
      await Promise.all([run(transaction), transaction.done])
      return true
    } catch {
      return false
    }
  }

  return {
    openDatabase,
    write: (table, request) =>
      transact(table, transaction => {
        const answer = request(transaction.store)
        transaction.commit()
        return answer
      }),
    change: (table, change) => transact(table, ({ store }) => change(store)),
    tell: news => channel?.postMessage(news),
    follow(heard) {
      if (channel) channel.onmessage = ({ data }) => heard(data)
    },
  }
}

/** `undefined` where the browser doesn't let the page open a channel, as when it refuses to store data. */
function channelTo(name: string): BroadcastChannel | undefined {
  try {
    return new BroadcastChannel(name)
  } catch {
    return
  }
}
