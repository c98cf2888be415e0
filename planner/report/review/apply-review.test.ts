import { describe, expect, test } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { toggleStepsMode } from '../../editing/widgets/steps.ts'
import { decideMark } from '../diff/marked-text.ts'
import { countExerciseBoards } from '../text/counts.ts'
import { boardsChanged, proposeFromBoards } from '../text/proposal.ts'
import { attached, exercise, line, material, phase, token } from '../text/test-boards.ts'
import { applyReview, discardReview, type Review, tally } from './apply-review.ts'
import {
  changeMaterial,
  decideCount,
  listsView,
  moveMaterial,
  stepMaterial,
  stepParticipants,
  withListsView,
} from './review-counts.ts'
import { initialReview, type ReviewState } from './review-state.ts'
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

test('updating everything takes over the proposal, and no word of the coach goes', () => {
  const block = applied(reviewOf(written), true)
  expect(block).toMatchObject({
    name: 'Mi ejercicio',
    gk: 1,
    aux: 1,
    text: 'LAN tira a POR.\nA continuación, POR hace una caída.\nLuego, agua.',
    setup: `${written.setup}\n${proposeFromBoards(written).setup}`,
  })
  expect(applied(reviewOf(exercise(drawn)), true)).toMatchObject({
    name: 'Caída tras disparo',
    text: STEPS.join(' '),
  })
  expect(units(block)).toEqual(['1 picas verticales', '1 Conos'])
  expect(block.rl).toBeTruthy()
  expect(boardsChanged(block)).toBe(false)
  expect(tally(reviewOf(block)).pending).toBe(0)
})

test('what he keeps against the boards is asked again once they change', () => {
  const J1 = token('pl', 'J1', -8, 12)
  const [shot, save] = [line('shot', LAN, POR), line('catch', POR, [0, 2])]
  const first = applied(
    reviewOf(exercise([POR, LAN, J1, shot, line('pass', POR, J1), line('run', J1, [-8, 30])])),
    true,
  )
  const kept = applied(reviewOf({ ...first, board: attached([POR, LAN, shot]) }), false)
  expect(kept.text).toBe(first.text)
  expect(applied(reviewOf(kept), true).text).toBe(first.text)
  const asked = reviewOf({ ...kept, board: attached([POR, LAN, shot, save]) })
  expect(applied(asked, false).text).toBe(first.text)
  expect(applied(asked, true).text).toBe('LAN dispara a POR, que bloca.')
})

test.each([
  ['discarded', (review: Review) => discardReview(review)(review.block)],
  ['left undecided', (review: Review) => applied(review, false)],
])('what was %s comes again once the boards change, and what he has deleted does not', (_, end) => {
  const [L2, L3] = [token('aux', 'L2', -6, 14), token('aux', 'L3', 6, 14)]
  const [shot, second, third] = [LAN, L2, L3].map(player => line('shot', player, POR))
  const first = applied(reviewOf(exercise([POR, LAN, shot, line('dive', POR, [-3, 1])])), true)
  const deleted = { ...first, text: 'LAN dispara a POR.' }
  const dive = line('dive', POR, [-3, 1])
  const seen = end(reviewOf({ ...deleted, board: attached([POR, LAN, L2, shot, dive, second]) }))
  expect(seen).toMatchObject({ setup: first.setup, text: deleted.text })
  const board = attached([POR, LAN, L2, L3, shot, dive, second, third])
  const all = applied(reviewOf({ ...seen, board }), true)
  expect(all.text).toBe('LAN dispara a POR. Después, L2 dispara a POR. Por último, L3 dispara a POR.')
  expect(all.setup).toBe(proposeFromBoards({ ...seen, board }).setup)
})

test('whoever goes on is named where he has taken out the sentence before', () => {
  const [shot, dive] = [line('shot', LAN, POR), line('dive', POR, [-3, 1])]
  const first = applied(reviewOf(exercise([POR, LAN, shot, dive])), true)
  const own = { ...first, text: 'LAN dispara a POR. Manos firmes.' }
  const board = attached([POR, LAN, shot, dive, line('run', POR, [-6, 4])])
  expect(applied(reviewOf({ ...own, board }), true).text).toMatch(
    /^LAN dispara a POR\. Por último, POR se mueve /,
  )
})

test('applying with nothing marked only fills in what was missing', () => {
  const block = applied(reviewOf(written), false)
  expect(block).toMatchObject({ name: written.name, gk: 2, aux: 1, setup: written.setup, text: written.text })
  expect(block.cats).toEqual(['Sesión', 'Bajo palos › Caídas'])
  expect(units(block)).toEqual(['4 Petos', '3 picas verticales', '1 Conos'])
})

