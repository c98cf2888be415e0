import type { MouseEvent } from 'react'

const CONTROLS = 'button, input, a, select, textarea, label, .kq, .cfgp, .cfgbg'

/** Opens a card, unless the click was meant for one of its controls or for closing a popover. */
export function openByClick(event: MouseEvent, open: () => void): void {
  if (document.querySelector('.cfgp') || (event.target as Element).closest(CONTROLS)) return
  window.getSelection()?.removeAllRanges()
  open()
}
