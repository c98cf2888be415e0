import './toast.css'
import { iconElement } from '../pictures/icons.tsx'

/**
 * Tells something for a moment, with a button when there is something to do about it ("Deshacer").
 * Screens and stores call it: it needs no screen of its own. Each message takes the place of the one before.
 */
export function popToast(text: string, action?: { texto: string; hacer: () => void }): void {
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
  }
  document.body.append(toast)
  setTimeout(() => toast.classList.add('out'), action ? 6000 : 1300)
  setTimeout(() => toast.remove(), action ? 6400 : 1700)
}
