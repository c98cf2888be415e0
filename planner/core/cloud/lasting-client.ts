import { sleep } from '../base/pace.ts'
import { CloudError } from './cloud-error.ts'
import type { DbClient, DbReader } from './db-client.ts'
import { ageOf, SECOND } from './waiting-times.ts'

export type OwnClient = Omit<DbClient, 'ids' | 'findBelow' | 'erase' | 'tryWriting' | 'persistent'>

/** The least time between two renewals: a client may end again right after its start. */
const PAUSE_MS = 10 * SECOND

/**
 * The database's own client ends for good when one of its checks fails, which happens after outages: from then on it answers
 * nothing. `hearEnd` opens another, which is asked again what wasn't answered, and goes on with what is followed.
 */
export function lastingClient(open: () => OwnClient): { client: OwnClient; hearEnd(): void } {
  let client = open()
  let renewedAt = 0
  /** Set from a client's end until there is the next one. */
  let renewal: Promise<void> | undefined
  let isClosed = false
  const unanswered = new Set<() => void>()
  const followed = new Set<() => void>()

  function hearEnd(): void {
    if (isClosed || renewal) return
    renewal = sleep(Math.max(0, PAUSE_MS - ageOf(renewedAt))).then(() => {
      renewal = undefined
      client.close().catch(() => {})
      client = open()
      renewedAt = Date.now()
      for (const follow of followed) follow()
    })
    for (const giveUp of unanswered) giveUp()
  }

  async function ask<T>(question: (client: OwnClient) => Promise<T>, isRepeated = false): Promise<T> {
    while (renewal) await renewal
    const asked = client
    let giveUp = () => {}
    const end = new Promise<never>((_, reject) => {
      giveUp = () => reject(new CloudError('velmar/device-lost'))
    })
    unanswered.add(giveUp)
    try {
      return await Promise.race([question(asked), end])
    } catch (error) {
      // What two clients have ended over isn't asked a third time.
      if (isRepeated || (asked === client && !renewal)) throw error
    } finally {
      unanswered.delete(giveUp)
    }
    return ask(question, true)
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
        let end = () => {}
        const follow = () => {
          const asked = client
          // A client that is closed reports all that it follows as refused.
          end = client.follow(path, heard, () => asked === client && refused(), since)
        }
        if (!renewal) follow()
        followed.add(follow)
        return () => {
          followed.delete(follow)
          if (!renewal) end()
        }
      },
      reconnect: () => ask(client => client.reconnect()),
      count: path => ask(client => client.count(path)),
      commit: writes => ask(client => client.commit(writes)),
      transact: (...what) => ask(client => client.transact(...what)),
      uploaded: () => ask(client => client.uploaded()),
      async close() {
        while (renewal) await renewal
        isClosed = true
        await client.close()
      },
      clear: () => client.clear(),
    },
  }
}
