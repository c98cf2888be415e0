import { CloudError, type CloudErrorCode } from './cloud-error.ts'

export function deviceIsOnline(): boolean {
  return globalThis.navigator?.onLine !== false
}

/** As long as a screen waits for one answer. */
export const LONGEST_WAIT_MS = 20_000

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
