import { expect, test } from 'vitest'
import { splitSentences } from './sentences.ts'

test.each([
  ['Salta 1.5 m. Cae, p.ej. de lado. Fin', 'Salta 1.5 m.\nCae, p.ej. de lado.\nFin'],
  ['Con el n.º 3 (p. ej. Luis). Fin', 'Con el n.º 3 (p. ej. Luis).\nFin'],
  ['Sr. Pérez llega. Luego 1.5 m... y más', 'Sr. Pérez llega.\nLuego 1.5 m... y más'],
  ['Usa el kart. Máx. 3 (o 4.) veces', 'Usa el kart.\nMáx. 3 (o 4.) veces'],
  ['¡Vamos! ¿Otra vez? Sí.', '¡Vamos! ¿Otra vez? Sí.'],
  ['1. Pasa al 2. Tira.\n2. Cae.', '1. Pasa al 2.\nTira.\n2. Cae.'],
  [' Uno \r\n\r\nDos.  Tres. ', 'Uno\nDos.\nTres.'],
  [' \n\n', ' \n\n'],
])('puts each sentence of %j on a line', (text, lines) => {
  expect(splitSentences(text)).toBe(lines)
})
