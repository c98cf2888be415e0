import './toast.css'
import { type IconKey, iconElement } from '../pictures/icons.tsx'

interface ToastAction {
  texto: string
  hacer: () => void
  /** How long it is on offer, unless `signal` withdraws it before. */
  ms?: number
  signal?: AbortSignal
}

/** A word or two are seen at a glance; a sentence stays until it can have been read. */
const GLANCE_MS = 1300
const MS_PER_LETTER = 40
const LONGEST_MS = 6000

/**
 * Shows a message for a moment, with a button if something can be done about it ("Deshacer").
 * Stores can call this, too, since no component has to render it. Each message takes the place of the one before.
 */
export function popToast(text: string, action?: ToastAction): void {
  // A plain confirmation never hides an offer to undo.
  if (!action && text === 'Guardado' && document.querySelector('body > .ktoast-con')) return
  show('ck', text, action)
}

/** Shows a message about a failure. It has no tick, which would look like a success. */
export function popWarning(text: string): void {
  show('al', text).classList.add('ktoast-warning')
}

/** A report on automatic upkeep, such as renamed folders. Nobody waits for it, so it is shown after all other messages. */
let upkeepNote = ''

/** Shows what automatic upkeep has done. A newer report replaces an unread one. */
export function popUpkeepNote(text: string): void {
  upkeepNote = text
  if (!document.querySelector('body > .ktoast:not(.ktoast-report)')) showUpkeepNote()
}

function showUpkeepNote() {
  if (upkeepNote) show('ck', upkeepNote).classList.add('ktoast-report')
}

/** Drops a report that has not been read yet: it may be wrong after the change that follows, such as an undo. */
export function withdrawUpkeepNote(): void {
  upkeepNote = ''
}

/** Shows why some work has failed (`failure`) or, if it hasn't, the message `done`. */
export function popOutcome(failure: string | undefined, done: string): void {
  if (failure) popWarning(failure)
  else popToast(done)
}

/** Removes the message with a button and the waiting report, as the profile that they were meant for has been closed. */
export function withdrawOffer(): void {
  withdrawUpkeepNote()
  document.querySelector('body > .ktoast-con')?.remove()
}

function show(icon: IconKey, text: string, action?: ToastAction): HTMLElement {
  document.querySelector('body > .ktoast')?.remove()

  const toast = document.createElement('div')
  toast.className = action ? 'ktoast ktoast-con' : 'ktoast'
  toast.role = 'status'
  toast.append(iconElement(icon, 22), text)
  if (action) {
    const button = document.createElement('button')
    button.type = 'button'
    button.className = 'ktoast-b'
    button.textContent = action.texto
    button.onclick = () => {
      end()
      action.hacer()
    }
    toast.append(button)
    action.signal?.addEventListener('abort', end)
  }
  document.body.append(toast)
  const readingMs = Math.min(Math.max(GLANCE_MS, text.length * MS_PER_LETTER), LONGEST_MS)
  const ms = action ? (action.ms ?? LONGEST_MS) : readingMs
  setTimeout(() => toast.classList.add('out'), ms)
  setTimeout(end, ms + 400)
  return toast

  function end() {
    if (!toast.isConnected) return
    toast.remove()
    if (toast.matches('.ktoast-report')) upkeepNote = ''
    showUpkeepNote()
  }
}
