import { describe, expect, test, vi } from 'vitest'
import type { Block } from '../../core/blocks/block.ts'
import { aBlock, aPhase, editing } from '../widgets/test-blocks.ts'
import type { SavedSlot } from './board-messages.ts'
import { buildBoardPhases, saveOneBoard } from './save-boards.ts'

// A picture here is a number: how long it is at the best quality. It shrinks with its area and its quality.
vi.mock('../../core/exercises/compress-image.ts', () => ({
  async compressImage(image: string, side: number, quality: number) {
    if (image === 'broken') throw new Error('not a picture')
    return 'j'.repeat(Math.round(Number(image) * (side / 2000) ** 2 * (quality / 0.92)))
  },
}))

const TOO_LARGE =
  'Las pizarras son demasiado grandes para guardarlas. Quita algún elemento o dibujo a mano alzada.'
const FAILED = 'No se pudo guardar la imagen de la pizarra.'

const drawn = (id: string) => ({ img: 'old', board: { v: 1, board: { id, view: id } } }) as const
const slot = (n: number, fields: Partial<SavedSlot> = {}) => ({
  n,
  board: { id: `new${n}`, view: `new${n}` },
  image: '3',
  ...fields,
})
const saved = (n: number) => ({ img: 'jjj', board: { v: 1, board: slot(n).board } }) as const
/** A board whose stored text has `length` characters. */
const boardOf = (length: number, x = 1) => ({ x, pad: 'p'.repeat(length - `{"pad":"","x":${x}}`.length) })

async function save(fields: Partial<Block>, slots: SavedSlot[], title = '') {
  const before = aBlock(fields)
  const editor = editing(before)
  const refusal = await buildBoardPhases(before, 0, editor.set).onSave(slots, title)
  if (refusal) expect(editor.block).toBe(before)
  return { refusal, ...editor.block }
}

test('the board app gets the boards that show, the opened slot, and the other slots with photos', () => {
  const ph = [aPhase('a', { img: 'foto' }), aPhase('b', drawn('b')), aPhase('c', { img: 'foto' })]
  const bridge = (fields: Partial<Block>, cur: number) =>
    buildBoardPhases(aBlock({ ...drawn('main'), ph, ...fields }), cur, () => {})
  const main = { n: 0, board: { id: 'main' } }
  expect(bridge({}, 0)).toMatchObject({ max: 2, cur: 0, list: [main], fotos: [1] })
  expect(bridge({ cx: true }, 3)).toMatchObject({
    max: 4,
    list: [main, { n: 2, board: { id: 'b' } }, { n: 3, board: null }],
    fotos: [1],
  })
})

describe('phases', () => {
  const withBoard = (id: string) => aPhase(id, drawn(id))
  const [a, b, c] = [withBoard('a'), withBoard('b'), withBoard('c')]
  const anew = (n: number) => aPhase(expect.any(String), saved(n))
  const idless = aPhase('a', { img: 'old', board: { v: 1, board: { items: [] } } })

  test.each<[string, Partial<Block>, number[], Block['ph']]>([
    [
      'keep their texts',
      { ph: [aPhase('a', { note: 'N' })] },
      [1],
      [aPhase('a', { ...saved(1), note: 'N' })],
    ],
    [
      'get the description of a complex exercise, but only the first one',
      { cx: true, text: 'Uno', dmode: 'steps', note: '' },
      [1, 2],
      [{ ...anew(1), text: 'Uno', dmode: 'steps', note: '' }, anew(2)],
    ],
    ['get no description in a normal exercise', { text: 'Uno' }, [1], [anew(1)]],
    ['are added at the end', { cx: true, ph: [aPhase('a')] }, [2, 3], [aPhase('a'), anew(2), anew(3)]],
    [
      'are added even if there are three already',
      { cx: true, ph: [aPhase('a'), aPhase('b'), aPhase('c')] },
      [4],
      [...['a', 'b', 'c'].map(id => aPhase(id)), anew(4)],
    ],
    ['are deleted with their boards', { cx: true, ph: [a, b, c] }, [3], [aPhase('c', saved(3))]],
    ['leave no empty list when the last one is deleted', { ph: [a] }, [], undefined],
    [
      'stay without a board if they have a note',
      { cx: true, ph: [aPhase('a', { ...drawn('a'), note: 'N' })] },
      [],
      [aPhase('a', { note: 'N' })],
    ],
    ['stay without a board if hidden ones follow', { ph: [a, b] }, [], [aPhase('a'), b]],
    ['stay when the board app could not read them', { cx: true, ph: [idless] }, [], [idless]],
  ])('%s', async (_, fields, returned, ph) => {
    const block = await save(
      fields,
      [0, ...returned].map(n => slot(n)),
    )
    expect(block).toMatchObject(saved(0))
    expect(block.ph).toStrictEqual(ph)
  })
})

test.each([
  ['', ' Salidas ', 'Salidas'],
  ['', 'Pizarra', ''],
  ['Rondo', 'Pizarra sin título', 'Rondo'],
  ['Rondo', '', 'Rondo'],
  ['Rondo', 'x'.repeat(90), 'x'.repeat(80)],
])('an exercise named "%s" whose board comes back as "%s" is then named "%s"', async (name, title, named) => {
  expect((await save({ name }, [slot(0)], title)).name).toBe(named)
})

