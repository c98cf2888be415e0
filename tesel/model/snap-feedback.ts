/** A short pulse under the finger whenever what it drags snaps to something new. */

const snapped = new Map<string, string>()

/** `key` names what is dragged, `target` what it has snapped to; null forgets it. */
export function snapFeedback(key: string, target: string | null): void {
  if (snapped.get(key) === target) return
  clearSnapFeedback(key)
  if (target === null) return
  snapped.set(key, target)
  try {
    navigator.vibrate?.(30)
  } catch {
    // Some devices refuse to vibrate; the drag doesn't depend on it.
  }
}

export function clearSnapFeedback(...keys: string[]): void {
  for (const key of keys) snapped.delete(key)
}
