import { expect, test } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import type { Block } from '../../core/blocks/block.ts'
import { type Description, toggleStepsMode } from '../../editing/widgets/steps.ts'
import { editMarkedText } from '../diff/edit-marked-text.ts'
import { decideMark, isAccepted, type MarkedText } from '../diff/marked-text.ts'
import { countExerciseBoards } from '../text/counts.ts'
import { proposeFromBoards } from '../text/proposal.ts'
import { attached, exercise, line, material, phase, token } from '../text/test-boards.ts'
import { applyReview } from './apply-review.ts'
import { initialReview, type ReviewState } from './review-state.ts'
import { chooseRelation, reviewEntries, switchMode, withNote, withText } from './review-texts.ts'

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
  block: Block
  private readonly random: () => number
  private written = 0

  constructor(seed: number) {
    this.random = randomNumbers(seed)
    // His first texts resemble what the boards will propose, so that a review finds small differences around his words.
    const { setup, desc } = proposeFromBoards(exercise(this.drawing()))
    const text = desc[0]?.prop ?? ''
    this.block = exercise(this.drawing(), {
      setup,
      text,
      ph: [phase('a', this.drawing(), { text }), phase('b', this.drawing())],
      ...(seed % 2 && { cx: true }),
    })
  }

  work(): void {
    this.oneOf([this.draw, this.write, this.write, this.switchSteps]).call(this)
  }

  /**
   * Reviews the exercise at random. Returns the words that disappeared, though the coach neither accepted nor edited a mark
   * (a proposed change) that contained them.
   */
  goThroughReview(): string[] {
    const { block, written } = this
    const gone: string[] = []
    let state = initialReview(block, countExerciseBoards(block)!, proposeFromBoards(block))
    for (let steps = this.random() * 12; steps > 0; steps--) state = this.decide(state, gone)
    const entries = this.entries(state)
    const acceptPending = this.random() < 0.6
    const accepted = entries.flatMap(({ st }) => st.h.filter(mark => isAccepted(mark, acceptPending)))
    this.block = applyReview({ block, state, entries }, acceptPending)(block)
    const typed = Array.from({ length: this.written - written }, (_, n) => `palabra${written + n + 1}x`)
    // A word may disappear if an accepted mark has replaced it (`od`), or if the coach's typing has (`gone`).
    const explained = [...gone, ...wordsIn([accepted.map(mark => mark.od), this.block])]
    return [...wordsIn(block), ...typed].filter(word => !explained.includes(word))
  }

  private draw(): void {
    this.block = { ...this.block, board: attached(this.drawing()) }
  }

  private write(): void {
    const field = this.oneOf(['name', 'setup', 'text', 'vars', 'ph'] as const)
    if (field !== 'ph') this.block = { ...this.block, [field]: this.withWord(this.block[field]) }
    else this.block = this.inPhase(phase => ({ ...phase, text: this.withWord(phase.text) }))
  }

  private switchSteps(): void {
    this.block = this.random() < 0.5 ? toggleStepsMode(this.block) : this.inPhase(toggleStepsMode)
  }

  private decide(state: ReviewState, gone: string[]): ReviewState {
    const { key, st, description, note } = this.oneOf(this.entries(state))
    const act = this.random()
    if (act < 0.4 && st.h.length)
      return withText(state, key, decideMark(st, st.h.indexOf(this.oneOf(st.h)), this.oneOf(['si', 'no'])))
    // `dos` says what the second board is taken for: a continuation of the first ("c"), or a variant ("v").
    if (act < 0.5 && state.dos) return chooseRelation(state, this.block, this.oneOf(['c', 'v']))
    if (act < 0.65 && description) return switchMode(state, description)
    if (act < 0.7 && description) return withNote(state, key, this.withWord(note))
    const text = this.withWord(st.txt)
    const edited = editMarkedText(st, text, text.indexOf(`palabra${this.written}x`)).st
    const left = shown(edited)
    gone.push(...shown(st).filter(word => !left.includes(word)))
    return withText(state, key, edited)
  }

  private entries(state: ReviewState) {
    return reviewEntries(state, this.block, proposeFromBoards(this.block, state.dos || undefined))
  }

  private drawing() {
    return [...PEOPLE, ...THINGS.filter(() => this.random() < 0.5)]
  }

  private inPhase(update: <T extends Description>(phase: T) => T): Block {
    const at = Math.floor(this.random() * this.block.ph!.length)
    return { ...this.block, ph: this.block.ph!.map((phase, n) => (n === at ? update(phase) : phase)) }
  }

  /** The text with a new word at a random place. */
  private withWord(text = ''): string {
    const at = this.oneOf([0, ...[...text.matchAll(/\s|$/g)].map(({ index }) => index)])
    return `${text.slice(0, at)} palabra${++this.written}x ${text.slice(at)}`
  }

  private oneOf<T>(things: readonly T[]): T {
    return things[Math.floor(this.random() * things.length)]!
  }
}

const wordsIn = (value: unknown): string[] => JSON.stringify(value).match(/palabra\d+x/g) ?? []
const shown = ({ txt, h }: MarkedText) => wordsIn([txt, h.map(mark => mark.od)])

test.each(Array.from({ length: 60 }, (_, seed) => seed))(
  'no word of the coach disappears unless he accepts or edits a proposed change that contains it, seed %d',
  seed => {
    const coach = new Coach(seed)
    for (let review = 0; review < 10; review++) {
      for (let works = 0; works < 5; works++) coach.work()
      expect(coach.goThroughReview()).toEqual([])
    }
  },
)
