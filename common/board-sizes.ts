/** How much an exercise may store of its boards: the board app must not hand over more. Sizes are characters of text. */

/** Pictures, boards and the phases' texts together. */
export const blockSizeBudget = 800 * 1024
/** Below this no picture is worth keeping. */
export const SMALLEST_PICTURE = 40 * 1024
/** Boards longer than this lose decimals: all of an exercise's together, or a single one. */
export const LONG_BOARDS = 300 * 1024
export const LONG_BOARD = 500 * 1024

/** Long boards are stored with their numbers rounded to one decimal. */
export function withFewDecimals<T>(boards: T): T {
  const round = (_: string, value: unknown) =>
    typeof value === 'number' ? Math.round(value * 10) / 10 : value
  return JSON.parse(JSON.stringify(boards, round))
}
