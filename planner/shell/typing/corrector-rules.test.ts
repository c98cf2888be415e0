import { expect, test } from 'vitest'
import { correctAtCaret, type KnownName } from './corrector-rules.ts'

const NAMES: KnownName[] = [
  { n: 'Juvenil A' },
  { n: 'Juvenil  A  Femenino' },
  { n: 'Ana López', persona: true },
  { n: 'Rosa Pérez', persona: true },
  { n: 'luis', persona: true },
]

/** Types a text key by key, with every correction on the way, and leaves the field when it ends in "⏎". */
function typed(text: string): string {
  let value = ''
  for (const key of text.replace('⏎', '')) {
    value += key
    value = correctAtCaret(value, value.length, NAMES)?.texto ?? value
  }
  return text.endsWith('⏎') ? (correctAtCaret(value, value.length, NAMES, true)?.texto ?? value) : value
}

test.each([
  ['el p1 saca el balon . despues bloca', 'El P1 saca el balón. Después bloca'],
  ['porteria,balon ', 'Portería, balón '],
  ['f7 y riv3 ', 'F7 y RIV3 '],
  ['2 x 3min ', '2 x 3 min '],
  ['10,5km y 1.5M ', '10,5 km y 1.5 M '],
  ['el el balon ', 'El balón '],
  ['no no ', 'No no '],
  ['hola,que ', 'Hola, que '],
  ['fin.luego ', 'Fin. Luego '],
  ['vale!sigue ', 'Vale! Sigue '],
  ['etc. luego ', 'Etc. luego '],
  ['fin... ', 'Fin... '],
  ['fin.. ', 'Fin. '],
  ['( hola ', '(hola '],
  ['hola , que  tal ', 'Hola, que tal '],
  ['a,, ', 'A, '],
  ['DESPUES Despues ', 'DESPUÉS Después '],
  ['el sr. gil. dia. el ', 'El sr. gil. Día. El '],
  ['vi a ana ', 'Vi a Ana '],
  ['vi a ana lópez. ', 'Vi a Ana López. '],
  ['una rosa y luis ', 'Una rosa y luis '],
  ['con el juvenil a. ', 'Con el Juvenil A. '],
  ['el juvenil a femenino ', 'El Juvenil A Femenino '],
  ['mira www.club.es/balon ', 'Mira www.club.es/balon '],
  ["sub-12 d'or ", "sub-12 d'or "],
  ['uno\ndos ', 'Uno\nDos '],
  ['corre despues⏎', 'Corre después'],
  ['corre despues ⏎', 'Corre después '],
])('%s', (keys, text) => expect(typed(keys)).toBe(text))

test('only what stands before the caret is corrected, and a word being written is left alone', () => {
  expect(correctAtCaret('el balon  rueda', 9, [])).toMatchObject({
    texto: 'el balón  rueda',
    cursor: 9,
    clave: '3:balon',
  })
  expect(correctAtCaret('balon', 3, [], true)).toBeUndefined()
})
