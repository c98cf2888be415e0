/** How long a tap waits for a second one. */
const DOUBLE_TAP_MS = 280

let pending: { readonly id: string; readonly timer: ReturnType<typeof setTimeout> } | undefined

/**
 * Waits for a second tap on the same thing, and then runs `double`, else `single`. If not `enabled`, `single` runs at
 * once. A tap on something else takes the place of one that still waits.
 */
export function tapOrDoubleTap(id: string, enabled: boolean, single: () => void, double: () => void): void {
  const isSecond = enabled && pending?.id === id
  forgetTap()
  if (isSecond) double()
  else if (!enabled) single()
  else pending = { id, timer: setTimeout(run, DOUBLE_TAP_MS) }

  function run() {
    pending = undefined
    single()
  }
}

/** Drops the tap that still waits for a second one. */
export function forgetTap(): void {
  clearTimeout(pending?.timer)
  pending = undefined
}
