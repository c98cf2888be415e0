import { randomText } from '../../common/text.ts'

/** Ten characters of 0–9 and a–z: seven random ones, then three of the clock's. */
export function makeId(): string {
  return randomText(7) + Date.now().toString(36).slice(-3)
}

/** A copy as storage would return it: fields without a value are gone. */
export function deepClone<T>(value: T): T {
  return JSON.parse(JSON.stringify(value))
}

/** A table's entry by a key from outside: names that every object inherits are no entries. */
export function lookUp<T>(table: Readonly<Record<string, T>>, key: string): T | undefined {
  return Object.hasOwn(table, key) ? table[key] : undefined
}
