import { useLayoutEffect, useRef } from 'react'
import { flushSync } from 'react-dom'
import { isCaretField } from '../../shell/typing/text-fields.ts'
import { whatIsRead } from './reading-position.ts'

/**
 * Keeps the caret of a text area from jumping to the end when the area is given another text than the one just typed. Call
 * the returned function with the caret's position, before the new text is rendered.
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

/** Shows a change from elsewhere: the coach's caret stays in its text, and what he writes or reads stays in its place. */
export function showAroundReader(change: () => void): void {
  const putCaretBack = holdCaret()
  const putPageBack = holdPage()
  flushSync(change)
  putCaretBack()
  putPageBack()
}

/** Returns a function that scrolls the page back after a change: the focused field, or else what is read, stays put. */
function holdPage(): () => void {
  if (!globalThis.document) return () => {}
  const topOf = (element: Element) => element.getBoundingClientRect().top
  // At the very top, what is read isn't held: that would scroll the session's heading out of sight.
  const places = (window.scrollY > 0 ? whatIsRead() : []).map(element => ({ element, top: topOf(element) }))
  const written = () => [document.activeElement].filter(isCaretField)
  const [top] = written()
    .map(topOf)
    .filter(top => top > 0 && top < window.innerHeight)
  return () => {
    const own = top === undefined ? [] : written().map(element => ({ element, top }))
    const kept = [...own, ...places].find(({ element }) => element.getClientRects().length > 0)
    if (!kept) return
    const putBack = () => window.scrollBy({ top: topOf(kept.element) - kept.top, behavior: 'instant' })
    putBack()
    // Pictures that are still loading get their height later, and then move the page again.
    const options = { once: true, signal: AbortSignal.timeout(500) }
    for (const picture of document.images)
      if (!picture.complete) picture.addEventListener('load', putBack, options)
  }
}

/**
 * Remembers the caret of a field that is about to get another text, which would send the caret to the end. Call the returned
 * function once the field has that text.
 */
export function holdCaret(): () => void {
  const field = globalThis.document?.activeElement
  if (!field || !isCaretField(field)) return () => {}
  const { value, selectionStart, selectionEnd, selectionDirection } = field
  const steps = field.closest('.steps')
  const fields = () => [...(steps?.querySelectorAll('textarea') ?? [])]
  const texts = () => fields().map(step => step.value)
  const former = texts()
  const index = fields().indexOf(field as HTMLTextAreaElement)
  return () => {
    // Steps have no ids: once a step above is removed, the text with the caret stands in another field.
    const home = steps ? fields()[indexOfStep(texts(), former, index)] : field
    if (!home) return field.blur()
    if ((home === field && field.value === value) || selectionStart === null) return
    home.focus({ preventScroll: true })
    const [start, end] = [selectionStart, selectionEnd!].map(caret => caretIn(home.value, value, caret))
    home.setSelectionRange(start!, end!, selectionDirection ?? undefined)
  }
}

/** Finds the step with the caret among the present `steps`: -1 if it is gone, or can't be told from others. */
export function indexOfStep(steps: readonly string[], former: readonly string[], index: number): number {
  // Nothing has changed down to this step.
  if (former.slice(0, index + 1).every((step, i) => step === steps[i])) return index
  // Steps were added or removed only above it.
  const fromEnd = index + steps.length - former.length
  if (steps[fromEnd] === former[index]) return fromEnd
  // Only one step has its text.
  const found = steps.indexOf(former[index]!)
  if (found >= 0 && found === steps.lastIndexOf(former[index]!)) return found
  // Its own text was changed, or it was removed.
  return steps.length === former.length ? index : -1
}

/** Where the caret belongs in a text that has changed, by what stood around it in the former one. */
export function caretIn(text: string, former: string, caret: number): number {
  const [before, after] = [former.slice(0, caret), former.slice(caret)]
  if (!text.startsWith(before) && text.endsWith(after)) return text.length - after.length
  // Looks for the longest end of the text before the caret that is still there.
  for (let from = 0; from < caret; from++) {
    const found = text.indexOf(before.slice(from))
    if (found >= 0) return found + caret - from
  }
  return 0
}
