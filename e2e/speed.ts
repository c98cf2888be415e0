import { expect } from './harness.ts'

/** Prints a benchmark's figure beside its bound; a figure at or over it fails the test, which goes on to its end. */
export function expectUnder(what: string, figure: number, bound: number, unit = 'ms'): void {
  const shown = (value: number) => `${Number(value.toPrecision(3))} ${unit}`.trim()
  console.log(`    ${figure < bound ? ' ' : '!'} ${what}: ${shown(figure)} (bound ${shown(bound)})`)
  expect.soft(figure, what).toBeLessThan(bound)
}

type Figure = Parameters<typeof expectUnder>

/** The same for a measurement that can be repeated: a first run is cold, and other programs only add to a figure. */
export async function expectSoonUnder(measure: () => Promise<Figure[]>, tries = 10): Promise<void> {
  let figures = await measure()
  let tried = 1
  for (; tried < tries && figures.some(([, figure, bound]) => figure >= bound); tried++)
    figures = await measure()
  for (const [what, ...rest] of figures) expectUnder(tried > 1 ? `${what} (try ${tried})` : what, ...rest)
}
