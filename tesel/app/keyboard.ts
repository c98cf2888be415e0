import { followBrowserKeyboard } from '../../common/browser-keyboard.ts'

/** The soft keyboard, as far as the page has to know of it. */

declare global {
  interface Window {
    /** Called with the keyboard's height in pixels: by this page, by the planner around it, or by the native shell. */
    __velmarKb?: (height: number) => void
  }
}

export function followSoftKeyboard(): void {
  window.__velmarKb = height => {
    document.body.style.setProperty('--kb', `${height}px`)
    document.body.classList.toggle('kb-open', height > 0)
    // In a sheet, the keyboard may now cover the field that the coach types in.
    if (height > 0) requestAnimationFrame(() => document.activeElement?.closest('.sheet') && scrollToFocus())
  }
  followBrowserKeyboard(window.__velmarKb)
  document.addEventListener('focusin', ({ target }) => {
    if (isPlainTextInput(target) && !target.hasAttribute('enterkeyhint')) target.enterKeyHint = 'done'
  })
  document.addEventListener('keydown', leaveFieldOnEnter)
}

function scrollToFocus(): void {
  document.activeElement?.scrollIntoView({ block: 'center' })
}

/** Enter takes the focus out of a text field, but only after the field itself has handled the key. */
function leaveFieldOnEnter({ key, target }: KeyboardEvent): void {
  if (key !== 'Enter' || !isPlainTextInput(target)) return
  setTimeout(() => document.activeElement === target && target.blur())
}

function isPlainTextInput(target: EventTarget | null): target is HTMLInputElement {
  return target instanceof HTMLInputElement && (target.type === 'text' || target.type === 'search')
}
