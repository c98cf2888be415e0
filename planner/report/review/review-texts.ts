import type { Block } from '../../core/blocks/block.ts'
import { stepOffset } from '../../editing/widgets/steps.ts'
import type { MarkedText } from '../diff/marked-text.ts'
import { keptText } from '../diff/merge-texts.ts'
import type { BoardRelation } from '../text/board-relation.ts'
import { type BoardProposal, type ProposalText, proposeFromBoards } from '../text/proposal.ts'
import { descriptionsOf } from './descriptions.ts'
import type { ReviewState, TextKey } from './review-state.ts'
import { restartText, sourcesOf } from './start-text.ts'

/** A text under review. */
export interface ReviewEntry {
  readonly key: TextKey
  readonly title: string
  readonly st: MarkedText
  readonly steps: boolean
  /** Only descriptions have these. */
  readonly description?: ProposalText
  readonly note?: string
}

/** The texts under review, in the order of the screen. */
export function reviewEntries(state: ReviewState, block: Block, proposal: BoardProposal): ReviewEntry[] {
  const descriptions = descriptionsOf(block, proposal).map(description => {
    const key = keyOf(description)
    const { v: note } = state.notas[key] ?? { v: description.note }
    return { key, title: description.titulo, steps: isInSteps(state, description), description, note }
  })
  const texts: Omit<ReviewEntry, 'st'>[] = [
    { key: 'name', title: 'Nombre del ejercicio', steps: false },
    { key: 'setup', title: 'Disposición inicial', steps: false },
    ...descriptions,
    { key: 'vars', title: 'Repeticiones/Variantes', steps: false },
  ]
  return texts.flatMap(text => {
    const st = state.tx[text.key]
    return st ? { ...text, st } : []
  })
}

export function withText(state: ReviewState, key: TextKey, st: MarkedText | undefined): ReviewState {
  return { ...state, tx: { ...state.tx, [key]: st } }
}

export function withNote(state: ReviewState, key: TextKey, note: string | undefined): ReviewState {
  return { ...state, notas: { ...state.notas, [key]: { v: note } } }
}

/** Between running text and steps. Decisions can't be carried over: a text with marks starts anew with what was typed. */
export function switchMode(state: ReviewState, description: ProposalText): ReviewState {
  const key = keyOf(description)
  const steps = !isInSteps(state, description)
  const switched = restartDescription(state, description, steps)
  return { ...withText(state, key, switched), modo: { ...state.modo, [key]: steps } }
}

/** The description and the repetitions depend on what the second board is, so they start anew with what was typed. */
export function chooseRelation(state: ReviewState, block: Block, dos: BoardRelation): ReviewState {
  if (dos === state.dos) return state
  const proposal = proposeFromBoards(block, dos)
  const [description] = descriptionsOf(block, proposal) as [ProposalText]
  const vars = { current: block.vars, proposal: proposal.reps, earlier: state.earlier.vars }
  const tx = {
    ...state.tx,
    'd:': restartDescription(state, description, isInSteps(state, description)),
    vars: restartText(state.tx.vars, vars),
  }
  return { ...state, dos, tx }
}

function restartDescription(
  state: ReviewState,
  description: ProposalText,
  steps: boolean,
): MarkedText | undefined {
  const key = keyOf(description)
  const sources = sourcesOf(description, steps, state.earlier[key])
  const restarted = restartText(state.tx[key], sources, isInSteps(state, description))
  // With a note that the coach has written here, a text stays of which the boards no longer tell anything.
  return restarted ?? (state.notas[key] && keptText(sources.current))
}

/** How many steps come before those of the phase at `position`, counting the texts as the review has them. */
export function stepsBefore(
  block: Block,
  position: number,
  entries: readonly ReviewEntry[],
  cor: boolean,
): number {
  const ph = block.ph?.map(phase => {
    const entry = entries.find(({ description }) => description?.id === phase.id)
    return entry ? ({ ...phase, text: entry.st.txt, dmode: entry.steps ? 'steps' : 'text' } as const) : phase
  })
  return stepOffset({ cor: cor || undefined, ph }, position)
}

function keyOf({ id }: ProposalText): TextKey {
  return `d:${id}`
}

function isInSteps({ modo }: ReviewState, description: ProposalText): boolean {
  return modo[keyOf(description)] ?? description.pasos
}
