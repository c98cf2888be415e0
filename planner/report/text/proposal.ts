import type { Block, BlockPhase } from '../../core/blocks/block.ts'
import { actionSentences } from './action-sentences.ts'
import { readScene, type Scene } from './actions.ts'
import { boardChangesText, variantText } from './board-changes.ts'
import { type BoardRelation, boardTwoRelation } from './board-relation.ts'
import { type Board, boardOf, phasesInUse } from './boards.ts'
import { type BoardCounts, countExerciseBoards } from './counts.ts'
import { joinFilled } from './grammar.ts'
import { suggestNameAndCategories } from './name-and-categories.ts'
import { PeopleIndex } from './people.ts'
import { repetitionsText } from './repetition.ts'
import { setupText } from './setup-text.ts'

/** The texts that are proposed for an exercise from its boards. A text is empty if the boards have nothing for it. */
export interface BoardProposal {
  readonly setup: string
  readonly desc: readonly ProposalText[]
  readonly nombre: string
  readonly cats: readonly string[]
  /** Repetitions and variants. */
  readonly reps: string
  /** What the second board was taken for; empty without one. */
  readonly dos: BoardRelation | ''
}

/** The description of the exercise, or of one of its phases. */
export interface ProposalText {
  /** The phase's id; empty for the exercise's own description. */
  readonly id: string
  readonly titulo: string
  /** Whether the exercise now has this text in numbered steps. */
  readonly pasos: boolean
  /** The proposal in steps, as running text, and in the mode that `pasos` says. */
  readonly l: readonly string[]
  readonly seg: string
  readonly prop: string
  /** The text and the final note that it has now. */
  readonly cur: string
  readonly note: string | undefined
}

/**
 * Each description is proposed in steps and as running text. As readers see only one of these forms, each needs its own
 * record of the people who have been introduced.
 */
interface Narrators {
  readonly steps: PeopleIndex
  readonly text: PeopleIndex
}

interface Story extends Pick<BoardProposal, 'desc' | 'reps' | 'dos'> {
  readonly scenes: readonly Scene[]
}

/** `relation` overrules what the exercise has stored, and what its boards suggest, about the second board. */
export function proposeFromBoards(block: Block, relation?: BoardRelation): BoardProposal {
  const main = boardOf(block)
  const ofPhases = phasesInUse(block).map(boardOf)
  const boards = [main, ...ofPhases].filter(board => board !== undefined)
  const index = PeopleIndex.of(boards)

  const setupBoard = block.cx ? main : boards[0]
  const setup = setupBoard ? setupText(setupBoard, index) : ''
  const narrators = { steps: index.copia(), text: index.copia() }
  const { desc, reps, dos, scenes } = block.cx
    ? storyOfPhases(phasesInUse(block), main, ofPhases, narrators)
    : storyOfBoards(block, boards, narrators, relation ?? block.rl2)
  return { setup, desc: desc.filter(text => text.prop), ...suggestNameAndCategories(scenes), reps, dos }
}

/**
 * All that the boards yield, in one text. Exercises store it when a proposal is applied or discarded, so its
 * form, and with it every word of the proposals, has to stay as it is.
 */
export function proposalSignature(block: Block): string {
  const counts = countExerciseBoards(block)
  if (!counts) return ''
  const { setup, desc, nombre, cats, reps } = proposeFromBoards(block)
  const texts = [setup, desc.map(text => text.prop), nombre, cats, ...(reps ? [reps] : [])]
  return `${countsSignature(counts)}|${JSON.stringify(texts)}`
}

/** Remembers signatures by an exercise's first board, as editors ask for them at every keystroke. */
const signatures = new WeakMap<object, { readonly sources: readonly unknown[]; readonly signature: string }>()

/** Whether the boards now say something else than at the last review. */
export function boardsChanged(block: Block): boolean {
  if (!block.rl) return false
  const slots = [block, ...phasesInUse(block)]
  const sources = [slots.length, block.cx, block.rl2, ...slots.flatMap(slot => [slot.board, slot.dmode])]
  const key = slots.find(slot => slot.board)?.board ?? block
  if (!signatures.get(key)?.sources.every((source, at) => source === sources[at]))
    signatures.set(key, { sources, signature: proposalSignature(block) })
  return block.rl !== signatures.get(key)?.signature
}

function countsSignature({ gk, aux, mats }: BoardCounts): string {
  return JSON.stringify([gk, aux, [...mats].sort()])
}

function storyOfBoards(
  block: Block,
  boards: readonly Board[],
  narrators: Narrators,
  relation?: BoardRelation,
): Story {
  const scenes = boards.map(board => readScene(board, narrators.text))
  const [first, second] = scenes
  const dos = first && second ? (relation ?? boardTwoRelation(first, second, narrators.text)) : ''
  const describedScenes = dos === 'c' ? scenes : scenes.slice(0, 1)
  const description = {
    id: '',
    titulo: 'Descripción del ejercicio',
    ...describe(block, describedScenes, narrators),
  }
  const variant = dos === 'v' && variantText(first!, second!, narrators.text)
  return {
    desc: [description],
    reps: joinFilled([...describedScenes.map(repetitionsText), variant]),
    dos,
    scenes,
  }
}

function storyOfPhases(
  phases: readonly BlockPhase[],
  main: Board | undefined,
  boards: readonly (Board | undefined)[],
  narrators: Narrators,
): Story {
  const scenes = main ? [readScene(main, narrators.text)] : []
  const desc: ProposalText[] = []
  const reps: string[] = []
  for (const [position, phase] of phases.entries()) {
    const board = boards[position]
    if (!board) continue
    const scene = readScene(board, narrators.text)
    scenes.push(scene)
    const number = position + 1
    desc.push({
      id: phase.id,
      titulo: `Fase ${number} · Explicación`,
      ...describe(phase, [scene], narrators),
    })
    const repetitions = repetitionsText(scene)
    if (repetitions) reps.push(`En la fase ${number}, ${narrators.text.asClause(repetitions)}`)
  }
  return { desc, reps: reps.join(' '), dos: '', scenes }
}

function describe({ dmode, text, note }: Block | BlockPhase, scenes: readonly Scene[], narrators: Narrators) {
  const sentencesAs = (form: keyof Narrators) =>
    actionSentences(scenes, narrators[form], form, at => {
      const last = scenes[at - 1]
      const changes = last && boardChangesText(last.board, scenes[at]!.board, narrators[form], 'c')
      return changes && `Para continuar, ${changes}.`
    })
  const l = sentencesAs('steps')
  const seg = sentencesAs('text').join(' ')
  const pasos = dmode === 'steps'
  return { pasos, l, seg, prop: pasos ? l.join('\n') : seg, cur: text, note }
}
