import { ServiceError } from './service-error.ts'

/** A value as the document service sends and stores it: one field that names its type. */
export type Value =
  | { nullValue: null }
  | { booleanValue: boolean }
  | { integerValue: string }
  | { doubleValue: number | string }
  | { stringValue: string }
  | { timestampValue: string }
  | { arrayValue: { values?: Value[] } }
  | { mapValue: { fields?: Fields } }

export type Fields = Record<string, Value>

/** Microseconds since 1970 of an ISO time with up to nine decimals. */
export function timeToMicros(time: string): number {
  const [, seconds = '', decimals = ''] = /^(.*?)(?:\.(\d+))?Z$/.exec(time) ?? []
  return Date.parse(`${seconds}Z`) * 1000 + Number(decimals.padEnd(6, '0').slice(0, 6))
}

export function microsToTime(micros: number): string {
  const seconds = new Date(Math.floor(micros / 1000)).toISOString().slice(0, 19)
  return `${seconds}.${String(micros % 1_000_000).padStart(6, '0')}Z`
}

export function toFields(data: Record<string, unknown>): Fields {
  return Object.fromEntries(Object.entries(data).map(([name, value]) => [name, toValue(value)]))
}

export function fromFields(fields: Fields): Record<string, unknown> {
  return Object.fromEntries(Object.entries(fields).map(([name, value]) => [name, fromValue(value)]))
}

function toValue(value: unknown): Value {
  if (value === null || value === undefined) return { nullValue: null }
  if (typeof value === 'boolean') return { booleanValue: value }
  if (typeof value === 'string') return { stringValue: value }
  if (typeof value === 'number') {
    return Number.isSafeInteger(value) ? { integerValue: String(value) } : { doubleValue: value }
  }
  if (value instanceof Date) return { timestampValue: value.toISOString() }
  if (Array.isArray(value)) return { arrayValue: { values: value.map(toValue) } }
  return { mapValue: { fields: toFields(value as Record<string, unknown>) } }
}

function fromValue(value: Value): unknown {
  if ('booleanValue' in value) return value.booleanValue
  if ('integerValue' in value) return Number(value.integerValue)
  if ('doubleValue' in value) return Number(value.doubleValue)
  if ('stringValue' in value) return value.stringValue
  if ('timestampValue' in value) return new Date(value.timestampValue)
  if ('arrayValue' in value) return (value.arrayValue.values ?? []).map(fromValue)
  if ('mapValue' in value) return fromFields(value.mapValue.fields ?? {})
  return null
}

const MAX_DOCUMENT_BYTES = 1_048_576
const MAX_NAME_BYTES = 1500
const MAX_DEPTH = 20

/** Throws for documents that the hosted service would refuse, so that they are noticed during development. */
export function checkDocument(name: string, fields: Fields): void {
  for (const id of idsIn(name))
    if (!isName(id) || id === '.' || id === '..') throw invalid(`'${id}' is no valid id.`)
  const bytes = documentSize(name, fields)
  if (bytes > MAX_DOCUMENT_BYTES) {
    throw invalid(
      `Document '${name}' cannot be written because its size (${bytes} bytes) exceeds the maximum allowed size of ${MAX_DOCUMENT_BYTES} bytes.`,
    )
  }
}

/** In bytes, as the hosted service counts them. */
export function documentSize(name: string, fields: Fields): number {
  return idsIn(name).reduce((sum, id) => sum + bytesOf(id) + 1, 16) + 32 + sizeOfFields(fields, 1)
}

/** The ids of collections and documents in a full name, after "projects/…/databases/…/documents". */
const idsIn = (name: string) => name.split('/').slice(5)

function sizeOfFields(fields: Fields, depth: number): number {
  let bytes = 0
  for (const [name, value] of Object.entries(fields)) {
    if (!isName(name)) throw invalid(`Field name '${name.slice(0, 80)}' is not allowed.`)
    bytes += bytesOf(name) + 1 + sizeOfValue(value, depth)
  }
  return bytes
}

function sizeOfValue(value: Value, depth: number): number {
  if (depth > MAX_DEPTH) throw invalid(`Values are nested deeper than ${MAX_DEPTH} levels.`)
  if ('stringValue' in value) return bytesOf(value.stringValue) + 1
  if ('mapValue' in value) return 32 + sizeOfFields(value.mapValue.fields ?? {}, depth + 1)
  if ('arrayValue' in value) {
    return (value.arrayValue.values ?? []).reduce((bytes, item) => {
      if ('arrayValue' in item) throw invalid('Nested arrays are not allowed.')
      return bytes + sizeOfValue(item, depth + 1)
    }, 0)
  }
  return 'booleanValue' in value || 'nullValue' in value ? 1 : 8
}

/** Whether a text can name a field or be an id: the service keeps names like `__this__` for itself. */
const isName = (text: string) => !!text && bytesOf(text) <= MAX_NAME_BYTES && !/^__.*__$/s.test(text)
const bytesOf = (text: string) => Buffer.byteLength(text)
const invalid = (message: string) => new ServiceError('INVALID_ARGUMENT', message)
