interface Size {
  width: number
  height: number
}

/** Where a panel goes: under its anchor, and always whole on the screen; without an anchor in the middle. */
export function placeUnder(
  anchor: { left: number; bottom: number } | undefined,
  panel: Size,
  screen: Size,
): { left: number; top: number } {
  const free = { width: screen.width - panel.width, height: screen.height - panel.height }
  if (!anchor) return { left: Math.max(8, free.width / 2), top: Math.max(8, free.height / 2) }
  const below = anchor.bottom + 4
  return {
    left: Math.max(8, Math.min(anchor.left, free.width - 8)),
    top: below <= free.height - 4 ? below : Math.max(8, free.height - 8),
  }
}