test('what is typed while the pictures are compressed stays', async () => {
  const editor = editing(aBlock())
  // `thumb` and `example` are for the board app's own library: the exercise doesn't store them.
  const board = { ...slot(0).board, thumb: 'png', example: true }
  const saving = buildBoardPhases(editor.block, 0, editor.set).onSave([slot(0, { board })], '')
  editor.set(block => ({ ...block, text: 'Uno' }))
  await saving
  expect(editor.block).toStrictEqual(aBlock({ ...saved(0), text: 'Uno' }))
})

test('boards go into their phases, even if another device has removed one phase and added another', async () => {
  const [a, b, c] = ['a', 'b', 'c'].map(id => aPhase(id, drawn(id)))
  const editor = editing(aBlock({ cx: true, ph: [a!, b!] }))
  const { onSave } = buildBoardPhases(editor.block, 0, editor.set)
  editor.set(block => ({ ...block, ph: [b!, c!] }))
  await onSave([slot(0), slot(2)], '')
  expect(editor.block.ph).toStrictEqual([aPhase('b', saved(2)), c])
})

test('boards that were only looked at don’t replace what another device has drawn meanwhile', async () => {
  const drawing = (items: string) => ({ img: items, board: { v: 1, board: { id: 'old', items } } }) as const
  const back = (n: number, items: string | []) => slot(n, { board: { id: 'new', items } })
  const editor = editing(aBlock({ ...drawing('main'), ph: [aPhase('a', drawing('a'))] }))
  const { onSave } = buildBoardPhases(editor.block, 1, editor.set)
  editor.set(block => ({ ...block, ...drawing('there') }))
  await onSave([back(0, 'main'), back(1, 'here')], '')
  expect(editor.block).toMatchObject({ ...drawing('there'), ph: [{ board: { board: { items: 'here' } } }] })

  // A phase that another device has removed doesn't come back, and a blank board replaces nothing.
  const other = editing(aBlock({ ph: [aPhase('a', drawing('a'))] }))
  const looked = buildBoardPhases(other.block, 0, other.set)
  other.set(() => aBlock(drawing('there')))
  await looked.onSave([back(0, []), back(1, 'a')], '')
  expect(other.block).toStrictEqual(aBlock(drawing('there')))

  // Nor does a blank board replace photos from another device.
  const photo = { img: 'photo' }
  const photos = editing(aBlock())
  const blank = buildBoardPhases(photos.block, 1, photos.set)
  photos.set(() => aBlock({ ...photo, ph: [aPhase('b', photo)] }))
  await blank.onSave([back(0, []), back(1, [])], '')
  expect(photos.block).toStrictEqual(aBlock({ ...photo, ph: [aPhase('b', photo)] }))
})

describe('budgets', () => {
  /** Four boards whose stored texts have `total` characters together. */
  const four = (total: number) => [0, 1, 2, 3].map(n => slot(n, { board: boardOf(n ? 100 : total - 300) }))

  test.each<[string, Partial<Block>, SavedSlot[], string | undefined]>([
    ['boards that leave just enough room are saved', { cx: true }, four(655_360), undefined],
    ['boards that leave too little room are refused', { cx: true }, four(655_361), TOO_LARGE],
    [
      'the text of a phase counts, too',
      { cx: true, ph: [aPhase('a', { text: 'x' })] },
      four(655_360),
      TOO_LARGE,
    ],
    ['a photo that stays counts', { ph: [aPhase('a', { img: 'x'.repeat(790_000) })] }, [slot(0)], TOO_LARGE],
    ['a photo that is replaced does not count', { img: 'x'.repeat(790_000) }, [slot(0)], undefined],
    ['too large a picture is refused', { cx: true }, [slot(0), slot(1, { image: '2e6' })], TOO_LARGE],
    ['a picture that can’t be read is refused', {}, [slot(0), slot(1, { image: 'broken' })], FAILED],
  ])('%s', async (_, fields, slots, refusal) => {
    expect((await save(fields, slots)).refusal).toBe(refusal)
  })

  test('a picture is compressed no more than its exercise needs', async () => {
    const slots = [slot(0, { image: '230000' })]
    expect((await save({}, slots)).img.length).toBe(230_000)
    expect((await save({ cx: true }, slots)).img.length).toBe(157_950)
  })

  test.each([
    [307_200, 1.26],
    [307_201, 1.3],
  ])('boards of %d characters store the coordinate 1.26 as %d', async (length, x) => {
    const { board } = await save({}, [slot(0, { board: boardOf(length, 1.26) })])
    expect(board).toMatchObject({ board: { x } })
  })

  const refused =
    'La pizarra es demasiado grande para guardarla. Quita algún elemento o dibujo a mano alzada.'
  test.each([
    [100, '460000', undefined, 460_000],
    [100, '460000', 100_000, 87_500],
    [100, '460000', 87_499, refused],
    [700_000, '460000', undefined, refused],
    [100, 'broken', undefined, FAILED],
  ])('a lone board of %d, with a picture of %s limited to %s: %s', async (length, image, room, result) => {
    const editor = editing(aBlock())
    const refusal = await saveOneBoard(editor.block, { board: boardOf(length), image }, '', room, editor.set)
    expect(refusal ?? editor.block.img.length).toBe(result)
    expect(!editor.block.board).toBe(!!refusal)
  })
})
