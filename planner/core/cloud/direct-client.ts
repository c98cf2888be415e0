import type { FirebaseOptions } from 'firebase/app'
import type { DbClient } from './db-client.ts'
import { lastSegment } from './encode.ts'

const HOSTED = 'https://firestore.googleapis.com'
/** By the answer's status; any other failure may pass. */
const REFUSALS = new Map([
  [400, 'invalid-argument'],
  [403, 'permission-denied'],
])

/**
 * What the database's own client can't do, by the service's plain requests: it reads documents only whole, with their
 * pictures, and takes each deletion through the device's copy, which costs minutes for thousands.
 */
export function directClient(
  { projectId, apiKey }: FirebaseOptions,
  idToken: () => Promise<string>,
  server = HOSTED,
): Pick<DbClient, 'ids' | 'erase'> {
  const root = `projects/${projectId}/databases/(default)/documents`

  async function send(method: string, body: object): Promise<Response> {
    return fetch(`${server}/v1/${encodeURI(method)}?key=${apiKey}`, {
      method: 'POST',
      headers: { Authorization: `Bearer ${await idToken()}` },
      body: JSON.stringify(body),
    })
  }

  async function ask(method: string, body: object): Promise<unknown> {
    const answer = await send(method, body).catch(() => undefined)
    if (answer?.ok) return answer.json()
    const code = (answer && REFUSALS.get(answer.status)) ?? 'unavailable'
    throw Object.assign(new Error(code), { code })
  }

  return {
    async ids(collection) {
      const id = lastSegment(collection)
      const parent = collection.slice(0, -id.length - 1)
      const structuredQuery = {
        from: [{ collectionId: id }],
        select: { fields: [{ fieldPath: '__name__' }] },
      }
      const found = await ask(`${root}/${parent}:runQuery`, { structuredQuery })
      return (found as { document?: { name: string } }[]).flatMap(({ document }) =>
        document ? lastSegment(document.name) : [],
      )
    },
    async erase(paths) {
      await ask(`${root}:commit`, { writes: paths.map(path => ({ delete: `${root}/${path}` })) })
    },
  }
}
