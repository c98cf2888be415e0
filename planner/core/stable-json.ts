import { isRecord } from './stored.ts'

/** The same text for the same value, in whatever order its fields were made. */
export function stableJson(value: unknown): string {
  const sorted = (_key: string, part: unknown) =>
    isRecord(part) ? Object.fromEntries(Object.entries(part).sort(byKey)) : part
  return JSON.stringify(value, sorted) ?? 'null'
}

function byKey([a]: [string, unknown], [b]: [string, unknown]): number {
  return a < b ? -1 : 1
}
