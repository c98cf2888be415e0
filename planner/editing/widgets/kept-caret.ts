import { useLayoutEffect, useRef } from 'react'

/**
 * A text area that shows another text than the one just typed has its caret at the end. This keeps it where the coach
 * types: call what it returns with that place while the typed text still stands there.
 */
export function useKeptCaret(): (area: HTMLTextAreaElement, caret: number) => void {
  const placeCaret = useRef<() => void>(undefined)
  useLayoutEffect(() => {
    placeCaret.current?.()
    placeCaret.current = undefined
  })
  return (area, caret) => {
    const typed = area.value
    placeCaret.current = () => area.value !== typed && area.setSelectionRange(caret, caret)
  }
}
