import type { Block } from '../../core/blocks/block.ts'
import { stepOffset } from '../../editing/widgets/steps.ts'
import { diffTexts } from '../diff/diff-texts.ts'
import type { MarkedText } from '../diff/marked-text.ts'
import type { BoardRelation } from '../text/board-relation.ts'
import { type BoardProposal, type ProposalText, proposeFromBoards } from '../text/proposal.ts'
import { splitSentences } from '../text/sentences.ts'
import type { ReviewState, TextKey } from './review-state.ts'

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
export function reviewEntries(state: ReviewState, proposal: BoardProposal): ReviewEntry[] {
  const descriptions = proposal.desc.map(description => {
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

/** Between running text and steps. Marks can't be carried over, so a text that has any starts anew. */
export function switchMode(state: ReviewState, description: ProposalText): ReviewState {
  const key = keyOf(description)
  const steps = !isInSteps(state, description)
  const st = state.tx[key]!
  const convert = (text: string) => convertTextMode(text, steps)
  const switched =
    st.h.length > 0
      ? diffDescription(description, steps)
      : { ...st, txt: convert(st.txt), base: convert(st.base), proposal: convert(st.proposal) }
  return { ...withText(state, key, switched), modo: { ...state.modo, [key]: steps } }
}

/** The description and the repetitions depend on what the second board is, so they start anew. */
export function chooseRelation(state: ReviewState, block: Block, dos: BoardRelation): ReviewState {
  if (dos === state.dos) return state
  const {
    desc: [description],
    reps,
  } = proposeFromBoards(block, dos)
  const tx = {
    ...state.tx,
    'd:': description && diffDescription(description, isInSteps(state, description)),
    vars: reps ? diffTexts(block.vars, reps, false) : undefined,
  }
  return { ...state, dos, tx }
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

function diffDescription({ cur, pasos, l, seg }: ProposalText, steps: boolean): MarkedText {
  return diffTexts(steps === pasos ? cur : convertTextMode(cur, steps), steps ? l.join('\n') : seg, steps)
}

function convertTextMode(text: string, toSteps: boolean): string {
  return toSteps ? splitSentences(text) : text.trim().replace(/\s*\n\s*/g, ' ')
}
