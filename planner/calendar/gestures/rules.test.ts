import { expect, test } from 'vitest'
import { fingerPull, type Pull, snapsToGrid, swipeSteps, wheelPull } from './rules.ts'

test.each([
  [-70, 34, 699, 1],
  [70, 0, 100, -1],
  [69, 0, 100, 0],
  [70, -35, 100, 0],
  [200, 0, 700, 0],
])('a swipe of %i by %i px in %i ms steps by %i', (dx, dy, elapsed, steps) => {
  expect(swipeSteps(dx, dy, elapsed)).toBe(steps)
})

test.each<[string, Pull | undefined, number[], number, Pull[]]>([
  ['one long turn', 'open', [181], 0, ['open']],
  ['a turn just too short', 'open', [180], 0, []],
  ['quick turns, which count as one', 'open', [100, 100, 100], 220, ['open']],
  ['slow turns', 'open', [100, 100], 300, []],
  ['a change of direction', 'open', [170, -1, 170], 10, []],
  ['upwards at the top of the open sheet', 'close', [-181], 0, ['close']],
  ['downwards at the top of the open sheet', 'close', [181], 0, []],
  ['in the middle of the page', undefined, [500], 0, []],
])('which turns of the wheel open or close the summary: %s', (_, possible, turns, pause, pulls) => {
  const turn = wheelPull(() => possible)
  expect(turns.flatMap((distance, at) => turn(distance, at * pause) ?? [])).toEqual(pulls)
})

test("a finger's pull counts once, after 90 px, if it was possible when the finger came down", () => {
  let possible: Pull | undefined
  const finger = fingerPull(() => possible)
  finger.start(500)
  possible = 'open'
  expect(finger.move(100)).toBeUndefined()
  finger.start(500)
  expect([410, 409, 300].map(finger.move)).toEqual([undefined, 'open', undefined])
})

test.each([
  ['just before the grid', { y: 260 }, true],
  ['just past it, at the end of the page', { y: 340, max: 308, wentUp: true }, true],
  ['past it in a long month', { y: 340 }, false],
  ['on the way up to the header', { y: 240, wentUp: true }, false],
  ['at the top', { y: 4, target: 100 }, false],
  ['a third of the window away', { y: 30 }, false],
  ['equally far away on a wide screen', { y: 30, isPhone: false }, true],
  ['past it on a wide screen', { y: 310, max: 305, isPhone: false }, false],
])("whether the page scrolls on to the month's grid after it has stopped %s", (_, rest, snaps) => {
  expect(snapsToGrid({ target: 300, max: 600, wentUp: false, height: 800, isPhone: true, ...rest })).toBe(
    snaps,
  )
})
