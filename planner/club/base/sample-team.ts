import type { Mesocycle, TimetableSlot } from '../../core/time/seasons.ts'
import type { DraftTeam } from './club-draft.ts'

/** Small teams for tests, in the season 2025-26. */

export function sampleTeam(fields: Partial<DraftTeam> = {}): DraftTeam {
  const season = { t: '2025-26', ta: '2025-07-01', tb: '2026-06-30', s: [], ms: [] }
  return { id: 'q1', n: 'Juvenil', m: '', p: '', k: 0, ...season, ...fields }
}

/** A mesocycle whose name is also its id. */
export function cycle(n: string, a = '2025-09-01', b = '2025-12-22', gen = false): Mesocycle {
  return { id: n, n, a, b, c: '#bfd9f2', ...(gen && { gen }) }
}

export function slot(d: number[], a = '18:00', ...m: string[]): TimetableSlot {
  return { d, a, b: '', c: '', m }
}
