import { sameJson } from '../base/same-json.ts'
import { jsonOf, listOf, recordOf } from '../base/stored.ts'
import { stillSeen } from '../trees/list-changes.ts'
import type { Block } from './block.ts'

/**
 * An exercise as it was seen, to merge what was made of it with what is stored by now: a phase that was changed here
 * outlives its deletion there, and a drawing that was changed there one that was only looked at here.
 */
export function seenBlock(seen: Block, stored: Block | undefined, made: Block | undefined): Block {
  if (!stored || !made) return seen
  const [there, is] = [stored, made].map(({ ph = [] }) => new Map(ph.map(phase => [phase.id, phase])))
  const ph = seen.ph && stillSeen(seen.ph, stored.ph ?? [], made.ph ?? [])
  const phases = ph?.map(phase => seenDrawing(phase, there!.get(phase.id), is!.get(phase.id)))
  return { ...seenDrawing(seen, stored, made), ...(phases && { ph: phases }) }
}

type Drawn = Partial<Pick<Block, 'img' | 'board' | 'lam' | 'imgD'>>

/** A picture is made of its drawing: they are one change, or none. */
function seenDrawing<T extends Drawn>(seen: T, stored: T | undefined, made: T | undefined): T {
  if (!stored || !made || !(made.board || made.lam)) return seen
  const [there, was, is] = [stored, seen, made].map(({ board, lam }) => [board, lam])
  const isOnlyBlank = !seen.board && !!made.board && !hasDrawing(made)
  if (!sameJson(was, is) && !isOnlyBlank) return { ...seen, img: '', imgD: '' }
  if (sameJson(was, there)) return seen
  const { img, imgD, board, lam } = made
  return { ...seen, img, imgD, board, lam }
}

/** Whether there is more than a blank field. */
export function hasDrawing({ board }: Drawn): boolean {
  const { items, sk } = recordOf(board?.board)
  return listOf(items).length > 0 || !!sk
}

/** Whether a drawing has come back as it was opened: the board app and the physical editor write some of it anew. */
export function isSameDrawing(opened: Drawn, back: Drawn): boolean {
  return sameJson(drawingOf(opened), drawingOf(back))
}

function drawingOf({ board, lam = '' }: Drawn): readonly object[] {
  const { id, updated, legPos, title, ...drawing } = recordOf(board?.board)
  const { id: sheetId, fecha, sample, exercise, ...sheet } = recordOf(jsonOf(lam))
  return [drawing, sheet]
}
