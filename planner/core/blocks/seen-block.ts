import { sameJson } from '../base/same-json.ts'
import { jsonOf, listOf, recordOf } from '../base/stored.ts'
import { stillSeen } from '../trees/list-changes.ts'
import type { Block, BlockPhase } from './block.ts'

/**
 * Adjusts `seen`, the exercise as this device had read it, before `mergeFields` merges `made` into `stored`. So a phase that
 * was changed on this device survives if another device has deleted it, and a drawing that was only opened on this device
 * doesn't replace one that another device has changed.
 */
export function seenBlock(seen: Block, stored: Block | undefined, made: Block | undefined): Block {
  if (!made) return seen
  const [storedPhases, madePhases] = [stored, made].map(
    block => new Map(block?.ph?.map(phase => [phase.id, phase])),
  )
  const phases = seen.ph?.map(phase =>
    seenDrawing(phase, storedPhases!.get(phase.id), madePhases!.get(phase.id)),
  )
  const ph = stored ? seenPhases(phases, stored, made) : phases
  return { ...seenDrawing(seen, stored, made), ...(ph && { ph }) }
}

function seenPhases(seen: BlockPhase[] = [], stored: Block, made: Block): BlockPhase[] {
  const phases = stillSeen(seen, stored.ph ?? [], made.ph ?? [])
  const isAdded = (phase?: BlockPhase): phase is BlockPhase =>
    !!phase && !phases.some(({ id }) => id === phase.id)
  const [storedPhase, madePhase] = [stored.ph?.[0], made.ph?.[0]]
  if (stored.cx || made.cx || !isAdded(storedPhase) || !isAdded(madePhase)) return phases
  // An exercise that isn't complex can have only one second board. If both devices have added one, that of `made` stays,
  // unless it is blank. The other one is added to the seen phases: as one side lacks it, the merge takes it for deleted.
  const dropped = isBlank(madePhase) ? madePhase : storedPhase
  return [...phases, dropped]
}

type Drawn = Partial<Pick<Block, 'type' | 'img' | 'board' | 'lam' | 'imgD'>>

/** A picture is painted from its drawing: both are replaced together, or neither. */
function seenDrawing<T extends Drawn>(seen: T, stored: T | undefined, made: T | undefined): T {
  if (!made) return seen
  // A blank board in an exercise that had none doesn't count as a change.
  const isChanged = !isSamePicture(seen, made) && (!!seen.board || !isBlank(made))
  if (!isChanged && isSamePicture(seen, stored)) return seen
  // The merge takes from `made` only what differs from the version returned here. So this returns the stored drawing if that
  // of `made` is to replace it, and that of `made` if the stored one is to stay.
  const { img, imgD, board, lam } = isChanged ? (stored ?? seen) : made
  return { ...seen, img, imgD, board, lam }
}

/** Whether both show the same photo, or the same drawing, which may have been painted anew. */
export function isSamePicture(one: Drawn | undefined, other: Drawn | undefined): boolean {
  if (!one || !other) return one === other
  // The sheet (`lam`) isn't shown while the exercise is no physical one.
  const isPainted = !!other.board || (other.type === 'fisico' && !!other.lam)
  return sameJson([one.board, one.lam], [other.board, other.lam]) && (isPainted || one.img === other.img)
}

function isBlank(drawn: Drawn): boolean {
  return !!drawn.board && !hasDrawing(drawn)
}

/** Whether the board shows more than an empty pitch. */
export function hasDrawing({ board }: Drawn): boolean {
  const { items, sk } = recordOf(board?.board)
  return listOf(items).length > 0 || !!sk
}

/** Whether a drawing came back unchanged, but for fields that the board app and the physical editor write anew. */
export function isSameDrawing(opened: Drawn, back: Drawn): boolean {
  return sameJson(drawingOf(opened), drawingOf(back))
}

function drawingOf({ board, lam = '' }: Drawn): readonly object[] {
  const { id, updated, legPos, title, ...drawing } = recordOf(board?.board)
  const { id: sheetId, fecha, sample, exercise, ...sheet } = recordOf(jsonOf(lam))
  return [drawing, sheet]
}
