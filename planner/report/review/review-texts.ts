import type { Block } from '../../core/blocks/block.ts'
import { stepOffset } from '../../editing/widgets/steps.ts'
import { diffTexts } from '../diff/diff-texts.ts'
import { type MarkedText, resolveMarkedText } from '../diff/marked-text.ts'
import type { BoardRelation } from '../text/board-relation.ts'
import { type BoardProposal, type ProposalText, proposeFromBoards } from '../text/proposal.ts'
import { splitSentences } from '../text/sentences.ts'
import { descriptionsOf, type ReviewedDescription } from './descriptions.ts'
import { lastProposal } from './last-proposal.ts'
import type { ReviewState, TextKey } from './review-state.ts'
import { textToReview } from './start-text.ts'

/** A text under review. */
export interface ReviewEntry {
  readonly key: TextKey
  readonly title: string
  readonly st: MarkedText
  readonly steps: boolean
  /** Only descriptions have these. */
  readonly description?: ReviewedDescription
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

/** Switches between running text and steps. Marks can't be converted, so a text that has any is compared anew. */
export function switchMode(state: ReviewState, description: ReviewedDescription): ReviewState {
  const key = keyOf(description)
  const steps = !isInSteps(state, description)
  const st = state.tx[key]!
  const convert = (text: string) => convertTextMode(text, !steps, steps)
  const switched =
    st.typed && st.h.length === 0
      ? { ...st, txt: convert(st.txt), base: convert(st.base) }
      : restartDescription(state, description, steps)
  return { ...withText(state, key, switched), modo: { ...state.modo, [key]: steps } }
}

/** The description and the repetitions depend on what the second board is, so they start anew. */
export function chooseRelation(state: ReviewState, block: Block, dos: BoardRelation): ReviewState {
  if (dos === state.dos) return state
  const proposal = proposeFromBoards(block, dos)
  const [description] = descriptionsOf(block, proposal) as [ReviewedDescription]
  const { vars } = state.tx
  const tx = {
    ...state.tx,
    'd:': restartDescription(state, description, isInSteps(state, description)),
    vars: restartText(
      vars?.typed ? ownText(vars) : block.vars,
      proposal.reps,
      lastProposal(block).vars,
      false,
      vars?.typed,
    ),
  }
  return { ...state, dos, tx }
}

function restartDescription(
  state: ReviewState,
  description: ReviewedDescription,
  steps: boolean,
): MarkedText | undefined {
  const { cur, pasos, l, seg, proposedBefore } = description
  const key = keyOf(description)
  const st = state.tx[key]
  const current = st?.typed
    ? convertTextMode(ownText(st), isInSteps(state, description), steps)
    : convertTextMode(cur, pasos, steps)
  return restartText(
    current,
    steps ? l.join('\n') : seg,
    proposedBefore,
    steps,
    st?.typed || key in state.notas,
  )
}

/** A text in which the coach has typed stays under review, even if the boards then propose nothing for it. */
function restartText(
  current: string,
  proposal: string,
  proposedBefore: readonly string[] | undefined,
  steps: boolean,
  isWritten = false,
) {
  const st = textToReview(current, proposal, proposedBefore, steps)
  return isWritten ? { ...(st ?? diffTexts('', current, steps)), typed: true } : st
}

/** The coach's own text: what he typed, and the old words of every mark, whatever he has decided about it. */
function ownText(st: MarkedText): string {
  return resolveMarkedText({ ...st, h: st.h.map(mark => ({ ...mark, v: 'no' })) }, false, false)
}

function convertTextMode(text: string, fromSteps: boolean, toSteps: boolean): string {
  if (fromSteps === toSteps) return text
  // Line breaks stay after a step without a full stop, which would run into the next sentence, and before a line that begins
  // with a number, such as "2.".
  return toSteps ? splitSentences(text) : text.trim().replace(/(?<=[.!?])\s*\n(?!\s*\d+[.)]\s)\s*/g, ' ')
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
