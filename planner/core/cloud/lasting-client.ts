import { CloudError } from './cloud-error.ts'
import type { DbClient, DbReader, QueuedWrite } from './db-client.ts'
import { ageOf, SECOND } from './waiting-times.ts'

export type OwnClient = Omit<DbClient, 'ids' | 'findBelow' | 'erase' | 'tryWriting' | 'persistent'>

/** The least time between two calls of `followAnew`: what is followed may end each client. */
const PAUSE_MS = 10 * SECOND
/** How many more clients get a question that the first hasn't answered: it may itself be what ends them. */
const REPEATS = 4

/**
 * The database's own client ends for good when one of its checks fails, which happens after outages: from then on it answers
 * nothing. After `hearEnd`, the next question opens another client. It is asked again what wasn't answered.
 */
export function lastingClient(
  open: () => OwnClient,
  /** Whether the next client finds on the device what waits to be uploaded. */
  isPersistent: () => boolean,
  /** Called after an end: all that was followed has been reported as refused. */
  followAnew: () => void,
): { client: OwnClient; hearEnd(): void } {
  let client = open()
  let hasEnded = false
  let followedAt = 0
  let isClosed = false
  /** To be called when the client ends: they end the questions that it hasn't answered, and what it follows. */
  const giveUps = new Set<() => void>()

  function openClient(): OwnClient {
    if (hasEnded && !isClosed) {
      client = open()
      hasEnded = false
    }
    return client
  }

  function hearEnd(): void {
    if (isClosed || hasEnded) return
    hasEnded = true
    client.close().catch(() => {})
    for (const giveUp of giveUps) giveUp()
    const follow = () => {
      followedAt = Date.now()
      if (!isClosed) followAnew()
    }
    setTimeout(follow, Math.max(0, PAUSE_MS - ageOf(followedAt)))
  }

  async function ask<T>(question: (client: OwnClient) => Promise<T>, repeats = REPEATS): Promise<T> {
    let isGivenUp = false
    let giveUp = () => {}
    const end = new Promise<never>((_, reject) => {
      giveUp = () => {
        isGivenUp = true
        reject(new CloudError('velmar/device-lost'))
      }
    })
    giveUps.add(giveUp)
    try {
      return await Promise.race([question(openClient()), end])
    } catch (error) {
      if (!isGivenUp || !repeats) throw error
    } finally {
      giveUps.delete(giveUp)
    }
    return ask(question, repeats - 1)
  }

  /** Where the device stores nothing, writes count as unanswered until the server has them: the next client must get them, too. */
  function commit(writes: Parameters<DbClient['commit']>[0]): Promise<QueuedWrite> {
    return new Promise((resolve, reject) => {
      const uploaded = ask(async client => {
        const queued = await client.commit(writes)
        if (isPersistent()) return resolve(queued)
        resolve({ uploaded })
        await queued.uploaded
      })
      uploaded.catch(reject)
    })
  }

  const readerOf = (kind: 'server' | 'cache'): DbReader => ({
    doc: path => ask(client => client[kind].doc(path)),
    collection: path => ask(client => client[kind].collection(path)),
  })

  return {
    hearEnd,
    client: {
      server: readerOf('server'),
      cache: readerOf('cache'),
      heardAt: () => client.heardAt(),
      stampedSince: (...what) => ask(client => client.stampedSince(...what)),
      follow(path, heard, refused, since) {
        // A client that is closed reports all that it follows as refused: that may come after the next has begun to follow it.
        const refuse = () => giveUps.delete(refuse) && refused()
        giveUps.add(refuse)
        const end = openClient().follow(path, heard, refuse, since)
        return () => giveUps.delete(refuse) && end()
      },
      async reconnect() {
        // After an end, the next client has just connected. To do so again would hold up its first answers.
        if (ageOf(followedAt) > PAUSE_MS) await ask(client => client.reconnect())
      },
      count: path => ask(client => client.count(path)),
      commit,
      transact: (...what) => ask(client => client.transact(...what)),
      uploaded: () => ask(client => client.uploaded()),
      async close() {
        isClosed = true
        await client.close()
      },
      clear: () => client.clear(),
    },
  }
}
