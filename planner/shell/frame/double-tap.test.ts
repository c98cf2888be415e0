import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tapOrDoubleTap } from './double-tap.ts'

beforeEach(() => vi.useFakeTimers())
afterEach(() => vi.useRealTimers())

test.each([
  ['one tap', ['a'], ['a']],
  ['two taps on the same', ['a', 'a'], ['a twice']],
  ['a tap on something else takes its place', ['a', 'b'], ['b']],
  ['slow taps', ['a', 300, 'a'], ['a', 'a']],
  ['nothing to tap twice for', ['-c', '-c'], ['-c', '-c']],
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
