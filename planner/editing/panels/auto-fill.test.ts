import { expect, test, vi } from 'vitest'
import { countExerciseBoards } from '../../report/text/counts.ts'
import { boardsChanged, proposalSignature } from '../../report/text/proposal.ts'
import { attached, exercise, phase, token } from '../../report/text/test-boards.ts'
import { phaseAsBlock } from '../widgets/phases.ts'
import { withStep } from '../widgets/steps.ts'
import { editing } from '../widgets/test-blocks.ts'

// Computing a signature begins with one call of `countExerciseBoards`: the spy counts these.
vi.mock('../../report/text/counts.ts', { spy: true })

const KEEPER = token('gk', 'POR', 0, 1)

test('the signature of reviewed boards is computed anew only after a board has changed', () => {
  const editors = Array.from({ length: 15 }, (_, at) => {
    const block = exercise([KEEPER], {
      cx: at % 2 ? true : undefined,
      ph: [phase('f', [KEEPER], { dmode: 'steps' })],
    })
    return editing({ ...block, rl: proposalSignature(block) })
  })
  const dots = () => editors.filter(({ block }) => boardsChanged(block)).length
  dots()
  vi.mocked(countExerciseBoards).mockClear()

  for (const { set } of editors) {
    set(block => ({ ...block, name: 'a', setup: 'b', text: 'c', vars: 'd' }))
    phaseAsBlock(set, 'f')(view => withStep(view, 0, 'e'))
    expect(dots()).toBe(0)
  }
  expect(countExerciseBoards).not.toHaveBeenCalled()

  editors[3]!.set(block => ({ ...block, board: attached([KEEPER, token('aux', 'LAN', 0, 14)]) }))
  expect([dots(), dots()]).toEqual([1, 1])
  expect(countExerciseBoards).toHaveBeenCalledOnce()
})
