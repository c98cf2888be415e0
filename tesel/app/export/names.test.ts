import { expect, test } from 'vitest'
import { pictureNames } from './names.ts'

test('no two pictures of an archive have the same name', () => {
  const titles = ['Salida', 'Salida', 'Salida 2', 'salida', 'Ñandú: ¡ya!', '???']
  expect(pictureNames(titles).map(name => name.slice('2026-01-01_VELMAR_Tesel_'.length))).toEqual([
    'Salida.png',
    'Salida-2.png',
    'Salida-2-2.png',
    'salida-3.png',
    'Nandu-ya.png',
    'Pizarra.png',
  ])
})
