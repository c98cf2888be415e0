import type { KeyboardEvent } from 'react'

/**
 * Arrow keys, Home and End move the focus among the choices of a group; the answer is the choice that got it.
 * Tab passes the group as before.
 */
export function moveByArrows(event: KeyboardEvent<HTMLElement>, choices: string): HTMLElement | undefined {
  const list = [...event.currentTarget.querySelectorAll<HTMLElement>(choices)].filter(isUsable)
  const at = list.indexOf(document.activeElement as HTMLElement)
  const target = list.at(placeAfter(event.key, at, list.length))
  if (!target || !(event.key in STEPS)) return
  event.preventDefault()
  target.focus()
  return target
}

const STEPS = { ArrowDown: 1, ArrowRight: 1, ArrowUp: -1, ArrowLeft: -1, Home: 0, End: 0 }

function placeAfter(key: string, at: number, length: number): number {
  if (key === 'Home') return 0
  if (key === 'End') return -1
  if (at < 0) return key === 'ArrowUp' || key === 'ArrowLeft' ? -1 : 0
  return (at + (STEPS[key as keyof typeof STEPS] ?? 0)) % length
}

function isUsable(element: HTMLElement): boolean {
  return !element.matches(':disabled') && element.getClientRects().length > 0
}
