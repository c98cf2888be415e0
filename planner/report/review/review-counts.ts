import { clamp } from '../../../common/clamp.ts'
import type { Block, BlockMaterial } from '../../core/blocks/block.ts'
import { materialKey } from '../../core/blocks/materials.ts'
import { moveItem } from '../../editing/widgets/move-item.ts'
import { MAX_PARTICIPANTS } from '../../editing/widgets/participants.ts'
import type { Decision } from '../diff/marked-text.ts'
import type { CountRow, MaterialRow, ReviewState } from './review-state.ts'

/** The coach has to decide about a proposed count if the exercise has a different count, and he hasn't set one himself. */
export function asksDecision({ base, prop, v }: CountRow): boolean {
  return base > 0 && prop !== base && v === undefined
}

/** The count that results from what the coach has decided. With `acceptPending`, a pending change counts as accepted. */
export function countValue(row: CountRow, acceptPending = false): number {
  if (!asksDecision(row)) return row.v ?? (row.prop || row.base)
  return (row.decision ? row.decision === 'si' : acceptPending) ? row.prop : row.base
}

/** Taking the same decision again takes it back. */
export function decideCount<T extends CountRow>(row: T, decision: Decision): T {
  return { ...row, decision: row.decision === decision ? undefined : decision }
}

export function addToParticipantCount(row: CountRow, step: number): CountRow {
  return { ...row, v: clamp(countValue(row) + step, 0, MAX_PARTICIPANTS) }
}

export function addToMaterialCount(row: MaterialRow, step: number): MaterialRow {
  return { ...row, v: Math.max(1, countValue(row) + step) }
}

export function shownMaterials({ filas }: ReviewState): MaterialRow[] {
  return filas.filter(row => !row.off)
}

export function changeMaterial(
  state: ReviewState,
  name: string,
  change: (row: MaterialRow) => MaterialRow,
): ReviewState {
  return { ...state, filas: state.filas.map(row => (row.name === name ? change(row) : row)) }
}

/** `from` and `to` count among the rows that are shown. */
export function moveMaterial(state: ReviewState, from: number, to: number): ReviewState {
  return {
    ...state,
    filas: [...moveItem(shownMaterials(state), from, to), ...state.filas.filter(row => row.off)],
  }
}

/** The exercise as the category and material dialogs are to see it. */
export function listsView(state: ReviewState, block: Block): Block {
  const mats = shownMaterials(state).map(row => ({ name: row.name, e: row.e, n: listedCount(row) }))
  return { ...block, cats: [...state.cats], mats }
}

/** The opposite of `listsView`: takes over the categories and materials as the dialogs have changed them. */
export function withListsView(state: ReviewState, { cats, mats }: Block): ReviewState {
  const isSame = (row: MaterialRow, { name }: BlockMaterial) => materialKey(row.name) === materialKey(name)
  const existing = state.filas.map(row => {
    const listed = mats.find(material => isSame(row, material))
    if (!listed) return { ...row, off: true }
    const v = listed.n ?? 1
    return row.off || v !== listedCount(row) ? { ...row, off: false, v } : row
  })
  const added = mats
    .filter(material => !state.filas.some(row => isSame(row, material)))
    .map(({ name, e, n = 1 }) => ({ name, e, base: 0, prop: 0, v: n }))
  return { ...state, cats, filas: [...existing, ...added] }
}

function listedCount(row: MaterialRow): number {
  return countValue(row) || 1
}
