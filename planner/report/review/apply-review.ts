import type { Block } from '../../core/blocks/block.ts'
import { type Description, describedAs } from '../../editing/widgets/steps.ts'
import { isAccepted, resolveMarkedText } from '../diff/marked-text.ts'
import { proposalSignature } from '../text/proposal.ts'
import { asksDecision, countValue, shownMaterials } from './review-counts.ts'
import type { ReviewState, TextKey } from './review-state.ts'
import type { ReviewEntry } from './review-texts.ts'

/** The review of one exercise as it stands. */
export interface Review {
  readonly block: Block
  readonly state: ReviewState
  readonly entries: readonly ReviewEntry[]
}

/** How many changes wait for a decision, and how many were accepted. */
export function tally({ state, entries }: Review): { pending: number; accepted: number } {
  const decisions = [
    ...[state.gk, state.aux, ...shownMaterials(state)].filter(asksDecision).map(row => row.decision),
    ...entries.flatMap(({ st }) => st.h.map(mark => mark.v)),
  ]
  return {
    pending: decisions.filter(decision => !decision).length,
    accepted: decisions.filter(decision => decision === 'si').length,
  }
}

/** The update that writes the review into the exercise. `acceptPending` also accepts what is still undecided. */
export function applyReview(review: Review, acceptPending: boolean): (latest: Block) => Block {
  return withSignature(review, block =>
    withTexts(withCounts(block, review.state, acceptPending), review.entries, acceptPending),
  )
}

/** The update that only notes that this proposal has been seen. */
export function discardReview(review: Review): (latest: Block) => Block {
  return withSignature(review, block => block)
}

/** The signature is that of the boards that were reviewed: any that are saved meanwhile still count as changed. */
function withSignature(
  { block, state: { dos } }: Review,
  write: (block: Block) => Block,
): (latest: Block) => Block {
  const written = (target: Block) => ({ ...write(target), ...(dos && { rl2: dos }) })
  const rl = proposalSignature(written(block))
  return latest => ({ ...written(latest), rl })
}

function withCounts({ cor, ...block }: Block, state: ReviewState, acceptPending: boolean): Block {
  return {
    ...block,
    gk: countValue(state.gk, acceptPending),
    aux: countValue(state.aux, acceptPending),
    mats: shownMaterials(state)
      .map(row => ({ name: row.name, e: row.e, n: countValue(row, acceptPending) }))
      .filter(({ n }) => n > 0),
    cats: [...state.cats],
    ...((block.cx ? state.cor : cor) && { cor: true }),
  }
}

function withTexts(block: Block, entries: readonly ReviewEntry[], acceptPending: boolean): Block {
  const entryOf = (key: TextKey) => entries.find(entry => entry.key === key)
  const plain = (key: 'name' | 'setup' | 'vars') => {
    const entry = entryOf(key)
    return entry ? resolved(entry, block[key], acceptPending) : block[key]
  }
  const described = <T extends Description>(target: T, id: string): T => {
    const entry = entryOf(`d:${id}`)
    if (!entry) return target
    return describedAs(target, resolved(entry, target.text, acceptPending), entry.note, entry.steps)
  }
  return {
    ...described(block, ''),
    name: plain('name') || block.name,
    setup: plain('setup'),
    vars: plain('vars'),
    ...(block.ph && { ph: block.ph.map(phase => described(phase, phase.id)) }),
  }
}

/** Merging loses empty steps and the like, so a text that nobody changed stays just as it was. */
function resolved({ st, steps, description }: ReviewEntry, current: string, acceptPending: boolean): string {
  const isSwitched = description !== undefined && steps !== description.pasos
  const isChanged = isSwitched || st.typed || st.h.some(mark => isAccepted(mark, acceptPending))
  return current.trim() && !isChanged ? current : resolveMarkedText(st, acceptPending, steps)
}
