import { createContext, type ReactNode, useContext, useEffect } from 'react'
import { createRoot } from 'react-dom/client'
import {
  closeModal,
  modalStore,
  openModal,
  type SheetKind,
  topModal,
} from '../../editor/dialogs/modal-store.ts'
import './sheets.css'

/**
 * Shows something over the board: side sheets, the export dialog, choosers. `content` gets a function that closes the
 * sheet with an answer. There is no answer if the sheet was dismissed by back, Escape or full screen.
 */
export function openSheet<Answer = void>(
  kind: SheetKind,
  content: (close: (answer?: Answer) => void) => ReactNode,
): Promise<Answer | undefined> {
  const before = document.activeElement
  const el = document.createElement('div')
  el.className = 'sheet'
  el.addEventListener('click', ignoreSecondTap, { capture: true, once: true })
  document.body.append(el)
  const answer = openModal(kind, { el }) as Promise<Answer | undefined>
  const { id } = topModal()!
  const root = createRoot(el)
  root.render(<Sheet value={el}>{content(answer => closeModal(id, answer))}</Sheet>)
  void answer.then(() => {
    root.unmount()
    if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true })
  })
  return answer
}

// Keys and screen readers reach the topmost sheet only.
modalStore.subscribe(({ list }) => {
  const sheets = list.flatMap(({ props }) => ('el' in props ? props.el : []))
  for (const el of sheets) el.inert = el !== sheets.at(-1)
})

/** Hurried thumbs tap twice: the second tap was meant for what opened the sheet, not for what lies there now. */
function ignoreSecondTap(event: MouseEvent): void {
  if (event.detail > 1) event.stopImmediatePropagation()
}

/** "Back" first calls `step`, which may go back inside the sheet. If it returns true, the sheet stays open. */
export function useSheetBack(step: () => boolean): void {
  const el = useContext(Sheet)
  useEffect(() => {
    if (!el) return
    backSteps.set(el, step)
    return () => void backSteps.delete(el)
  }, [el, step])
}

export function stepBackInSheet(el: HTMLElement): boolean {
  return backSteps.get(el)?.() ?? false
}

const Sheet = createContext<HTMLElement | null>(null)
const backSteps = new WeakMap<HTMLElement, () => boolean>()
