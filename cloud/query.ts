import type { Document, Documents } from './documents.ts'
import { ServiceError } from './service-error.ts'
import { timeToMicros, type Value } from './values.ts'

/** All documents of a collection, or those in which the value of one field passes a test. */
export interface Query {
  collection: string
  /** If set, the query reads all collections of the same name below this document. */
  below?: string
  where?: { field: string; accepts(value: Value): boolean }
}

interface FieldFilter {
  field: { fieldPath: string }
  op: string
  value: Value
}

export interface StructuredQuery {
  select?: { fields: { fieldPath: string }[] }
  from?: { collectionId?: string; allDescendants?: boolean }[]
  orderBy?: { field: { fieldPath: string } }[]
  where?: { fieldFilter?: FieldFilter }
  limit?: unknown
  offset?: unknown
  startAt?: unknown
  endAt?: unknown
}

export function readQuery(parent: string, query: StructuredQuery): Query {
  const [from, ...more] = query.from ?? []
  if (!from?.collectionId || more.length > 0) throw unsupported('source')
  if (query.limit || query.offset || query.startAt || query.endAt) throw unsupported('range')
  const filter = query.where?.fieldFilter
  // The order is only checked, as the client sorts the answer itself. Any field but the filter's is refused: the hosted
  // service would leave out the documents without that field.
  const order = (query.orderBy ?? []).map(({ field }) => field.fieldPath)
  if (order.some(field => field !== '__name__' && field !== filter?.field.fieldPath))
    throw unsupported('order')
  const collection = `${parent}/${from.collectionId}`
  if (!query.where) return { collection, below: from.allDescendants ? parent : undefined }
  // Filtering all collections of one name is refused, too: the hosted service would need an extra index for it.
  if (!filter || from.allDescendants) throw unsupported('filter')
  return { collection, where: { field: filter.field.fieldPath, accepts: readFilter(filter) } }
}

/** Reads the one filter that the planner uses: a time stamp at or after a given time. */
function readFilter({ op, value }: FieldFilter): (value: Value) => boolean {
  if (op !== 'GREATER_THAN_OR_EQUAL' || !('timestampValue' in value)) throw unsupported('filter')
  const since = timeToMicros(value.timestampValue)
  return stored => 'timestampValue' in stored && timeToMicros(stored.timestampValue) >= since
}

export function matches({ collection, below, where }: Query, document: Document | undefined): boolean {
  if (!document) return false
  const home = document.name.slice(0, document.name.lastIndexOf('/'))
  const isBelow = below && home.startsWith(`${below}/`) && home.endsWith(collection.slice(below.length))
  if (home !== collection && !isBelow) return false
  if (!where) return true
  const value = document.fields[where.field]
  return !!value && where.accepts(value)
}

export function find(query: Query, documents: Documents): Document[] {
  const { collection, below } = query
  const all = below ? documents.under(`${below}/`) : documents.in(collection)
  return all.filter(document => matches(query, document))
}

const unsupported = (what: string) =>
  new ServiceError('UNIMPLEMENTED', `The local cloud knows no such query ${what}.`)
