import type { Block } from '../../core/blocks/block.ts'
import { materialKey } from '../../core/blocks/materials.ts'
import { diffTexts } from '../diff/diff-texts.ts'
import type { Decision, MarkedText } from '../diff/marked-text.ts'
import type { BoardCounts } from '../text/counts.ts'
import type { BoardProposal } from '../text/proposal.ts'
import { descriptionsOf } from './descriptions.ts'
import { lastProposal } from './last-proposal.ts'
import { textToReview } from './start-text.ts'

/** What the coach has decided about a proposal so far. The exercise itself changes only when he applies it. */
export interface ReviewState {
  /** What the second board is taken for: "c", a continuation of the first, or "v", a variant; empty without one. */
  readonly dos: BoardProposal['dos']
  readonly gk: CountRow
  readonly aux: CountRow
  /** The materials, in the order shown. */
  readonly filas: readonly MaterialRow[]
  readonly cats: readonly string[]
  readonly tx: Readonly<Partial<Record<TextKey, MarkedText>>>
  /** The descriptions that the coach switched: to steps (true) or to running text. */
  readonly modo: Readonly<Partial<Record<TextKey, boolean>>>
  /** The final notes that the coach wrote, or removed. */
  readonly notas: Readonly<Partial<Record<TextKey, { readonly v: string | undefined }>>>
  /** Step numbers go on from phase to phase. */
  readonly cor: boolean
}

export type ChangeReview = (update: (state: ReviewState) => ReviewState) => void

/** The key of a description ends in its phase's id, which is empty for the exercise's own. */
export type TextKey = 'name' | 'setup' | 'vars' | `d:${string}`

export interface CountRow {
  /** What the exercise has, and what its boards need. */
  readonly base: number
  readonly prop: number
  readonly decision?: Decision
  /** A count that the coach set himself. */
  readonly v?: number
}

export interface MaterialRow extends CountRow {
  readonly name: string
  readonly e: string
  /** Removed by the coach. */
  readonly off?: boolean
}

export function initialReview(block: Block, counts: BoardCounts, proposal: BoardProposal): ReviewState {
  const { nombre, setup, reps } = proposal
  const before = lastProposal(block)
  const descriptions = descriptionsOf(block, proposal).map(({ id, cur, prop, proposedBefore, pasos }) => [
    `d:${id}`,
    textToReview(cur, prop, proposedBefore, pasos),
  ])
  return {
    dos: proposal.dos,
    gk: { base: positiveCount(block.gk, 0), prop: counts.gk },
    aux: { base: positiveCount(block.aux, 0), prop: counts.aux },
    filas: materialRows(block, counts),
    cats: [...new Set([...block.cats, ...proposal.cats])],
    tx: {
      name: nombre ? diffTexts(block.name, nombre, false) : undefined,
      setup: textToReview(block.setup, setup, before.setup),
      vars: textToReview(block.vars, reps, before.vars),
      ...Object.fromEntries(descriptions),
    },
    modo: {},
    notas: {},
    cor: Boolean(block.cor),
  }
}

/** The exercise's own materials, then those that only its boards show. */
function materialRows({ mats }: Block, counts: BoardCounts): MaterialRow[] {
  const needed = new Map([...counts.mats].map(([name, units]) => [materialKey(name), units]))
  const listed = new Set(mats.map(({ name }) => materialKey(name)))
  return [
    ...mats.map(({ name, e, n }) => ({
      name,
      e,
      base: positiveCount(n, 1),
      prop: needed.get(materialKey(name)) ?? 0,
    })),
    ...[...counts.mats]
      .filter(([name]) => !listed.has(materialKey(name)))
      .map(([name, prop]) => ({ name, e: '', base: 0, prop })),
  ]
}

function positiveCount(value: number | undefined, otherwise: number): number {
  return value && value > 0 ? Math.round(value) : otherwise
}
