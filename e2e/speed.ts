import { expect } from './harness.ts'

/** Prints a benchmark's figure beside its bound; a figure at or over it fails the test, which goes on to its end. */
export function expectUnder(what: string, figure: number, bound: number, unit = 'ms'): void {
  const shown = (value: number) => `${Number(value.toPrecision(3))} ${unit}`.trim()
  console.log(`    ${figure < bound ? ' ' : '!'} ${what}: ${shown(figure)} (bound ${shown(bound)})`)
  expect.soft(figure, what).toBeLessThan(bound)
}

type Figure = Parameters<typeof expectUnder>

/** The same for a measurement that can be repeated: the median of every figure counts. */
export async function expectUsuallyUnder(measure: () => Promise<Figure[]>, tries = 5): Promise<void> {
  const all: Figure[][] = []
  for (let tried = 0; tried < tries; tried++) all.push(await measure())
  for (const [place, [what, , , unit]] of all[0]!.entries()) {
    const medianOf = (part: 1 | 2) => median(all.map(figures => figures[place]![part]))
    expectUnder(what, medianOf(1), medianOf(2), unit)
  }
}

/** The median of a measurement that others are compared with. */
export async function usual(measure: () => Promise<number>, tries = 5): Promise<number> {
  const figures: number[] = []
  for (let tried = 0; tried < tries; tried++) figures.push(await measure())
  return median(figures)
}

/** Of an odd number of figures. */
export function median(figures: readonly number[]): number {
  return figures.toSorted((a, b) => a - b)[Math.floor(figures.length / 2)]!
}