test('applies what was marked, set and moved', () => {
  const review = reviewOf(
    written,
    state => withText(state, 'd:', decideMark(state.tx['d:']!, 0, 'si')),
    state => ({
      ...state,
      gk: stepParticipants(state.gk, 1),
      aux: stepParticipants(stepParticipants(state.aux, -1), -1),
    }),
    state => changeMaterial(state, 'Petos', row => decideCount(row, 'si')),
    state => changeMaterial(state, 'Conos', row => stepMaterial(row, -1)),
    state => moveMaterial(state, 2, 0),
  )
  expect(tally(review)).toEqual({ pending: tally(reviewOf(written)).pending - 2, accepted: 2 })
  const block = applied(review, false)
  expect(block).toMatchObject({
    gk: 3,
    aux: 0,
    text: 'LAN dispara a POR.\nLuego, agua.',
    setup: written.setup,
  })
  expect(units(block)).toEqual(['1 Conos', '3 picas verticales'])
})

test('the list dialogs change only what was changed in them', () => {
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
  test('that is switched to steps starts anew, and leaves the boards unchanged', () => {
    const review = reviewOf(
      written,
      state => withText(state, 'd:', decideMark(state.tx['d:']!, 1, 'no')),
      switched(written),
    )
    const block = applied(review, true)
    expect(block).toMatchObject({ dmode: 'steps', text: `LAN tira a POR.\n${STEPS[1]}\nLuego, agua.` })
    expect(boardsChanged(block)).toBe(false)
  })

  test('keeps, loses or takes in its final note', () => {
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

describe('what the boards have told', () => {
  const J1 = token('pl', 'J1', -8, 12)
  const L2 = token('aux', 'L2', 5, 14)
  const updated = (block: Block, ...items: readonly unknown[]) =>
    applied(reviewOf({ ...block, board: attached(items) }), true)

  test('follows them in steps too, and in their order', () => {
    const shot = line('shot', LAN, [3, 0])
    // Running text leaves out who passes, steps don't.
    const pass = line('pass', POR, LAN)
    const first = exercise([POR, LAN, J1, shot, line('dive', POR, [2, 1]), pass])
    const inReview = applied(reviewOf(first, switched(first)), true)
    const inEditor = toggleStepsMode(applied(reviewOf(first), true))
    for (const block of [inReview, inEditor]) {
      for (const arrows of [
        [shot, line('dive', POR, [2, 1]), pass, line('shot', J1, POR)],
        [shot, pass],
      ]) {
        const redrawn = updated(block, POR, LAN, J1, ...arrows)
        expect(redrawn.text).toBe(proposeFromBoards(redrawn).desc[0]!.l.join('\n'))
      }
    }
  })

  test('goes with what was drawn, and leaves the words of the coach', () => {
    const shots = [LAN, L2].map(from => line('shot', from, POR))
    const second = phase('f', [POR, LAN, material('cone', 9, 9)])
    const before = applied(reviewOf(exercise([POR, LAN, L2, ...shots], { ph: [second] })), true)
    expect(before.vars).toMatch(/termina con L2. Variante: /)
    const own = { ...before, vars: `${before.vars} Sin prisa.`, ph: [] }
    expect(updated(own, POR, LAN, shots[0])).toMatchObject({ vars: 'Sin prisa.', text: 'LAN dispara a POR.' })
    expect(updated(own, POR, LAN)).toMatchObject({ vars: 'Sin prisa.', text: '' })
  })
})

test('a rejected proposal is a tap away at the next review', () => {
  const block = discardReview(reviewOf(written))(written)
  expect(applied(reviewOf(block), true)).toMatchObject({ setup: written.setup, text: written.text })
  const take: Step = state => withText(state, 'setup', decideMark(state.tx.setup!, 0, 'si'))
  expect(applied(reviewOf(block, take), false).setup).toContain(proposeFromBoards(written).setup)
})

test('another meaning of the second board rebuilds only the description and the repetitions', () => {
  const block = { ...written, ph: [phase('f', [POR, LAN, line('lob', LAN, POR)])] }
  const takeName: Step = state => withText(state, 'name', decideMark(state.tx.name!, 0, 'si'))
  expect(applied(reviewOf(block), true)).toMatchObject({
    rl2: 'v',
    vars: expect.stringMatching(/^Variante: /),
  })
  const review = reviewOf(block, takeName, state => chooseRelation(state, block, 'c'))
  expect(applied(review, true)).toMatchObject({
    rl2: 'c',
    name: 'Caída tras disparo',
    vars: '',
    text: expect.stringContaining('Para continuar'),
  })
  const discarded = discardReview(review)(block)
  expect(discarded).toEqual({ ...block, rl2: 'c', rl: expect.any(String) })
  expect(boardsChanged(discarded)).toBe(false)
})

test('phases are written each on its own, and undoing restores them', () => {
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
