import type { MouseEvent } from 'react'
import { getFolderStore } from '../../core/folders/folder-store.ts'

const CONTROLS = 'button, input, a, select, textarea, label, .kq, .cfgp, .cfgbg'

/** Opens a card, unless the click was meant for one of its controls, for closing a popover or for selecting. */
export function openByClick(event: MouseEvent, open: () => void): void {
  if (getFolderStore().msel || document.querySelector('.cfgp')) return
  if ((event.target as Element).closest(CONTROLS)) return
  window.getSelection()?.removeAllRanges()
  open()
}
