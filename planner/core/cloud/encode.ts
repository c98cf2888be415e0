import { isRecord, type StoredRecord } from '../base/stored.ts'
import { CloudError } from './cloud-error.ts'

/** Set by the server at every write; no part of the document as the planner sees it. */
export const STAMP_FIELD = 'velmarAt'

/** Holds the whole document as JSON where the database can't take it as it is. */
const JSON_FIELD = 'velmarJson'

/** The database takes 1 MiB, its own names and stamps included. */
const MAX_DOC_BYTES = 900_000

/** How deep records and lists may be nested in a document. The database takes 20 levels: this keeps two in reserve. */
const MAX_LEVEL = 18

/** The form in which a document is stored; refused (`velmar/doc-too-large`) when it is too large for that. */
export function encodeCloudDoc(document: object | undefined): StoredRecord {
  const text = JSON.stringify(document ?? {})
  // Reading the text back drops whatever JSON can't express.
  const plain = JSON.parse(text)
  const fits = isStorable(plain, 0)
  const stored = fits ? plain : { [JSON_FIELD]: text }
  if (isLongerThan(fits ? text : JSON.stringify(stored), MAX_DOC_BYTES))
    throw new CloudError('velmar/doc-too-large')
  return stored
}

/** The document that was written; an absent one stays absent. */
export function decodeCloudDoc(stored: StoredRecord | undefined): unknown {
  if (!stored) return stored
  const { [STAMP_FIELD]: _stamp, ...document } = stored
  const text = document[JSON_FIELD]
  if (typeof text !== 'string' || Object.keys(document).length !== 1) return document
  try {
    return JSON.parse(text)
  } catch {
    return document
  }
}

/** The one form of a path: "a//b/" is "a/b". */
export function normaliseDocPath(path: string): string {
  const segments = path.split('/').filter(Boolean)
  if (!segments.length) throw new Error('Ruta de documento vacía')
  return segments.join('/')
}

export function lastSegment(path: string): string {
  return path.slice(path.lastIndexOf('/') + 1)
}

/** The database takes no list directly in a list, no deep nesting, and not every name. */
function isStorable(value: unknown, level: number): boolean {
  if (level > MAX_LEVEL) return false
  if (Array.isArray(value))
    return value.every(element => !Array.isArray(element) && isStorable(element, level + 1))
  if (!isRecord(value)) return true
  return Object.keys(value).every(name => isFieldName(name) && isStorable(value[name], level + 1))
}

function isFieldName(name: string): boolean {
  return name !== '' && !(name.startsWith('__') && name.endsWith('__'))
}

/** In UTF-8. Most texts need no counting: a character takes one to three bytes, half of a surrogate pair two. */
function isLongerThan(text: string, maxBytes: number): boolean {
  if (text.length > maxBytes) return true
  if (text.length * 3 <= maxBytes) return false
  let bytes = text.length
  for (let i = 0; i < text.length; i++) {
    const code = text.charCodeAt(i)
    if (code > 0x7f) bytes += code > 0x7ff && (code < 0xd800 || code > 0xdfff) ? 2 : 1
  }
  return bytes > maxBytes
}
