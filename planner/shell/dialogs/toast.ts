import './toast.css'
import { iconElement } from '../pictures/icons.tsx'

interface ToastAction {
  texto: string
  hacer: () => void
  /** How long it is on offer, unless `signal` withdraws it before. */
  ms?: number
  signal?: AbortSignal
}

/**
 * Tells something for a moment, with a button when there is something to do about it ("Deshacer").
 * Screens and stores call it: it needs no screen of its own. Each message takes the place of the one before.
 */
export function popToast(text: string, action?: ToastAction): void {
  const shown = document.querySelector('body > .ktoast')
  // A plain confirmation never hides an offer to undo.
  if (!action && text === 'Guardado' && shown?.matches('.ktoast-con')) return
  shown?.remove()

  const toast = document.createElement('div')
  toast.className = action ? 'ktoast ktoast-con' : 'ktoast'
  toast.role = 'status'
  toast.append(iconElement('ck', 22), text)
  if (action) {
    const button = document.createElement('button')
    button.type = 'button'
    button.className = 'ktoast-b'
    button.textContent = action.texto
    button.onclick = () => {
      toast.remove()
      action.hacer()
    }
    toast.append(button)
    action.signal?.addEventListener('abort', () => toast.remove())
  }
  document.body.append(toast)
  const ms = action ? (action.ms ?? 6000) : 1300
  setTimeout(() => toast.classList.add('out'), ms)
  setTimeout(() => toast.remove(), ms + 400)
}
