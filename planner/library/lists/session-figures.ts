import { type BlockType, blockTypeLabels, blockTypes } from '../../core/blocks/catalogues.ts'
import type { SessionSummary } from '../../core/sessions/session-summary.ts'

interface PartShare {
  readonly type: BlockType
  /** Minutes, or the number of blocks if the summary has no minutes. */
  readonly value: number
}

/** The segments of a session's parts line. */
export function partShares({ tmin, types }: Pick<SessionSummary, 'tmin' | 'types'>): PartShare[] {
  return blockTypes
    .map(type => ({ type, value: (tmin ?? types)[type] ?? 0 }))
    .filter(({ value }) => value > 0)
}

/** "Calentamiento 15 min, Parte principal 40 min" */
export function partsLabel(session: Pick<SessionSummary, 'tmin' | 'types'>): string {
  const parts = partShares(session).map(
    ({ type, value }) => blockTypeLabels[type] + (session.tmin ? ` ${value} min` : ''),
  )
  return parts.join(', ') || 'Sin ejercicios'
}

/** "1 calentamiento, 3 parte principal" */
export function blocksByPart({ types }: Pick<SessionSummary, 'types'>): string {
  return partShares({ types })
    .map(({ type, value }) => `${value} ${blockTypeLabels[type].toLowerCase()}`)
    .join(', ')
}

/** "60 min · 3 P · 6 M"; what is zero is left out. */
export function otherFigures({
  total,
  gk,
  aux,
  mats,
}: Pick<SessionSummary, 'total' | 'gk' | 'aux' | 'mats'>): string {
  const figures = Object.entries({ min: total, P: gk, A: aux, M: mats })
  return figures.flatMap(([unit, value]) => (value ? `${value} ${unit}` : [])).join(' · ')
}
