import { CloudError, type CloudErrorCode } from './cloud-error.ts'

export function deviceIsOnline(): boolean {
  return globalThis.navigator?.onLine !== false
}

export const SECOND = 1000
export const MINUTE = 60 * SECOND

/** How long the server may take before the device's copy answers. */
export const ANSWER_MS = 8 * SECOND
/** The longest time that a screen waits for one answer. */
export const LONGEST_WAIT_MS = 20 * SECOND

/** Waits for `answer`, but fails with `code` if that takes longer than `milliseconds`. */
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

/** How many milliseconds ago `time` was; infinite if it lies in the future, as after the device's clock was set back. */
export function ageOf(time: number): number {
  const age = Date.now() - time
  return age < 0 ? Number.POSITIVE_INFINITY : age
}
