/** Limits of what an exercise stores, in characters of text. The board app checks them before it sends its boards. */

/** Pictures, boards and the phases' texts together. */
export const blockSizeBudget = 800 * 1024
/** If less room than this is left for each picture, the boards are refused as too large. */
export const SMALLEST_PICTURE = 40 * 1024
/**
 * Boards that are longer than this are stored with rounded numbers. `LONG_BOARDS` is the limit for all boards of an exercise
 * together, `LONG_BOARD` that for a board saved alone.
 */
export const LONG_BOARDS = 300 * 1024
export const LONG_BOARD = 500 * 1024

/** Long boards are stored with their numbers rounded to one decimal. */
export function withFewDecimals<T>(boards: T): T {
  const round = (_: string, value: unknown) =>
    typeof value === 'number' ? Math.round(value * 10) / 10 : value
  return JSON.parse(JSON.stringify(boards, round))
}
