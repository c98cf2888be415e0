import { flushSync } from 'react-dom'
import { session } from '../../model/session.ts'
import { bumpRev } from '../../model/ui-store.ts'

const FOLDED = { layers: 'layMini', pasos: 'pasMini' } as const

/** Folds or unfolds the panel `id`. That replaces the panel's element, so the focus is moved to the new one. */
export function togglePanel(id: keyof typeof FOLDED): void {
  const hadFocus = document.getElementById(id)?.contains(document.activeElement)
  session[FOLDED[id]] = !session[FOLDED[id]]
  flushSync(bumpRev)
  if (hadFocus) document.querySelector<HTMLElement>(`#${id}[aria-expanded], #${id} [aria-expanded]`)?.focus()
}
