import type { KeyboardEvent } from 'react'

/**
 * Arrow keys, Home and End move the focus among the choices of a group. Returns the choice that got it.
 * The Tab key is left to the browser.
 */
export function moveByArrows(event: KeyboardEvent<HTMLElement>, choices: string): HTMLElement | undefined {
  if (isShortcut(event)) return
  const list = [...event.currentTarget.querySelectorAll<HTMLElement>(choices)].filter(isUsable)
  const at = list.indexOf(document.activeElement as HTMLElement)
  const target = list[indexAfter(event.key, at, list.length)]
  if (!target) return
  event.preventDefault()
  target.focus()
  return target
}

/** Whether a key is meant for the browser or the system: Alt and an arrow go back a page. */
export function isShortcut(key: { altKey: boolean; ctrlKey: boolean; metaKey: boolean }): boolean {
  return key.altKey || key.ctrlKey || key.metaKey
}

/** The index that a key leads to; -1 for other keys. `at` is -1 while the focus is outside the list. */
function indexAfter(key: string, at: number, length: number): number {
  switch (key) {
    case 'Home':
      return 0
    case 'End':
      return length - 1
    case 'ArrowDown':
    case 'ArrowRight':
      return (at + 1) % length
    case 'ArrowUp':
    case 'ArrowLeft':
      return at > 0 ? at - 1 : length - 1
    default:
      return -1
  }
}

function isUsable(element: HTMLElement): boolean {
  return !element.matches(':disabled') && element.getClientRects().length > 0
}
