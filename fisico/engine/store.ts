import { readLocalJson, writeLocal } from '../../common/local-storage.ts'

type Key = `velmar-fisico-${string}`

/** The page's settings on the device, as JSON text. Storage that fails never stops the page. */
export const store = {
  /** The stored value; `fallback` when there is none, it cannot be read or is of another kind. */
  get<T>(key: Key, fallback: T): T {
    const value = readLocalJson(key)
    return value !== undefined && (fallback === null || kind(value) === kind(fallback))
      ? (value as T)
      : fallback
  },

  /** Answers whether the value was stored. */
  set(key: Key, value: unknown): boolean {
    return writeLocal(key, JSON.stringify(value))
  },
}

function kind(value: unknown): string {
  return Array.isArray(value) ? 'list' : typeof value
}
