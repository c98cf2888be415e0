import type { Times } from '../../club/base/times.ts'

/** What a time field shows of what was typed: "1930" is 19:30. */
export function formatTypedTime(text: string): string {
  const digits = text.replace(/\D/g, '').slice(0, 4)
  return digits.length > 2 ? `${digits.slice(0, 2)}:${digits.slice(2)}` : digits
}

/** HH:MM, an empty text for an empty field, or false. */
function parseTypedTime(text: string): string | false {
  const time = text.trim()
  return time && /^([01]?\d|2[0-3]):[0-5]\d$/.test(time) && time.padStart(5, '0')
}

/** The times of a session as they are kept, or what is wrong with them. */
export function readTypedTimes(typed: Times): Times | string {
  const [a, b] = [parseTypedTime(typed.a), parseTypedTime(typed.b)]
  if (a === false || b === false) return 'Hora no válida. Escribe 4 cifras, por ejemplo 2000 o 0930.'
  if (b && !a) return 'Pon también la hora de inicio.'
  if (b && b <= a) return 'La hora de fin debe ser posterior a la de inicio.'
  return { a, b }
}
