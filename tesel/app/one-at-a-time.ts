/** Hurried thumbs tap twice: a call while the one before is still at work does nothing. */
export function oneAtATime<Args extends unknown[], Answer>(
  run: (...args: Args) => Promise<Answer>,
): (...args: Args) => Promise<Answer | undefined> {
  let isRunning = false
  return async (...args) => {
    if (isRunning) return
    isRunning = true
    try {
      return await run(...args)
    } finally {
      isRunning = false
    }
  }
}
