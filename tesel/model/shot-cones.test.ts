import { afterEach, expect, test } from 'vitest'
import { THEMES } from './catalog.ts'
import { boardContext } from './context.ts'
import { resolveAnchors } from './resolve-anchors.ts'
import { addConeShotLine, coneCoverage, coneKeeper, renderConeSvg, resolveConePoints } from './shot-cones.ts'
import { cone, token } from './test-items.ts'
import type { Board, TokenItem } from './types.ts'

const person = (id: string, kind: TokenItem['kind'], x: number, y: number) => token(id, { kind, x, y })

function shot(...keepers: TokenItem[]) {
  const shown = cone('c')
  const shooter = person('s', 'rv', 0, 11)
  boardContext.board = { view: 'area', items: [shown, shooter, ...keepers] } as unknown as Board
  resolveConePoints(shown)
  return { cone: shown, shooter, board: boardContext.board }
}

afterEach(() => {
  boardContext.board = null
})

test('a goalkeeper covers what lies behind the circle of their reach', () => {
  const keeper = person('k', 'gk', 0, 3)
  const { cone } = shot(keeper)
  expect(coneCoverage(cone)).toMatchObject({
    q1: { x: expect.closeTo(-2.1), y: expect.closeTo(0) },
    q2: { x: expect.closeTo(2.1), y: expect.closeTo(0) },
  })
  expect(String(renderConeSvg(cone, THEMES.dark, 1))).toContain('#9BF0A8')
  expect(String(renderConeSvg({ ...cone, cov: false }, THEMES.dark, 1))).not.toContain('#9BF0A8')
  keeper.x = 5
  expect([coneKeeper(cone), coneCoverage(cone)]).toEqual([null, null])
})

test.each([
  ['nobody if the cone is empty', [], null],
  ['the one nearest to the shooter', [person('far', 'gk', 0, 2), person('near', 'gk', 0, 5)], 'near'],
  ['nobody if only a field player is there', [person('p', 'pl', 0, 5)], null],
])('the cone’s goalkeeper is %s', (_, people, keeper) => {
  expect(coneKeeper(shot(...people).cone)?.id ?? null).toBe(keeper)
})

test('a goalkeeper on the shooter’s spot covers nothing, and one right in front of the shooter the whole goal', () => {
  expect(coneCoverage(shot(person('k', 'gk', 0, 10.8)).cone)).toBeNull()
  const close = coneCoverage(shot(person('k', 'gk', 0, 10)).cone)!
  expect(close.q1.x).toBeCloseTo(-3.66)
  expect(Math.hypot(close.p1.x, close.p1.y - 11)).toBeCloseTo(0.5)
})

test('a cone’s shot starts at the shooter’s rim, is at least a tenth of the way long and follows the cone', () => {
  const { cone, shooter, board } = shot()
  const line = addConeShotLine(cone)
  expect(line).toMatchObject({ kind: 'shot', x1: 0, y1: 10.35, x2: 0, y2: 6.05 })
  line.cf = 0.05
  shooter.y = 21
  resolveAnchors()
  expect([line.y1, line.y2]).toEqual([20.35, 18.9])

  board.items = board.items.filter(({ id }) => id !== 's')
  resolveAnchors()
  expect(cone.pts![2]).toEqual({ x: 0, y: 21 })
  board.items = board.items.filter(({ id }) => id !== 'c')
  resolveAnchors()
  expect([line.cn, line.cf, line.y2]).toEqual([undefined, undefined, 18.9])
})

test('a cone keeps its corners where the posts were when the view changes to one without a goal', () => {
  const { cone, board } = shot()
  board.view = 'libre'
  expect(resolveConePoints(cone)[0]).toEqual({ x: -3.66, y: 0 })
})

test('a cone’s corner follows the finger that drags it, and then returns to what it is tied to', () => {
  const { cone } = shot()
  cone.dp = { i: 2, p: { x: 4, y: 4 } }
  expect(resolveConePoints(cone)[2]).toEqual({ x: 4, y: 4 })
  delete cone.dp
  expect(resolveConePoints(cone)[2]).toEqual({ x: 0, y: 11 })
})
