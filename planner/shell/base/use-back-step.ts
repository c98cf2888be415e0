import { useLayoutEffect } from 'react'
import { pushBackStep } from './back-stack.ts'
import { useLatest } from './use-latest.ts'

/**
 * While `open`, back calls `close`. It does so from the first moment on the screen, hence the layout effect. The browser's
 * back uses up this step: if `close` leaves the thing open, change `layer` to register a new one.
 */
export function useBackStep(open: boolean, close: () => void, layer?: unknown): void {
  const latest = useLatest(close)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another layer needs a step of its own
  useLayoutEffect(() => (open ? pushBackStep(() => latest.current()) : undefined), [open, latest, layer])
}
