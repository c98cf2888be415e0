import { type MouseEvent, type PointerEvent, useEffect, useState } from 'react'
import { swallowEndingClick } from '../../../common/ending-click.ts'

/**
 * A long press, for any number of elements of which only one is pressed at a time. Returns a function that gives an
 * element its handlers; `slack` is how far the pointer may stray. The click that ends a long press does nothing.
 */
export function useHold(slack: number, ms = 450): Hold {
  const [{ hold, cancel }] = useState(() => longPress(slack, ms))
  useEffect(() => cancel, [cancel])
  return hold
}

/** `action` runs once the press has lasted long enough. A press is ignored if `applies` returns false when it begins. */
type Hold = ReturnType<typeof longPress>['hold']

function longPress(slack: number, ms: number) {
  let press: { x: number; y: number; timer: ReturnType<typeof setTimeout> } | undefined
  let wasHeld = false

  function cancel() {
    clearTimeout(press?.timer)
    press = undefined
  }

  const hold = (action: (element: HTMLElement) => void, applies = (_: PointerEvent) => true) => ({
    onPointerDown(event: PointerEvent<HTMLElement>) {
      const { button, clientX, clientY, currentTarget } = event
      cancel()
      wasHeld = false
      if (button !== 0 || !applies(event)) return
      const timer = setTimeout(() => {
        press = undefined
        wasHeld = true
        swallowEndingClick()
        action(currentTarget)
      }, ms)
      press = { x: clientX, y: clientY, timer }
    },
    onPointerMove({ clientX, clientY }: PointerEvent) {
      if (press && Math.hypot(clientX - press.x, clientY - press.y) > slack) cancel()
    },
    onPointerUp: cancel,
    onPointerCancel: cancel,
    onPointerLeave: cancel,
    onContextMenu(event: MouseEvent) {
      if (press || wasHeld) event.preventDefault()
    },
  })

  return { hold, cancel }
}
