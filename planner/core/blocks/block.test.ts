import { describe, expect, test } from 'vitest'
import { stableJson } from '../base/stable-json.ts'
import {
  newBlock,
  normalizeBlocks,
  normalizePhase,
  serializeBlock,
  sortBlocksByPart,
  unpackBoard,
} from './block.ts'

const PICTURE = 'data:image/png;base64,AAAA'

function read(data: object) {
  return normalizeBlocks([{ id: '1', data }])[0]!
}

describe('reading a stored block', () => {
  test('every field has its default', () => {
    expect(read({})).toEqual({
      id: '1',
      type: 'principal',
      name: '',
      dur: 0,
      cats: [],
      text: '',
      dmode: 'text',
      vars: '',
      setup: '',
      gk: 0,
      aux: 0,
      mats: [],
      img: '',
    })
  })

  test.each([
    ['an unknown part', { type: 'x', ser: 0 }, { type: 'principal' }],
    ['a single category, as earlier versions stored it', { cat: 'Bajo palos' }, { cats: ['Bajo palos'] }],
    ['a single category and a list: only the list counts', { cat: 'A', cats: ['B'] }, { cats: ['B'] }],
    ['an empty note', { note: '' }, { note: '' }],
    ['a note that is no text', { note: 5 }, { note: undefined }],
    [
      'flags stored as numbers, empty texts, an unknown kind of second board',
      { cx: 1, cor: 0, rl: '', rl2: 'x', xid: '' },
      { cx: true, cor: undefined, rl2: undefined },
    ],
    [
      'materials as records and as names',
      { mats: [{ name: 'Conos', e: '', n: 3 }, { name: 'Picas' }, 'Aros', {}] },
      {
        mats: [
          { name: 'Conos', e: '', n: 3 },
          { name: 'Picas', e: '' },
          { name: 'Aros', e: '', n: 1 },
        ],
      },
    ],
    [
      'series as text, negative repetitions, an unknown unit',
      { type: 'fisico', ser: '3', rep: -2, por: 'pie' },
      { type: 'fisico', ser: 3, rep: 0, por: '' },
    ],
    ['a picture with a web address', { img: 'https://example.com/x.png' }, { img: '' }],
    [
      'five phases, most of them without an id',
      { ph: [{ id: 'a' }, { dmode: 'x' }, {}, {}, {}] },
      {
        ph: ['a', 'f1', 'f2', 'f3', 'f4'].map(id => ({ id, img: '', text: '', dmode: 'text' })),
      },
    ],
    ['no phases', { ph: [] }, { ph: undefined }],
  ])('%s', (_, stored, expected) => {
    expect(read(stored)).toEqual({ ...read({}), ...expected })
  })

  test('blocks are sorted by their positions; a missing position counts as 0', () => {
    const docs = [{ ord: 2 }, { ord: 0 }, {}, { ord: 1 }].map((data, i) => ({ id: `${i}`, data }))
    expect(normalizeBlocks(docs).map(block => block.id)).toEqual(['1', '2', '3', '0'])
  })
})

describe('boards', () => {
  test.each([
    [
      { v: 2, json: '{"a":1}' },
      { v: 1, board: { a: 1 } },
    ],
    [{ v: 1, json: '{' }, undefined],
    [
      { v: 1, board: [1] },
      { v: 1, board: [1] },
    ],
    ['x', undefined],
    [{}, undefined],
  ])('%j reads as %j', (stored, attachment) => expect(unpackBoard(stored)).toEqual(attachment))

  test('the same board gives the same text, whatever the order of its fields', () => {
    const text = '{"A":1,"a":{"x":[null,null],"y":2},"b":1}'
    expect(stableJson({ b: 1, a: { y: 2, x: [Number.NaN, undefined], z: undefined }, A: 1 })).toBe(text)
  })
})

describe('storing a block', () => {
  test.each(['fisico', 'calentamiento'])(
    'an exercise in the part %s is the same after storing and reading it',
    type => {
      const block = read({
        type,
        name: 'Sentadilla',
        dmode: 'steps',
        img: PICTURE,
        note: '',
        rl: 'r',
        rl2: 'v',
        board: { v: 1, json: '{"a":1}' },
        ser: 3,
        por: 'pierna',
        lam: '{}',
        imgD: PICTURE,
        ph: [normalizePhase({ text: 'dos', board: { v: 1, board: 2 } }, 0)],
      })
      const stored = serializeBlock(block, 4)
      expect(stored).toMatchObject({
        ord: 4,
        board: { v: 1, json: '{"a":1}' },
        ph: [{ board: { json: '2' } }],
      })
      expect(stored).not.toHaveProperty('id')
      expect(read(JSON.parse(JSON.stringify(stored)))).toEqual(block)
    },
  )

  test('the large picture of a sheet is not stored without the sheet', () => {
    const block = read({ type: 'fisico', imgD: PICTURE })
    expect(block.imgD).toBe(PICTURE)
    expect(serializeBlock(block, 0)).not.toHaveProperty('imgD')
  })

  test('fields without a value are not written', () => {
    expect(Object.keys(serializeBlock(newBlock('calma', 5), 0))).toEqual(
      'type name dur cats text dmode vars setup gk aux mats img ord'.split(' '),
    )
  })
})

test('blocks are sorted by part and keep their order within it', () => {
  const blocks = (['principal', 'calentamiento', 'principal', 'calma', 'fisico'] as const).map((type, i) => ({
    ...newBlock(type),
    name: 'ABCDE'[i]!,
  }))
  expect(
    sortBlocksByPart(blocks)
      .map(block => block.name)
      .join(''),
  ).toBe('BEACD')
})
