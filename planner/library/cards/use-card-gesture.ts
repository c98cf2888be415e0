import { type MouseEvent, useCallback, useEffect, useRef } from 'react'
import { isCoarse } from '../../shell/base/screen.ts'
import { useHold } from '../../shell/base/use-hold.ts'
import { useLatest } from '../../shell/base/use-latest.ts'

/** A click on the name waits this long for the second one, which opens the card instead. */
const DOUBLE_CLICK_MS = 300

/** A finger holds a card's icon (`ic`) or name (`nm`) to act on it; a mouse only has to click. */
export function useCardGesture(isDisabled: () => boolean) {
  const hold = useHold(8)
  const disabled = useLatest(isDisabled)
  const clickTimer = useRef<ReturnType<typeof setTimeout>>(undefined)
  useEffect(() => () => clearTimeout(clickTimer.current), [])

  return useCallback(
    (on: 'ic' | 'nm', action: (element: HTMLElement) => void) => ({
      'data-hold': on,
      ...hold(action, () => !disabled.current()),
      onClick(event: MouseEvent<HTMLElement>) {
        if (disabled.current() || isCoarse()) return
        event.stopPropagation()
        clearTimeout(clickTimer.current)
        if (on === 'ic') action(event.currentTarget)
        else clickTimer.current = setTimeout(action, DOUBLE_CLICK_MS, event.currentTarget)
      },
      onDoubleClick: () => clearTimeout(clickTimer.current),
    }),
    [hold, disabled],
  )
}
