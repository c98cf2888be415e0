import { expect, test } from 'vitest'
import { AT_TOP, rested, type ScrollState, scrolled } from './scroll-buttons.ts'

const LIST = { range: 3000, height: 700 }
const scrollTo = (state: ScrollState, ...ys: number[]) =>
  ys.reduce((state, y) => scrolled(state, { ...LIST, y }), state)
const shown = ({ newShown, topShown }: ScrollState) => [newShown, topShown]

test('scrolling down hides the buttons, scrolling up shows them again', () => {
  const down = scrollTo(AT_TOP, 5, 9)
  expect(shown(down)).toEqual([true, false])
  const deep = scrollTo(down, 20, 900)
  expect(shown(deep)).toEqual([false, false])
  expect(shown(scrollTo(deep, 895))).toEqual([false, false])
  const up = scrollTo(deep, 895, 885)
  expect(shown(up)).toEqual([true, true])
  expect(shown(scrollTo(up, 3))).toEqual([true, false])
  // Near the top, no button is needed to get back there.
  expect(shown(scrollTo(AT_TOP, 20, 300, 280))).toEqual([true, false])
})

test('both buttons show when a long list comes to rest at its end', () => {
  const end = scrollTo(AT_TOP, 20, 2980)
  expect(shown(end)).toEqual([false, false])
  expect(shown(rested(end, { ...LIST, y: 2980 }))).toEqual([true, true])
  expect(shown(rested(end, { range: 600, height: 700, y: 600 }))).toEqual([false, false])
})

test('a short list always shows the new-sheet button', () => {
  expect(shown(scrolled(AT_TOP, { y: 200, range: 250, height: 700 }))).toEqual([true, false])
})
