import type { Page } from '@playwright/test'

/** Reads a table of one of the databases that the page keeps on its device: all records, or those under `key`. */
export function readDatabase(
  page: Page,
  name: 'velmar-tesel' | 'velmar-fisico',
  table: string,
  key?: string | string[],
): Promise<unknown[]> {
  return page.evaluate(
    ([name, table, key]) =>
      new Promise<unknown[]>((resolve, reject) => {
        const opening = indexedDB.open(name)
        opening.onerror = () => reject(opening.error)
        opening.onsuccess = () => {
          const reading = opening.result.transaction(table).objectStore(table).getAll(key)
          reading.onsuccess = () => {
            opening.result.close()
            resolve(reading.result)
          }
        }
      }),
    [name, table, key] as const,
  )
}
