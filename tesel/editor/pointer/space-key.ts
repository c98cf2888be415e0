import { hasOpenModal } from '../dialogs/modal-store.ts'

/** While Space is held, dragging with the main button scrolls over the field. */
let held = false

/** Whether the focus was moved by keyboard: only then does Space press the focused button. */
let focusedByKey = false

export function isSpaceHeld(): boolean {
  return held
}

export function listenToSpace(signal: AbortSignal): void {
  window.addEventListener(
    'keydown',
    event => {
      if (event.code !== 'Space' || isTakenElsewhere(event.target)) return
      event.preventDefault()
      hold(true)
    },
    { signal },
  )
  window.addEventListener(
    'focusin',
    ({ target }) => {
      focusedByKey = (target as Element).matches(':focus-visible')
    },
    { signal },
  )
  window.addEventListener('keyup', event => event.code === 'Space' && hold(false), { signal })
  // A key that is released in another window sends no event here.
  window.addEventListener('blur', () => hold(false), { signal })
}

/** Shows the hand cursor over the field: open, closed, or none. By default it is open while Space is held. */
export function showPanCursor(cursor: 'grab' | 'grabbing' | '' = held ? 'grab' : ''): void {
  document.getElementById('svg')?.style.setProperty('cursor', cursor)
}

function hold(down: boolean): void {
  if (held === down) return
  held = down
  showPanCursor()
}

/** Whether Space has another use: it writes in fields, and presses a button that was focused by keyboard. */
function isTakenElsewhere(target: EventTarget | null): boolean {
  if (hasOpenModal()) return true
  return target instanceof Element && target.matches(focusedByKey ? `${FIELDS}, button` : FIELDS)
}

const FIELDS = 'input, textarea, select'
