import type { Block, BlockPhase } from '../../core/blocks/block.ts'
import { splitSentences } from '../../report/text/sentences.ts'

/** The description of a Block or a phase: running text, or steps with a closing note. */
export type Description = Pick<BlockPhase, 'text' | 'dmode' | 'note'>

/** The steps of a description; an empty text has one empty step. */
export function textLines({ text }: Pick<Description, 'text'>): string[] {
  return text.split(/\r?\n/)
}

/** A step is one line, whatever is typed or pasted into it. */
export function withStep<T extends Description>(description: T, index: number, step: string): T {
  const line = step.replace(/\r?\n/g, ' ')
  const lines = textLines(description).map((old, at) => (at === index ? line : old))
  return { ...description, text: lines.join('\n') }
}

export function withoutStep<T extends Description>(description: T, index: number): T {
  return { ...description, text: textLines(description).toSpliced(index, 1).join('\n') }
}

export function withoutNote<T extends Description>({ note, ...description }: T): T {
  return description as T
}

/** Running text becomes a step for each sentence; steps become running text that ends with their note. */
export function toggleStepsMode<T extends Description>(description: T): T {
  const { text, dmode } = description
  if (dmode !== 'steps') return { ...description, dmode: 'steps', text: splitSentences(text) }
  const note = description.note?.trim()
  const ended = text.trim() ? `${text}\n${note}` : note
  return { ...withoutNote(description), dmode: 'text', text: note ? ended : text }
}

/** The same exercise or phase with another description. Running text takes the note in as its last line. */
export function describedAs<T extends Description>(
  target: T,
  text: string,
  note: string | undefined,
  steps: boolean,
): T {
  const asSteps: T = { ...withoutNote(target), text, dmode: 'steps', ...(note !== undefined && { note }) }
  return steps ? asSteps : toggleStepsMode(asSteps)
}

/** How many steps come before those of the phase at `position`, when numbers run on from phase to phase. */
export function stepOffset({ cor, ph = [] }: Pick<Block, 'cor' | 'ph'>, position: number): number {
  if (!cor) return 0
  return ph
    .slice(0, Math.max(0, position))
    .filter(phase => phase.dmode === 'steps')
    .flatMap(textLines)
    .filter(line => line.trim()).length
}

export function toggleRunningNumbers({ cor, ...block }: Block): Block {
  return cor ? block : { ...block, cor: true }
}

export function hasWords({ text, note }: Description): boolean {
  return !!(text.trim() || note?.trim())
}

/** The description alone, to be handed from a Block to a phase or back. */
export function descriptionOf({ text, dmode, note }: Description): Description {
  return { text, dmode, ...(note !== undefined && { note }) }
}
