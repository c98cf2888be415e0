import { isTime, type Times } from '../../club/base/times.ts'

/** The time as HH:MM, an empty text for an empty field, or false for anything else. */
function parseTypedTime(text: string): string | false {
  const time = text.trim()
  return time && isTime(time.padStart(5, '0')) && time.padStart(5, '0')
}

/** The times of a session as they are stored, or a message that says what is wrong with them. */
export function readTypedTimes(typed: Times): Times | string {
  const [a, b] = [parseTypedTime(typed.a), parseTypedTime(typed.b)]
  if (a === false || b === false) return 'Hora no válida. Escribe 4 cifras, por ejemplo 2000 o 0930.'
  if (b && !a) return 'Pon también la hora de inicio.'
  if (b && b <= a) return 'La hora de fin debe ser posterior a la de inicio.'
  return { a, b }
}
