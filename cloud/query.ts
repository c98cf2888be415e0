import type { Document, Documents } from './documents.ts'
import { ServiceError } from './service-error.ts'
import { timeToMicros, type Value } from './values.ts'

/** A collection, or those of its documents stamped at or after a time: the two questions the planner asks. */
export interface Query {
  collection: string
  since?: { field: string; time: number }
}

export interface StructuredQuery {
  select?: { fields: { fieldPath: string }[] }
  from?: { collectionId?: string; allDescendants?: boolean }[]
  orderBy?: { field: { fieldPath: string } }[]
  where?: { fieldFilter?: { field: { fieldPath: string }; op: string; value: Value } }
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
  if (filter?.op !== 'GREATER_THAN_OR_EQUAL' || !('timestampValue' in filter.value)) throw unknown('filter')
  return {
    collection,
    since: { field: filter.field.fieldPath, time: timeToMicros(filter.value.timestampValue) },
  }
}

export function matches(query: Query, document: Document | undefined): boolean {
  if (!document || document.name.slice(0, document.name.lastIndexOf('/')) !== query.collection) return false
  if (!query.since) return true
  const value = document.fields[query.since.field]
  return !!value && 'timestampValue' in value && timeToMicros(value.timestampValue) >= query.since.time
}

export function find(query: Query, documents: Documents): Document[] {
  return documents.in(query.collection).filter(document => matches(query, document))
}

const unknown = (what: string) =>
  new ServiceError('UNIMPLEMENTED', `The local cloud knows no such query ${what}.`)
