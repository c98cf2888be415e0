import { boardContext } from '../../model/context.ts'
import { session } from '../../model/session.ts'
import type { BoardItem, TokenItem, TokenKind } from '../../model/types.ts'

/** The numbers and role labels that new people and arrows get. */

const HIGHEST_ORDER = 99

export function nextTokenNumber(kind: TokenKind): string | number {
  if (kind === 'co') return 'E'
  const numbers = tokens()
    .filter(token => token.kind === kind)
    .map(({ num }) => Number.parseInt(String(num), 10))
    .filter(Number.isFinite)
  // Except among rivals, number 1 is the goalkeeper's.
  const first = kind === 'gk' || kind === 'rv' ? 1 : 2
  return numbers.length ? Math.max(...numbers) + 1 : first
}

/** "P" gives "P3" after "P1" and "P2". */
export function nextRoleLabel(prefix: string): string {
  const pattern = new RegExp(`^${prefix}(\\d+)$`)
  const numbers = tokens().map(({ label }) => Number(pattern.exec(label ?? '')?.[1] ?? 0))
  return prefix + (Math.max(0, ...numbers) + 1)
}

export function nextLineNumber(): number {
  const numbers = items().map(item => (item.t === 'line' && item.n) || 0)
  return Math.min(HIGHEST_ORDER, Math.max(0, ...numbers) + 1)
}

/** The number of a new arrow, for coaches who want their arrows numbered. */
export function nextAutoNumber(): number | undefined {
  return session.profile.autoNum === false ? undefined : nextLineNumber()
}

function items(): readonly BoardItem[] {
  return boardContext.board?.items ?? []
}

function tokens(): TokenItem[] {
  return items().filter(item => item.t === 'tok')
}
