import type { InputEvent } from 'react'

/** For `onBeforeInput` of a number field: Firefox accepts letters in it, and then says that the field is empty. */
export function digitsOnly(event: InputEvent<HTMLInputElement>): void {
  if (/\D/.test(event.data)) event.preventDefault()
}
