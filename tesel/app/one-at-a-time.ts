/** Hurried thumbs tap twice: a call while the one before is still at work does nothing. */
export function oneAtATime<Args extends unknown[]>(
  run: (...args: Args) => Promise<void>,
): (...args: Args) => Promise<void> {
  let isRunning = false
  return async (...args) => {
    if (isRunning) return
    isRunning = true
    try {
      await run(...args)
    } finally {
      isRunning = false
    }
  }
}
