import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tapOrDoubleTap } from './double-tap.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each([
  ['one tap runs `single`', ['a'], ['a']],
  ['two taps on the same thing run `double`', ['a', 'a'], ['a twice']],
  ['a tap on something else replaces the one that waits', ['a', 'b'], ['b']],
  ['two slow taps run `single` twice', ['a', 300, 'a'], ['a', 'a']],
  ['if not enabled, each tap runs `single` at once', ['-c', '-c'], ['-c', '-c']],
])('%s', (_, taps, expected) => {
  const done: string[] = []
  for (const tap of taps) {
    if (typeof tap === 'number') vi.advanceTimersByTime(tap)
    else
      tapOrDoubleTap(
        tap,
        !tap.startsWith('-'),
        () => done.push(tap),
        () => done.push(`${tap} twice`),
      )
  }
  vi.advanceTimersByTime(280)
  expect(done).toEqual(expected)
})
