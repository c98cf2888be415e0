import { useLayoutEffect } from 'react'
import { pushBackStep } from './back-stack.ts'
import { useLatest } from './use-latest.ts'

/** While `open`, back closes this, from the moment it shows; a change of `layer` makes it the newest again. */
export function useBackStep(open: boolean, close: () => void, layer?: unknown): void {
  const latest = useLatest(close)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another layer needs a step of its own
  useLayoutEffect(() => (open ? pushBackStep(() => latest.current()) : undefined), [open, latest, layer])
}
