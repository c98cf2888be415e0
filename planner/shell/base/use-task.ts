import { useRef, useState } from 'react'

export interface Task {
  readonly busy: boolean
  /** What went wrong last, in words. */
  readonly error: string
  setError(error: string): void
  /** Does `work`, unless other work is still running. Answers whether it succeeded; `textOf` puts a failure into words. */
  run(work: () => Promise<unknown>, textOf: (failure: unknown) => string): Promise<boolean>
}

/** The work behind a form's button. */
export function useTask(): Task {
  const [busy, setBusy] = useState(false)
  const [error, setError] = useState('')
  const running = useRef(false)

  async function run(work: () => Promise<unknown>, textOf: (failure: unknown) => string) {
    if (running.current) return false
    running.current = true
    setError('')
    setBusy(true)
    try {
      await work()
      return true
    } catch (failure) {
      setError(textOf(failure))
      return false
    } finally {
      running.current = false
      setBusy(false)
    }
  }

  return { busy, error, setError, run }
}

/** The failure's own message in brackets, to be put after a sentence. */
export function messageOf(failure: unknown): string {
  const { message } = failure as Partial<Error>
  return message ? ` (${message})` : ''
}
