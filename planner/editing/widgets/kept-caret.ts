import { useLayoutEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { isCaretField } from '../../shell/typing/text-fields.ts'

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

/** Shows a change that the coach hasn't made, with his caret where it was. */
export function showAroundCaret(change: () => void): void {
  const putCaretBack = holdCaret()
  flushSync(change)
  putCaretBack()
}

/**
 * For a field that is about to get another text, which would send the caret in it to the end. The answer is to be called
 * once that text stands there.
 */
export function holdCaret(): () => void {
  const field = globalThis.document?.activeElement
  if (!field || !isCaretField(field)) return () => {}
  const { value, selectionStart, selectionEnd, selectionDirection } = field
  return () => {
    if (field.value === value || selectionStart === null) return
    const [start, end] = [selectionStart, selectionEnd!].map(caret => caretIn(field.value, value, caret))
    field.setSelectionRange(start!, end!, selectionDirection ?? undefined)
  }
}

/** Where a caret belongs in what a text has become, by what stood around it. */
export function caretIn(text: string, former: string, caret: number): number {
  const [before, after] = [former.slice(0, caret), former.slice(caret)]
  if (!text.startsWith(before) && text.endsWith(after)) return text.length - after.length
  for (let from = 0; from < caret; from++) {
    const found = text.indexOf(before.slice(from))
    if (found >= 0) return found + caret - from
  }
  return 0
}
