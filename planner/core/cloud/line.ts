import { CloudError, type CloudErrorCode } from './cloud-error.ts'

export function deviceIsOnline(): boolean {
  return globalThis.navigator?.onLine !== false
}

export const SECOND = 1000
export const MINUTE = 60 * SECOND

/** How long the server may take before the device's copy answers. */
export const ANSWER_MS = 8 * SECOND
/** As long as a screen waits for one answer. */
export const LONGEST_WAIT_MS = 20 * SECOND

/** An answer, or a failure when that takes longer. */
export async function inTime<T>(
  answer: Promise<T>,
  milliseconds: number,
  code: CloudErrorCode = 'velmar/timeout',
): Promise<T> {
  let timer: ReturnType<typeof setTimeout> | undefined
  const tooLate = new Promise<never>((_, reject) => {
    timer = setTimeout(() => reject(new CloudError(code)), milliseconds)
  })
  try {
    return await Promise.race([answer, tooLate])
  } finally {
    clearTimeout(timer)
  }
}

/** In milliseconds; endless for a time in the future, which was noted before the device's clock was set back. */
export function ageOf(time: number): number {
  const age = Date.now() - time
  return age < 0 ? Number.POSITIVE_INFINITY : age
}
