import type { FocusEvent } from 'react'

/** For `onFocus`: selects the field's text, so that typing replaces it. */
export function selectText({ target: field }: FocusEvent<HTMLInputElement>): void {
  field.select()
  // Safari would drop the selection when the press that gave the focus ends. Later presses place the caret as usual.
  const keepSelection = (event: Event) => event.preventDefault()
  field.addEventListener('mouseup', keepSelection, { once: true })
  field.addEventListener('mousedown', () => field.removeEventListener('mouseup', keepSelection), {
    once: true,
  })
}
