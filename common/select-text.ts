import type { FocusEvent } from 'react'

/** For `onFocus`: selects the field's text, so that typing replaces it. */
export function selectText({ target: field }: FocusEvent<HTMLInputElement>): void {
  field.select()
  // Safari drops the selection at the end of the press that gave the focus. A later press places the caret.
  const keepSelection = (event: Event) => event.preventDefault()
  field.addEventListener('mouseup', keepSelection, { once: true })
  field.addEventListener('mousedown', () => field.removeEventListener('mouseup', keepSelection), {
    once: true,
  })
}
