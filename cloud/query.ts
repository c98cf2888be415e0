import type { Document, Documents } from './documents.ts'
import { ServiceError } from './service-error.ts'
import { timeToMicros, type Value } from './values.ts'

/** A collection, or those of its documents in which a field has a value that counts. */
export interface Query {
  collection: string
  where?: { field: string; counts(value: Value): boolean }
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
  if (!from?.collectionId || more.length > 0 || from.allDescendants) throw unknown('source')
  if (query.limit || query.offset || query.startAt || query.endAt) throw unknown('range')
  const filter = query.where?.fieldFilter
  // The client sorts by itself, but a document without the field that it sorts by is not found either.
  const order = (query.orderBy ?? []).map(({ field }) => field.fieldPath)
  if (order.some(field => field !== '__name__' && field !== filter?.field.fieldPath)) throw unknown('order')
  const collection = `${parent}/${from.collectionId}`
  if (!query.where) return { collection }
  if (!filter) throw unknown('filter')
  return { collection, where: { field: filter.field.fieldPath, counts: readFilter(filter) } }
}

/** The two that the planner uses: stamped at or after a time, and one of some texts. */
function readFilter({ op, value }: FieldFilter): (value: Value) => boolean {
  if (op === 'GREATER_THAN_OR_EQUAL' && 'timestampValue' in value) {
    const since = timeToMicros(value.timestampValue)
    return stored => 'timestampValue' in stored && timeToMicros(stored.timestampValue) >= since
  }
  if (op === 'IN' && 'arrayValue' in value) {
    const texts = new Set(value.arrayValue.values?.map(one => 'stringValue' in one && one.stringValue))
    return stored => 'stringValue' in stored && texts.has(stored.stringValue)
  }
  throw unknown('filter')
}

export function matches({ collection, where }: Query, document: Document | undefined): boolean {
  if (!document || document.name.slice(0, document.name.lastIndexOf('/')) !== collection) return false
  if (!where) return true
  const value = document.fields[where.field]
  return !!value && where.counts(value)
}

export function find(query: Query, documents: Documents): Document[] {
  return documents.in(query.collection).filter(document => matches(query, document))
}

const unknown = (what: string) =>
  new ServiceError('UNIMPLEMENTED', `The local cloud knows no such query ${what}.`)
