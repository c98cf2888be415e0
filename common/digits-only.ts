import type { InputEvent } from 'react'

/** For `onBeforeInput` of a number: Firefox lets letters in, and then the field counts as empty. */
export function digitsOnly(event: InputEvent<HTMLInputElement>): void {
  if (/\D/.test(event.data)) event.preventDefault()
}
