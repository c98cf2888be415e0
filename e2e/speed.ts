import { expect } from './harness.ts'

/** Prints a benchmark's figure beside its bound. If it isn't below the bound, the test fails, but still runs to its end. */
export function expectUnder(what: string, figure: number, bound: number, unit = 'ms'): void {
  const shown = (value: number) => `${Number(value.toPrecision(3))} ${unit}`.trim()
  console.log(`    ${figure < bound ? ' ' : '!'} ${what}: ${shown(figure)} (bound ${shown(bound)})`)
  expect.soft(figure, what).toBeLessThan(bound)
}

type Figure = Parameters<typeof expectUnder>

/** Repeats a measurement, and checks the median of each of its figures in the same way. */
export async function expectUsuallyUnder(measure: () => Promise<Figure[]>, tries = 5): Promise<void> {
  const all: Figure[][] = []
  for (let tried = 0; tried < tries; tried++) all.push(await measure())
  for (const [place, [what, , , unit]] of all[0]!.entries()) {
    const medianOf = (part: 1 | 2) => median(all.map(figures => figures[place]![part]))
    expectUnder(what, medianOf(1), medianOf(2), unit)
  }
}

/** Repeats a measurement and returns the median, for other measurements to be compared with. */
export async function medianOfTries(measure: () => Promise<number>, tries = 5): Promise<number> {
  const figures: number[] = []
  for (let tried = 0; tried < tries; tried++) figures.push(await measure())
  return median(figures)
}

/** Expects an odd number of figures. */
export function median(figures: readonly number[]): number {
  return figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)]!
}
