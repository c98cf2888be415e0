import { type RefObject, useEffect } from 'react'
import { useBackStep } from './use-back-step.ts'
import { useLatest } from './use-latest.ts'

/** While `open`, back and a press outside the element call `close`. */
export function useOutsideClose(
  element: RefObject<HTMLElement | null>,
  open: boolean,
  close: () => void,
): void {
  const latest = useLatest(close)
  useBackStep(open, close)
  useEffect(() => {
    if (!open) return
    const press = (event: Event) => {
      if (element.current && isOutside(event, element.current)) latest.current()
    }
    document.addEventListener('mousedown', press, true)
    return () => document.removeEventListener('mousedown', press, true)
  }, [open, element, latest])
}

/** Whether a press is outside all elements. A dialog that was opened from one of them counts as a part of it. */
export function isOutside(event: Event, ...elements: Element[]): boolean {
  const target = event.target as Element
  const dialog = target.closest?.('.ovl')
  return elements.every(element => !element.contains(target) && (!dialog || dialog.contains(element)))
}
