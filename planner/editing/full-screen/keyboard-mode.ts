import { type CSSProperties, type RefObject, useEffect, useLayoutEffect, useRef, useState } from 'react'
import { pageZoom } from '../../shell/base/screen.ts'
import { measureCaretTop } from '../../shell/typing/caret-view.ts'
import { isTypingField } from '../../shell/typing/text-fields.ts'

/** Keeps the caret in sight while writing in the full-screen view, which `shell/typing/caret-view.ts` leaves out. */

type View = RefObject<HTMLElement | null>

interface Keyboard {
  readonly isOn: boolean
  /** The part of the window that a browser's keyboard leaves visible. */
  readonly box?: CSSProperties
}

/** A keyboard takes at least this much; the browser's own bars take less. */
const KEYBOARD_HEIGHT = 120
/** About as long as a keyboard slides. */
const SETTLED_MS = 280

/** Follows the soft keyboard, and keeps the line with the caret in the middle of the visible text. */
export function useKeyboardMode(view: View): Keyboard {
  const [keyboard, setKeyboard] = useState(readKeyboard)

  useEffect(() => {
    const listening = new AbortController()
    const { signal } = listening
    const update = () =>
      setKeyboard(before => {
        const now = readKeyboard()
        return now.isOn || before.isOn ? now : before
      })
    const rootClasses = new MutationObserver(update)
    rootClasses.observe(document.documentElement, { attributeFilter: ['class'] })
    window.visualViewport?.addEventListener('resize', update, { signal })
    window.visualViewport?.addEventListener('scroll', update, { signal })
    return () => {
      listening.abort()
      rootClasses.disconnect()
    }
  }, [])

  useEffect(() => {
    if (keyboard.isOn) return keepCaretCentred(view.current!)
    for (const area of view.current!.querySelectorAll('textarea')) area.style.paddingBottom = ''
  }, [keyboard, view])

  return keyboard
}

/**
 * When `place` changes while the coach is typing, the text of the section that is then shown gets the focus. Call the
 * returned function before the change: afterwards the field that had the focus may be gone.
 */
export function useTypingGoesOn(view: View, place: unknown): () => void {
  const wasTyping = useRef(false)
  // biome-ignore lint/correctness/useExhaustiveDependencies: another place has other fields
  useLayoutEffect(() => {
    if (!wasTyping.current) return
    wasTyping.current = false
    const area = view.current!.querySelector<HTMLTextAreaElement>('.block-sheet .carrs.on textarea')
    ;(area ?? view.current!).focus({ preventScroll: true })
    area?.setSelectionRange(area.value.length, area.value.length)
  }, [place, view])
  return () => {
    wasTyping.current =
      isTypingField(document.activeElement) && view.current!.contains(document.activeElement)
  }
}

/** For `onMouseDown` of a button: the text field keeps the focus, so that the keyboard stays open. */
export function keepFocus(event: { preventDefault(): void }): void {
  event.preventDefault()
}

function readKeyboard(): Keyboard {
  const viewport = window.visualViewport
  if (!viewport || window.innerHeight - viewport.height <= KEYBOARD_HEIGHT)
    return { isOn: document.documentElement.classList.contains('kbd') }
  const zoom = pageZoom()
  return {
    isOn: true,
    box: { top: viewport.offsetTop / zoom, height: viewport.height / zoom, paddingBottom: 0 },
  }
}

function keepCaretCentred(view: HTMLElement): () => void {
  const listening = new AbortController()
  const { signal } = listening
  let frame = 0
  let timer: ReturnType<typeof setTimeout> | undefined
  const soon = () => {
    cancelAnimationFrame(frame)
    frame = requestAnimationFrame(() => centreCaret(view))
  }
  const nowAndSettled = () => {
    centreCaret(view)
    clearTimeout(timer)
    timer = setTimeout(centreCaret, SETTLED_MS, view)
  }
  document.addEventListener('input', soon, { signal })
  document.addEventListener('selectionchange', soon, { signal })
  view.addEventListener('focusin', nowAndSettled, { signal })
  nowAndSettled()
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
    // A step grows with its text: it is the section that scrolls.
    const section = area.closest('.block-sheet-section')!
    const top = (area.getBoundingClientRect().top - section.getBoundingClientRect().top) / pageZoom()
    section.scrollTop += top + caret - section.clientHeight / 2
    return
  }
  // Room below the last line, so that it too can come to the middle.
  area.style.paddingBottom = `${Math.max(8, Math.round(area.clientHeight / 2 - line / 2))}px`
  area.scrollTop = caret - area.clientHeight / 2
}
