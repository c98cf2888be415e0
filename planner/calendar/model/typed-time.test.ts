import { expect, test } from 'vitest'
import { readTypedTimes } from './typed-time.ts'

const INVALID = 'Hora no válida. Escribe 4 cifras, por ejemplo 2000 o 0930.'

test.each([
  ['7:05', '19:30', { a: '07:05', b: '19:30' }],
  ['18:00', '', { a: '18:00', b: '' }],
  [' ', '', { a: '', b: '' }],
  ['90:5', '', INVALID],
  ['18:00', '24:00', INVALID],
  ['', '19:00', 'Pon también la hora de inicio.'],
  ['19:00', '19:00', 'La hora de fin debe ser posterior a la de inicio.'],
])('from "%s" to "%s" is read as %j', (a, b, read) => expect(readTypedTimes({ a, b })).toEqual(read))
