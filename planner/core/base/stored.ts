import { startOfText } from '../../../common/text.ts'

/** These functions read values that come from outside. Whatever was stored, they return the type that is expected. */

export type StoredRecord = Readonly<Record<string, unknown>>

export function isRecord(value: unknown): value is StoredRecord {
  return typeof value === 'object' && value !== null && !Array.isArray(value)
}

/** The stored record, or an empty one if `value` is something else. */
export function recordOf(value: unknown): StoredRecord {
  return isRecord(value) ? value : {}
}

/** The parsed text; `undefined` if it isn't valid JSON. */
export function jsonOf(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch {
    return undefined
  }
}

export function listOf(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : []
}

/** A text as it is, a number as text, and an empty text for anything else. */
export function textOf(value: unknown): string {
  if (typeof value === 'string') return value
  return typeof value === 'number' && Number.isFinite(value) ? String(value) : ''
}

/** A text as people meant it: without blanks around it and at most `length` characters long. */
export function shortTextOf(value: unknown, length: number): string {
  return startOfText(textOf(value).trim(), length).trimEnd()
}

export function textsOf(value: unknown): string[] {
  return listOf(value).filter(entry => typeof entry === 'string')
}

/** A finite number, also one written as text; `undefined` for anything else. */
export function maybeNumberOf(value: unknown): number | undefined {
  const number = typeof value === 'string' && value.trim() ? Number(value) : value
  return typeof number === 'number' && Number.isFinite(number) ? number : undefined
}

export function numberOf(value: unknown): number {
  return maybeNumberOf(value) ?? 0
}

export function flagOf(value: unknown): true | undefined {
  return value ? true : undefined
}

/**
 * `T` with every field present, though its value may be `undefined`. When `T` gets a new field, the compiler reports each
 * place that lists the fields and lacks the new one.
 */
export type Every<T> = { [K in keyof Required<T>]: T[K] }

/** Makes a record from the complete list of its fields, and leaves out those that are `undefined`. */
export function withoutUndefined<T extends object>(fields: Every<T>): T {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value !== undefined)) as T
}

/** Leaves out the fields that are empty, 0 or false: in records, an optional field is absent rather than empty. */
export function withoutEmpty<T extends object>(fields: T): { [K in keyof T]?: NonNullable<T[K]> } {
  return Object.fromEntries(Object.entries(fields).filter(([, value]) => value)) as never
}
