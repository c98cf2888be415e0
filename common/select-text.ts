import type { FocusEvent } from 'react'

/** For `onFocus`: what is typed next takes the place of what the field holds. */
export function selectText({ target: field }: FocusEvent<HTMLInputElement>): void {
  field.select()
  // Safari drops the selection at the end of the press that gave the focus. A later press places the caret.
  const keepSelection = (event: Event) => event.preventDefault()
  field.addEventListener('mouseup', keepSelection, { once: true })
  field.addEventListener('mousedown', () => field.removeEventListener('mouseup', keepSelection), {
    once: true,
  })
}
