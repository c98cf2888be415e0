import { pad2 } from '../../../core/time/dates.ts'

const digitsOf = (text: string) => text.replace(/\D/g, '').slice(0, 4)

/** What the field shows while a time is typed on a keyboard of digits. */
export function timeBeingTyped(text: string): string {
  const digits = digitsOf(text)
  return digits.length > 2 ? `${digits.slice(0, 2)}:${digits.slice(2)}` : digits
}

/** HH:MM; empty without digits, and nothing for a time that there isn't. */
export function typedTime(text: string): string | undefined {
  const digits = digitsOf(text)
  if (!digits) return ''
  const number = Number(digits)
  const [hours, minutes] = digits.length > 2 ? [Math.floor(number / 100), number % 100] : [number, 0]
  return hours > 23 || minutes > 59 ? undefined : `${pad2(hours)}:${pad2(minutes)}`
}
