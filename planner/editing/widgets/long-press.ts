import { type DOMAttributes, useEffect, useRef } from 'react'

const SLACK = 8

/**
 * Returns the handlers that make an element run `action` when it is held for `ms`. The tap that ends such a press and
 * its context menu don't happen.
 */
export function useLongPress(ms: number, pointers: readonly string[] = ['touch', 'pen', 'mouse']) {
  const press = useRef<{ x: number; y: number; timer: ReturnType<typeof setTimeout> }>(undefined)
  const hasFired = useRef(false)
  useEffect(() => () => clearTimeout(press.current?.timer), [])

  function cancel() {
    clearTimeout(press.current?.timer)
    press.current = undefined
  }

  return (action: () => void): DOMAttributes<HTMLElement> => ({
    onPointerDown({ pointerType, button, clientX: x, clientY: y }) {
      cancel()
      hasFired.current = false
      if (button !== 0 || !pointers.includes(pointerType)) return
      const timer = setTimeout(() => {
        hasFired.current = true
        action()
      }, ms)
      press.current = { x, y, timer }
    },
    onPointerMove({ clientX, clientY }) {
      if (press.current && Math.hypot(clientX - press.current.x, clientY - press.current.y) > SLACK) cancel()
    },
    onPointerUp: cancel,
    onPointerLeave: cancel,
    onPointerCancel: cancel,
    onContextMenu: event => event.preventDefault(),
    onClickCapture(event) {
      // A key's click has no count, and ends no press.
      if (hasFired.current && event.detail) event.stopPropagation()
      hasFired.current = false
    },
  })
}
