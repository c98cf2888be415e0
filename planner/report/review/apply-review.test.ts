import { describe, expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { toggleStepsMode } from '../../editing/widgets/steps.ts'
import { editMarkedText } from '../diff/edit-marked-text.ts'
import { decideMark } from '../diff/marked-text.ts'
import { countExerciseBoards } from '../text/counts.ts'
import { boardsChanged, proposeFromBoards } from '../text/proposal.ts'
import { attached, exercise, line, material, phase, token } from '../text/test-boards.ts'
import { applyReview, discardReview, type Review, tally } from './apply-review.ts'
import {
  addToMaterialCount,
  addToParticipantCount,
  changeMaterial,
  decideCount,
  listsView,
  moveMaterial,
  withListsView,
} from './review-counts.ts'
import { initialReview, type ReviewState, type TextKey } from './review-state.ts'
import { chooseRelation, reviewEntries, stepsBefore, switchMode, withNote, withText } from './review-texts.ts'
import { undoAppliedProposal } from './undo-proposal.ts'

const POR = token('gk', 'POR', 0, 1)
const LAN = token('aux', 'LAN', 0, 14)
const drawn = [
  POR,
  LAN,
  material('pole', 9, 9),
  material('cone', 9, 20),
  line('shot', LAN, POR),
  line('dive', POR, [0, 1]),
]
const STEPS = ['LAN dispara a POR.', 'A continuación, POR hace una caída.']

const written = exercise(drawn, {
  name: 'Mi ejercicio',
  gk: 2,
  mats: [
    { name: 'Petos', e: '', n: 4 },
    { name: 'picas verticales', e: '', n: 3 },
  ],
  cats: ['Sesión'],
  setup: 'Material:\n- petos\n- picas a 1.5 m',
  text: 'LAN tira a POR.\nLuego, agua.',
})

type Step = (state: ReviewState) => ReviewState

function reviewOf(block: Block, ...steps: Step[]): Review {
  const state = steps.reduce(
    (state, step) => step(state),
    initialReview(block, countExerciseBoards(block)!, proposeFromBoards(block)),
  )
  return {
    block,
    state,
    entries: reviewEntries(state, block, proposeFromBoards(block, state.dos || undefined)),
  }
}

const applied = (review: Review, acceptPending: boolean) => applyReview(review, acceptPending)(review.block)
const units = ({ mats }: Block) => mats.map(({ name, n }) => `${n} ${name}`)
const switched =
  (block: Block, index = 0): Step =>
  state =>
    switchMode(state, proposeFromBoards(block).desc[index]!)

test('updating everything takes over the proposal', () => {
  const block = applied(reviewOf(written), true)
  expect(block).toMatchObject({
    name: 'Caída tras disparo',
    gk: 1,
    aux: 1,
    text: STEPS.join(' '),
    setup: proposeFromBoards(written).setup,
  })
  expect(units(block)).toEqual(['1 picas verticales', '1 Conos'])
  expect(block.rl).toBeTruthy()
  expect(boardsChanged(block)).toBe(false)
  expect(tally(reviewOf(block)).pending).toBe(0)
})

test('applying without having decided anything only fills in what was missing', () => {
  const block = applied(reviewOf(written), false)
  expect(block).toMatchObject({ name: written.name, gk: 2, aux: 1, setup: written.setup, text: written.text })
  expect(block.cats).toEqual(['Sesión', 'Bajo palos › Caídas'])
  expect(units(block)).toEqual(['4 Petos', '3 picas verticales', '1 Conos'])
})

test('applies accepted words, chosen counts and a new order of materials', () => {
  const review = reviewOf(
    written,
    state => withText(state, 'd:', decideMark(state.tx['d:']!, 0, 'si')),
    state => ({
      ...state,
      gk: addToParticipantCount(state.gk, 1),
      aux: addToParticipantCount(addToParticipantCount(state.aux, -1), -1),
    }),
    state => changeMaterial(state, 'Petos', row => decideCount(row, 'si')),
    state => changeMaterial(state, 'Conos', row => addToMaterialCount(row, -1)),
    state => moveMaterial(state, 2, 0),
  )
  expect(tally(review)).toEqual({ pending: tally(reviewOf(written)).pending - 3, accepted: 2 })
  const block = applied(review, false)
  expect(block).toMatchObject({
    gk: 3,
    aux: 0,
    text: 'LAN dispara a POR.\nLuego, agua.',
    setup: written.setup,
  })
  expect(units(block)).toEqual(['1 Conos', '3 picas verticales'])
})

test('the dialogs for categories and materials change only what was edited in them', () => {
  const inDialog =
    (edit: (view: Block) => Partial<Block>): Step =>
    state => {
      const view = listsView(state, written)
      return withListsView(state, { ...view, ...edit(view) })
    }
  const review = reviewOf(
    written,
    state => changeMaterial(state, 'Petos', row => decideCount(row, 'si')),
    inDialog(({ mats }) => ({ cats: [], mats: mats.slice(0, 1) })),
    inDialog(({ mats }) => ({
      mats: [...mats, { name: 'Aros', e: '', n: 2 }, { name: 'Pica vertical', e: '', n: 1 }],
    })),
  )
  expect(applied(review, false).cats).toEqual([])
  expect(units(applied(review, false))).toEqual(['1 picas verticales', '2 Aros'])
})

describe('a description', () => {
  test('that is switched to steps loses its decisions, and its boards do not count as changed', () => {
    const review = reviewOf(
      written,
      state => withText(state, 'd:', decideMark(state.tx['d:']!, 0, 'no')),
      switched(written),
    )
    const block = applied(review, true)
    expect(block).toMatchObject({ dmode: 'steps', text: STEPS.join('\n') })
    expect(boardsChanged(block)).toBe(false)
  })

  test('keeps its final note, unless it is removed; in running text, the note becomes the last line', () => {
    const noted = exercise(drawn, { dmode: 'steps', note: 'Manos firmes' })
    expect(applied(reviewOf(noted), true).note).toBe('Manos firmes')
    expect(
      applied(
        reviewOf(noted, state => withNote(state, 'd:', undefined)),
        true,
      ),
    ).not.toHaveProperty('note')
    const running = applied(reviewOf(noted, switched(noted)), true)
    expect(running).toMatchObject({ dmode: 'text', text: `${STEPS.join(' ')}\nManos firmes` })
    expect(running).not.toHaveProperty('note')
  })
})

describe('words typed in the review', () => {
  const typed =
    (key: TextKey, words: string): Step =>
    state => {
      const st = state.tx[key]!
      return withText(state, key, editMarkedText(st, st.txt + words, st.txt.length + words.length).st)
    }

  test('are compared with the proposal again when the description is switched to steps', () => {
    const review = reviewOf(written, typed('d:', ' Manos firmes'), switched(written))
    expect(applied(review, false).text).toBe('LAN tira a POR.\nLuego, agua.\nManos firmes')
    expect(applied(review, true).text).toBe(STEPS.join('\n'))
  })

  test('are converted to steps with the proposal, if the exercise had no text', () => {
    const review = reviewOf(exercise(drawn), typed('d:', ' Manos firmes'), switched(exercise(drawn)))
    expect(tally(review).pending).toBe(0)
    expect(applied(review, true).text).toMatch(/^LAN dispara a POR\.\n.*\nManos firmes$/)
  })

  test('stay when the second board becomes a continuation, even if the boards then propose nothing', () => {
    const block = exercise([POR, LAN, line('shot', LAN, POR)], {
      ph: [phase('f', [POR, LAN, line('lob', LAN, POR)])],
    })
    const review = reviewOf(
      { ...block, vars: 'Dos series.' },
      typed('d:', ' Manos firmes'),
      typed('vars', ' Sin prisa.'),
      state => chooseRelation(state, block, 'c'),
    )
    expect(applied(review, false)).toMatchObject({
      text: 'LAN dispara a POR. Manos firmes',
      vars: 'Dos series. Sin prisa.',
    })
    expect(applied(review, true).vars).toBe('Dos series. Sin prisa.')
  })
})

test('once boards are empty, the review proposes to remove their texts, unless the coach has changed them', () => {
  const J1 = token('pl', 'J1', -8, 12)
  const phases = [
    phase('a', [POR, LAN, line('shot', LAN, POR)]),
    phase('b', [POR, J1, line('shot', J1, POR)]),
  ]
  const first = applied(reviewOf(exercise([POR, LAN, J1], { cx: true, ph: phases })), true)
  const own = `${first.ph![1]!.text} Sin prisa.`
  const emptied = {
    ...first,
    board: attached([]),
    ph: [
      toggleStepsMode({ ...first.ph![0]!, board: undefined }),
      { ...first.ph![1]!, board: attached([]), text: own },
    ],
  }
  expect(applied(reviewOf(emptied), false)).toMatchObject({ setup: first.setup, ph: emptied.ph })
  expect(applied(reviewOf(emptied), true)).toMatchObject({
    name: first.name,
    setup: '',
    ph: [{ text: '' }, { text: own }],
  })
})

test('a text that the coach wrote himself stays, even if the boards proposed the same words for another field', () => {
  const ph = [phase('a', [POR, LAN, line('shot', LAN, POR)]), phase('b')]
  const first = applied(reviewOf(exercise(drawn, { cx: true, ph })), true)
  const [drawnPhase, emptyPhase] = first.ph!
  const own = { vars: first.name, ph: [drawnPhase!, { ...emptyPhase!, text: drawnPhase!.text }] }
  const redrawn = { ...drawnPhase!, board: attached([POR, LAN, line('lob', LAN, POR)]) }
  for (const phase of [drawnPhase!, redrawn])
    expect(applied(reviewOf({ ...first, ...own, ph: [phase, own.ph[1]!] }), true)).toMatchObject({
      vars: own.vars,
      ph: [{}, { text: drawnPhase!.text }],
    })
})

test('making the second board a continuation rebuilds only the description and the repetitions', () => {
  const block = { ...written, ph: [phase('f', [POR, LAN, line('lob', LAN, POR)])] }
  const keepName: Step = state => withText(state, 'name', decideMark(state.tx.name!, 0, 'no'))
  expect(applied(reviewOf(block), true)).toMatchObject({
    rl2: 'v',
    vars: expect.stringMatching(/^Variante: /),
  })
  const review = reviewOf(block, keepName, state => chooseRelation(state, block, 'c'))
  expect(applied(review, true)).toMatchObject({
    rl2: 'c',
    name: written.name,
    vars: '',
    text: expect.stringContaining('Para continuar'),
  })
  const discarded = discardReview(review)(block)
  expect(discarded).toEqual({ ...block, rl2: 'c', rl: expect.any(String) })
  expect(boardsChanged(discarded)).toBe(false)
})

test('each phase gets a text from its own board, and undoing restores the former texts', () => {
  const ph = [
    phase('a', undefined, { dmode: 'steps', text: 'Uno\n\nDos' }),
    phase('b', drawn, { note: 'Nota' }),
    phase('c', drawn),
  ]
  const before = exercise([POR, LAN, material('pole', 9, 9), material('cone', 9, 20)], { cx: true, ph })
  const review = reviewOf(before, switched(before), state => ({ ...state, cor: true }))
  expect(stepsBefore(before, 2, review.entries, true)).toBe(4)
  const block = applied(review, true)
  expect(block).toMatchObject({
    cor: true,
    ph: [ph[0], { dmode: 'steps', note: 'Nota' }, { dmode: 'text', text: STEPS.join(' ') }],
  })
  expect(undoAppliedProposal({ ...block, dur: 12 }, before)).toStrictEqual({ ...before, dur: 12 })
})
