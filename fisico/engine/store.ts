/** What the page keeps on the device, as JSON text. Storage that fails never stops the page. */
export const store = {
  /** The stored value; `fallback` when there is none, it cannot be read or is of another kind. */
  get<T>(key: `velmar-fisico-${string}`, fallback: T): T {
    try {
      const value: unknown = JSON.parse(localStorage.getItem(key) || 'null')
      return value !== null && (fallback === null || kind(value) === kind(fallback)) ? (value as T) : fallback
    } catch {
      return fallback
    }
  },

  /** Answers whether the value was stored. */
  set(key: `velmar-fisico-${string}`, value: unknown): boolean {
    try {
      localStorage.setItem(key, JSON.stringify(value))
      return true
    } catch {
      return false
    }
  },
}

function kind(value: unknown): string {
  return Array.isArray(value) ? 'list' : typeof value
}
