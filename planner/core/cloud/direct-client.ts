import type { FirebaseOptions } from 'firebase/app'
import { failure } from './cloud-error.ts'
import type { DbClient } from './db-client.ts'
import { lastSegment, STAMP_FIELD } from './encode.ts'

const HOSTED = 'https://firestore.googleapis.com'
/** What the server's refusals mean, by HTTP status. */
const REFUSALS = new Map([
  [400, 'invalid-argument'],
  [403, 'permission-denied'],
  [429, 'resource-exhausted'],
])

interface Found {
  readonly name: string
  readonly fields?: Readonly<Record<string, { stringValue?: string; timestampValue?: string }>>
}

/**
 * Plain requests for what is too slow with the database's own client: it reads documents only whole, with their pictures,
 * and takes each deletion through the device's copy, which costs minutes for thousands.
 */
export function directClient(
  { projectId, apiKey }: FirebaseOptions,
  idToken: () => Promise<string>,
  server = HOSTED,
): Pick<DbClient, 'ids' | 'findBelow' | 'erase'> & { writeEmpty(path: string): Promise<void> } {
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
    const content = answer?.ok ? await answer.json().catch(() => undefined) : undefined
    // If the service fails in the middle of a long answer, the answer's last element says so.
    if (content && !content.at?.(-1)?.error) return content
    throw failure((answer && REFUSALS.get(answer.status)) ?? 'unavailable')
  }

  /** The documents of some collections below `parent`, with these fields only. */
  async function fieldsIn(parent: string, from: object, ...fields: string[]): Promise<Found[]> {
    const select = { fields: fields.map(fieldPath => ({ fieldPath })) }
    const structuredQuery = { from: [from], select }
    const found = await ask(`${root}/${parent}:runQuery`, { structuredQuery })
    return (found as { document?: Found }[]).flatMap(({ document }) => document ?? [])
  }

  const commit = (writes: readonly object[]) => ask(`${root}:commit`, { writes })

  return {
    async ids(collection) {
      const collectionId = lastSegment(collection)
      const parent = collection.slice(0, -collectionId.length - 1)
      return (await fieldsIn(parent, { collectionId }, '__name__')).map(({ name }) => lastSegment(name))
    },
    async findBelow(path, collectionId, field, texts) {
      // Filtered here: to filter by itself, the service would need an index that the project has to define.
      const found = await fieldsIn(path, { collectionId, allDescendants: true }, field, STAMP_FIELD)
      const meant = found.filter(({ fields }) => texts.includes(fields?.[field]?.stringValue ?? ''))
      return meant.map(({ name, fields }) => ({
        path: name.slice(root.length + 1),
        stamp: Date.parse(fields?.[STAMP_FIELD]?.timestampValue ?? ''),
      }))
    },
    async erase(paths) {
      await commit(paths.map(path => ({ delete: `${root}/${path}` })))
    },
    async writeEmpty(path) {
      await commit([{ update: { name: `${root}/${path}` } }])
    },
  }
}
