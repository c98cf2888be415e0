import { DAY_MS } from '../time/day-numbers.ts'

export const DAYS_IN_TRASH = 30

/** `delAt` is when the item was put in the trash. */
export interface Trashable {
  readonly delAt?: number
}

export function splitTrash<T extends Trashable>(items: readonly T[]): { live: T[]; trash: T[] } {
  return { live: items.filter(item => !item.delAt), trash: items.filter(item => item.delAt) }
}

/** `old` are the items whose time in the trash is over. */
export function splitExpiredTrash<T extends Trashable>(
  items: readonly T[],
  now = Date.now(),
): { keep: T[]; old: T[] } {
  const isOld = (item: T) => isExpired(item, now)
  return { keep: items.filter(item => !isOld(item)), old: items.filter(isOld) }
}

export function isExpired({ delAt }: Trashable, now = Date.now()): boolean {
  return !!delAt && now - delAt > DAYS_IN_TRASH * DAY_MS
}

/** A day that has begun counts as a whole one. */
export function daysLeftInTrash({ delAt = 0 }: Trashable, now = Date.now()): number {
  return Math.max(0, Math.ceil(DAYS_IN_TRASH - (now - delAt) / DAY_MS))
}
