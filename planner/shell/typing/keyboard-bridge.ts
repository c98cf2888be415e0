import './keyboard-bridge.css'
import { followBrowserKeyboard } from '../../../common/browser-keyboard.ts'
import { keepScrollOnLeavingField } from '../../../common/scroll-after-typing.ts'
import { pageZoom } from '../base/screen.ts'
import { keepCaretInViewOnChanges } from './caret-view.ts'
import { moveWithTabAndEnter } from './next-field.ts'

export interface ShellWindow {
  /** Called with the keyboard's height by the native shell, and in browsers by the page itself. */
  __velmarKbNorba?: (px: unknown) => void
  __velmarSafeNorba?: (left: number, top: number, right: number, bottom: number) => void
  /** The insets of the last call: left, top, right, bottom. */
  __velmarSafeNow?: [number, number, number, number]
  /** Set while the board's frame is open: they pass the same values on to the board app. */
  __velmarKbTesel?: (px: number) => void
  __velmarSafeTesel?: (left: number, top: number, right: number, bottom: number) => void
}

/**
 * Keeps pages, dialogs and sheets clear of the soft keyboard. Also helps with typing: the caret stays in view, and Tab or
 * the soft keyboard's "next" key leads to the next field. Called once, before the first screen.
 */
export function installKeyboardBridge(): void {
  const shell = window as ShellWindow & Window

  shell.__velmarKbNorba = px => {
    const height = Math.max(0, Number(px) || 0)
    const onPage = Math.round(height / pageZoom())
    document.documentElement.style.setProperty('--kb', `${onPage}px`)
    document.documentElement.classList.toggle('kbd', onPage > 0)
    quietly(() => shell.__velmarKbTesel?.(height))
  }

  shell.__velmarSafeNorba = (...insets) => {
    shell.__velmarSafeNow = insets
    quietly(() => shell.__velmarSafeTesel?.(...insets))
  }

  followBrowserKeyboard(shell.__velmarKbNorba)
  keepCaretInViewOnChanges()
  keepScrollOnLeavingField()
  moveWithTabAndEnter()
  showFocusOnlyForTheKeyboard()
  undoOnlyInFocusedField()
}

/** `data-tab` lets the styles outline the focused control, from a press of the Tab key until the next tap or click. */
function showFocusOnlyForTheKeyboard() {
  const root = document.documentElement
  const key = (event: KeyboardEvent) => event.key === 'Tab' && root.setAttribute('data-tab', '')
  window.addEventListener('keydown', key, true)
  window.addEventListener('pointerdown', () => root.removeAttribute('data-tab'), true)
}

/** Without this, the browser's undo could change a field that the user has left, and that may be out of sight. */
function undoOnlyInFocusedField() {
  document.addEventListener('beforeinput', event => {
    if (event.inputType.startsWith('history') && event.target !== document.activeElement)
      event.preventDefault()
  })
}

/** An error while calling the board's frame must not stop the planner. */
function quietly(call: () => void) {
  try {
    call()
  } catch {}
}
