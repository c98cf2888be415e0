import { expect, test } from 'vitest'
import { piecesByWords } from './search-marks.tsx'

test.each([
  ['Balón aéreo', ['balon'], '[Balón] aéreo'],
  ['Balón aéreo', ['aere', 'on'], 'Bal[ón] [aére]o'],
  ['Papelera (30 días)', ['dias'], 'Papelera (30 [días])'],
  ['e\u0301lite ½ Élite', ['elite'], '[e\u0301lite] ½ [Élite]'],
  ['nada', ['x', ''], 'nada'],
])('marks in "%s" what was searched for: %s', (text, words, expected) => {
  const pieces = piecesByWords(text, words)
  expect(pieces.map(piece => (piece.marked ? `[${piece.text}]` : piece.text)).join('')).toBe(expected)
})
