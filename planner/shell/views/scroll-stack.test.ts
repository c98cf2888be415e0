import { expect, test } from 'vitest'
import type { View } from '../../core/profile/context.ts'
import { ScrollStack } from './scroll-stack.ts'

function walk(who = 'ana') {
  const stack = new ScrollStack()
  let at = who
  /** Leaves a page that is scrolled to `y` for another one. Returns how far the new page is scrolled. */
  const go = (view: View, y = 0, byNavigation = false, key: string = view) =>
    stack.enter({ who: at, key, view }, y, byNavigation)
  go('dash')
  return { go, enterAs: (other: string) => (at = other) }
}

test('going back restores the scroll position; editors and screens chosen in the navigation open at the top', () => {
  const { go } = walk()
  expect(go('edit', 900)).toBe(0)
  expect(go('setaj', 300)).toBe(0)
  expect(go('edit', 50)).toBe(300)
  expect(go('dash', 10)).toBe(900)
  expect(go('edit', 900)).toBe(0)
  expect(go('cal', 0, true)).toBe(0)
  expect(go('dash', 0, true)).toBe(0)
  expect(go('dash', 70)).toBeUndefined()
})

test('the session editor returns to its scroll position after an exercise has been picked in the library', () => {
  const { go } = walk()
  go('edit')
  expect(go('edit', 700, false, 'exlist|elegir')).toBe(0)
  expect(go('edit', 400, false, 'exlist|ex|altos|elegir')).toBe(0)
  expect(go('edit', 90, true, 'exlist|elegir')).toBe(0)
  expect(go('edit', 200)).toBe(700)
})

test('another profile starts at the top, with nothing remembered', () => {
  const { go, enterAs } = walk()
  go('cal', 900)
  enterAs('luis')
  expect(go('cal', 5)).toBe(0)
  expect(go('dash', 5)).toBe(0)
})

test('the scroll positions of the last forty pages are remembered', () => {
  const { go } = walk()
  for (let page = 0; page < 40; page++) go(`set${page}`, 100 + page)
  expect(go('set0', 1)).toBe(101)
  const later = walk()
  for (let page = 0; page <= 41; page++) later.go(`set${page}`, 100 + page)
  expect(later.go('dash', 1)).toBe(0)
})
