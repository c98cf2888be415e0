import { expect } from './harness.ts'

/** Prints a benchmark's figure beside its bound; a figure at or over it fails the test, which goes on to its end. */
export function expectUnder(what: string, figure: number, bound: number, unit = 'ms'): void {
  const shown = (value: number) => `${Number(value.toPrecision(3))} ${unit}`.trim()
  console.log(`    ${figure < bound ? ' ' : '!'} ${what}: ${shown(figure)} (bound ${shown(bound)})`)
  expect.soft(figure, what).toBeLessThan(bound)
}
