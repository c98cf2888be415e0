import { afterEach, expect, test } from 'vitest'
import { boardContext } from './context.ts'
import { materialFrame } from './material-frame.ts'
import type { Board, MaterialItem } from './types.ts'

afterEach(() => {
  boardContext.board = null
})

test.each<[string, string, Partial<MaterialItem>, number[]]>([
  ['the goal in its real size', 'area', { kind: 'goal' }, [0, 0, 4.75, 1.95]],
  ['the goal in its real size, with a wider margin', 'tres', { kind: 'goal' }, [0, 0, 4.9425, 2.1425]],
  ['a cone, which stands on its position', 'area', { kind: 'cone', bz: 1 }, [0, -0.37835, 1.316, 0.833]],
  ['a cone twice as large', 'area', { kind: 'cone', bz: 1, s: 2 }, [0, -0.7567, 2.282, 1.316]],
])('finds the box around %s', (_, view, fields, expected) => {
  boardContext.board = { view } as Board
  const { cx, cy, hw, hh } = materialFrame({
    id: '',
    t: 'mat',
    x: 0,
    y: 0,
    rot: 0,
    color: '',
    ...fields,
  } as MaterialItem)
  for (const [i, value] of [cx, cy, hw, hh].entries()) expect(value).toBeCloseTo(expected[i]!, 6)
})
