import { newId } from '../../core/base/ids.ts'
import { sameJson } from '../../core/base/same-json.ts'
import { type Block, type BlockPhase, MAX_PHASES } from '../../core/blocks/block.ts'
import type { SetBlock } from './block-props.ts'
import { descriptionOf, hasWords } from './steps.ts'

/**
 * An exercise keeps its pictures in slots: 0 is the Block's own, the others are its phases. A complex exercise shows them
 * all, as initial setup and phases; a normal one only the first two, as "Pizarra 1" and "Pizarra 2".
 */
export type Slot = Pick<BlockPhase, 'img' | 'board'>

export function slotsOf(block: Block): Slot[] {
  return [block, ...(block.ph ?? [])]
}

/**
 * Finds the present slot of a picture that was in slot `n` when the phases had the ids `were`. Pictures whose phase is gone,
 * or didn't exist yet, get slots after the others.
 */
export function slotFinder(were: readonly string[], are: readonly string[]): (n: number) => number {
  const slots = new Map([[0, 0]])
  let next = are.length + 1
  return n => {
    const slot = slots.get(n) ?? (are.indexOf(were[n - 1] ?? '') + 1 || next++)
    slots.set(n, slot)
    return slot
  }
}

export function hasPicture(slot: Slot | undefined): boolean {
  return !!(slot?.img || slot?.board)
}

/** A picture replaces what the slot had, its board or sheet too. */
export function withPicture<T extends Slot & Pick<Block, 'lam' | 'imgD'>>(
  { board, lam, imgD, ...slot }: T,
  picture: Slot,
): T {
  return { ...slot, img: picture.img, ...(picture.board && { board: picture.board }) } as T
}

export function withoutPicture<T extends Slot>(slot: T): T {
  return withPicture(slot, { img: '' })
}

/** Position −1 is the initial setup. */
export function complexPhaseLabel(position: number): string {
  return position < 0 ? 'Disposición inicial' : `Fase ${position + 1}`
}

export function newPhase(id = newId('f')): BlockPhase {
  return { id, img: '', text: '', dmode: 'text' }
}

export function isEmptyPhase(phase: BlockPhase): boolean {
  return !hasPicture(phase) && !hasWords(phase)
}

/** A Block without phases has no `ph`. */
export function withPhases({ ph, ...block }: Block, phases: BlockPhase[]): Block {
  return phases.length ? { ...block, ph: phases } : block
}

/**
 * The first phase of a complex exercise begins with the exercise's own description. Beyond `MAX_PHASES` only a phase with a
 * picture is added: it was drawn while another device added the last one.
 */
export function addPhase(block: Block, phase: BlockPhase): Block {
  const { cx, ph = [] } = block
  if (ph.length >= MAX_PHASES && !hasPicture(phase)) return block
  return withPhases(block, [...ph, { ...phase, ...(cx && !ph.length && descriptionOf(block)) }])
}

export function removePhase(block: Block, id: string): Block {
  return withPhases(block, block.ph?.filter(phase => phase.id !== id) ?? [])
}

/**
 * The phases stay: the first one's picture becomes "Pizarra 2", the others are kept but not shown. If the first phase's text
 * only repeats the exercise's description, it is removed: `asComplex` will copy the description again, as it is then.
 */
export function asNormal({ cx, ...block }: Block): Block {
  const [first, ...others] = block.ph ?? []
  if (!first) return block
  const plain = { ...block, ph: [withPicture(newPhase(first.id), first), ...others] }
  return sameJson(asComplex(plain).ph, block.ph) ? plain : block
}

/** Removes empty phases. If no phase has a text of its own, the first one gets the exercise's description. */
export function asComplex(block: Block): Block {
  const phases = block.ph?.filter(phase => !isEmptyPhase(phase)) ?? []
  if (phases[0] && block.text && !phases.some(hasWords)) phases[0] = { ...phases[0], ...descriptionOf(block) }
  return { ...withPhases(block, phases), cx: true }
}

/** The Block with the picture and the description of a phase in place of its own. */
function phaseView({ note, ...block }: Block, phase: BlockPhase): Block {
  return { ...withPicture(block, phase), ...descriptionOf(phase) }
}

/** A setter through which a widget edits slot `n` as if it were the Block. */
export function slotAsBlock(set: SetBlock, { cx, ph }: Block, n: number): SetBlock {
  if (n === 0) return set
  return cx ? phaseAsBlock(set, ph?.[n - 1]?.id ?? '') : secondBoardAsBlock(set)
}

/** A setter through which any widget edits a phase as if it were the Block. Of the Block itself only the name changes. */
export function phaseAsBlock(set: SetBlock, id: string): SetBlock {
  return update =>
    set(block => {
      const phase = block.ph?.find(phase => phase.id === id)
      if (!phase) return block
      const result = update(phaseView(block, phase))
      const edited = withPicture({ ...newPhase(id), ...descriptionOf(result) }, result)
      return { ...block, name: result.name, ph: block.ph!.map(other => (other === phase ? edited : other)) }
    })
}

/**
 * The same for "Pizarra 2", the picture of the first phase. Creates that phase if there is none, and removes it once it is
 * empty, unless others follow.
 */
function secondBoardAsBlock(set: SetBlock): SetBlock {
  return update => {
    const fresh = newPhase()
    set(block => {
      const [phase = fresh, ...others] = block.ph ?? []
      const result = update(withPicture(block, phase))
      const edited = withPicture(phase, result)
      const phases = isEmptyPhase(edited) && !others.length ? [] : [edited, ...others]
      return withPhases({ ...block, name: result.name }, phases)
    })
  }
}
