import { type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { pageZoom } from '../../shell/base/screen.ts'
import { keyboardHeight, measureCaretTop } from '../../shell/typing/caret-view.ts'
import { isTypingField } from '../../shell/typing/text-fields.ts'

/** Keeps the caret in sight in the texts of the full-screen view; `shell/typing/caret-view.ts` does so everywhere else. */

type View = RefObject<HTMLElement | null>

/** About how long a keyboard takes to open. */
const SETTLED_MS = 280

/** Whether the soft keyboard is open. While it is, the line with the caret stays in the middle of the visible text. */
export function useKeyboardMode(view: View): boolean {
  const [height, setHeight] = useState(keyboardHeight)

  useEffect(() => {
    const changes = new MutationObserver(() => setHeight(keyboardHeight()))
    changes.observe(document.documentElement, { attributeFilter: ['class', 'style'] })
    return () => changes.disconnect()
  }, [])

  useEffect(() => {
    if (height > 0) return keepCaretCentred(view.current!)
    for (const area of view.current!.querySelectorAll('textarea')) area.style.paddingBottom = ''
  }, [height, view])

  return height > 0
}

/**
 * A coach who turns to another page or section while typing can go on typing in its text. Call the returned function before
 * the change: afterwards the field that had the focus may be gone.
 */
export function useTypingGoesOn(view: View, pageAndSection: unknown): () => void {
  const wasTyping = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another page or section has other fields
  useLayoutEffect(() => {
    if (!wasTyping.current) return
    wasTyping.current = false
    const area = view.current!.querySelector<HTMLTextAreaElement>('.block-sheet .carrs.on textarea')
    ;(area ?? view.current!).focus({ preventScroll: true })
    area?.setSelectionRange(area.value.length, area.value.length)
  }, [pageAndSection, view])
  return () => {
    wasTyping.current =
      isTypingField(document.activeElement) && view.current!.contains(document.activeElement)
  }
}

/** For `onMouseDown` of a button: the text field keeps the focus, so that the keyboard stays open. */
export function keepFocus(event: { preventDefault(): void }): void {
  event.preventDefault()
}

function keepCaretCentred(view: HTMLElement): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const centreSoon = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() => centreCaret(view))
  }
  const centreNowAndLater = () => {
    centreCaret(view)
    clearTimeout(timer)
    timer = setTimeout(centreCaret, SETTLED_MS, view)
  }
  document.addEventListener('input', centreSoon, { signal })
  document.addEventListener('selectionchange', centreSoon, { signal })
  view.addEventListener('focusin', centreNowAndLater, { signal })
  centreNowAndLater()
  return () => {
    listening.abort()
    cancelAnimationFrame(frame)
    clearTimeout(timer)
  }
}

function centreCaret(view: HTMLElement) {
  const area = document.activeElement
  if (!(area instanceof HTMLTextAreaElement) || !view.contains(area)) return
  const line = Number.parseFloat(getComputedStyle(area).lineHeight) || 20
  const caret = measureCaretTop(area) + line / 2
  if (area.matches('.stt')) {
    // The field of a numbered step is as high as its text, so the section around it is scrolled.
    const section = area.closest('.block-sheet-section')!
    const top = (area.getBoundingClientRect().top - section.getBoundingClientRect().top) / pageZoom()
    section.scrollTop += top + caret - section.clientHeight / 2
    return
  }
  // Room below the last line, so that it too can come to the middle.
  area.style.paddingBottom = `${Math.max(8, Math.round(area.clientHeight / 2 - line / 2))}px`
  area.scrollTop = caret - area.clientHeight / 2
}
