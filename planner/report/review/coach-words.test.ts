import { expect, test } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import type { Block } from '../../core/blocks/block.ts'
import { type Description, toggleStepsMode } from '../../editing/widgets/steps.ts'
import { editMarkedText } from '../diff/edit-marked-text.ts'
import { decideMark } from '../diff/marked-text.ts'
import { countExerciseBoards } from '../text/counts.ts'
import { proposeFromBoards } from '../text/proposal.ts'
import { attached, exercise, line, material, phase, token } from '../text/test-boards.ts'
import { applyReview, discardReview, type Review } from './apply-review.ts'
import { initialReview, type ReviewState } from './review-state.ts'
import { chooseRelation, reviewEntries, switchMode, withNote, withText } from './review-texts.ts'
import { undoAppliedProposal } from './undo-proposal.ts'

const POR = token('gk', 'POR', 0, 1)
const LAN = token('aux', 'LAN', 0, 14)
const J1 = token('pl', 'J1', -8, 12)
const PEOPLE = [POR, LAN, J1]
const THINGS = [
  material('cone', 2, 12),
  material('cone', 9, 20),
  material('pole', -9, 9),
  line('pass', LAN, J1, { n: 1 }),
  line('shot', LAN, POR, { n: 2 }),
  line('dive', POR, [2, 1], { n: 3 }),
  line('pass', POR, LAN, { n: 4 }),
  line('lob', J1, POR, { n: 5 }),
]

/** A coach who draws, writes and reviews at random. Every word he writes is a new one. */
class Coach {
  /** The words that the exercise has to have. */
  readonly words = new Set<string>()
  block: Block
  private readonly random: () => number
  private written = 0
  private undo: (() => void) | undefined

  constructor(seed: number) {
    this.random = randomNumbers(seed)
    // Texts that no review has ever seen, much like what the boards will tell.
    const { setup, desc } = proposeFromBoards(exercise(this.drawing()))
    const text = desc[0]?.prop ?? ''
    this.block = exercise(this.drawing(), {
      setup,
      text,
      ph: [phase('a', this.drawing(), { text }), phase('b', this.drawing())],
      ...(seed % 2 && { cx: true }),
    })
    for (let words = 0; words < 8; words++) this.write()
  }

  act(): string {
    const acts = [this.draw, this.write, this.write, this.switchSteps, this.goThroughReview, this.takeBack]
    const act = this.oneOf(acts)
    act.call(this)
    return act.name
  }

  private draw(): void {
    this.block = { ...this.block, board: attached(this.drawing()) }
  }

  private write(): void {
    const word = this.newWord()
    this.words.add(word)
    const field = this.oneOf(['name', 'setup', 'text', 'vars', 'ph'] as const)
    if (field !== 'ph') this.block = { ...this.block, [field]: this.with(this.block[field], word) }
    else this.block = this.inPhase(phase => ({ ...phase, text: this.with(phase.text, word) }))
  }

  private switchSteps(): void {
    this.block = this.random() < 0.5 ? toggleStepsMode(this.block) : this.inPhase(toggleStepsMode)
  }

  private goThroughReview(): void {
    const before = this.block
    const typed: string[] = []
    const struck: string[] = []
    let { state } = this.review()
    for (let steps = this.random() * 12; steps > 0; steps--) state = this.decide(state, typed, struck)
    const review = this.review(state)
    if (this.random() < 0.2) {
      this.block = discardReview(review)(before)
      return
    }
    const applied = applyReview(review, this.random() < 0.6)(before)
    this.block = applied
    for (const word of typed) this.words.add(word)
    const gone = struck.filter(word => this.words.delete(word))
    this.undo = () => {
      // An exercise that he has renamed since keeps that name.
      const renamed = this.block.name !== applied.name
      this.block = undoAppliedProposal(this.block, before, applied)
      for (const word of gone) if (!renamed || !before.name.includes(word)) this.words.add(word)
      // They are in the review, which opens as it was.
      for (const word of typed) this.words.delete(word)
    }
  }

  private takeBack(): void {
    this.undo?.()
    this.undo = undefined
  }

  private decide(state: ReviewState, typed: string[], struck: string[]): ReviewState {
    const entry = this.oneOf(this.review(state).entries)
    const { key, st, description, note } = entry
    const act = this.random()
    if (act < 0.4 && st.h.length) {
      const mark = this.oneOf(st.h)
      const decision = this.oneOf(['si', 'no'] as const)
      if (decision === 'si') struck.push(...(mark.od.match(/palabra\d+x/g) ?? []))
      return withText(state, key, decideMark(st, st.h.indexOf(mark), decision))
    }
    if (act < 0.5 && state.dos) return chooseRelation(state, this.block, this.oneOf(['c', 'v']))
    if (act < 0.65 && description) return switchMode(state, description)
    const word = this.newWord()
    typed.push(word)
    if (act < 0.7 && description) return withNote(state, key, this.with(note, word))
    const text = this.with(st.txt, word)
    return withText(state, key, editMarkedText(st, text, text.indexOf(word) + word.length).st)
  }

  private review(state?: ReviewState): Review {
    const { block } = this
    const start = () => initialReview(block, countExerciseBoards(block)!, proposeFromBoards(block))
    const shown = state ?? start()
    const proposal = proposeFromBoards(block, shown.dos || undefined)
    return { block, state: shown, entries: reviewEntries(shown, block, proposal) }
  }

  private drawing() {
    return [...PEOPLE, ...THINGS.filter(() => this.random() < 0.5)]
  }

  private inPhase(update: <T extends Description>(phase: T) => T): Block {
    const at = Math.floor(this.random() * this.block.ph!.length)
    return { ...this.block, ph: this.block.ph!.map((phase, n) => (n === at ? update(phase) : phase)) }
  }

  private newWord(): string {
    return `palabra${++this.written}x`
  }

  /** The text with a word more, between any two others. */
  private with(text = '', word: string): string {
    const gaps = [0, ...[...text.matchAll(/\s|$/g)].map(({ index }) => index)]
    const at = this.oneOf(gaps)
    return `${text.slice(0, at)} ${word} ${text.slice(at)}`
  }

  private oneOf<T>(things: readonly T[]): T {
    return things[Math.floor(this.random() * things.length)]!
  }
}

test.each(Array.from({ length: 60 }, (_, seed) => seed))('no word of the coach is lost, seed %d', seed => {
  const coach = new Coach(seed)
  const acts: string[] = []
  for (let step = 0; step < 40; step++) {
    acts.push(coach.act())
    const { name, setup, text, note, vars, ph } = coach.block
    const all = JSON.stringify([name, setup, text, note, vars, ph!.map(phase => [phase.text, phase.note])])
    const lost = [...coach.words].filter(word => !all.includes(word))
    expect(lost, acts.join(', ')).toEqual([])
  }
})
