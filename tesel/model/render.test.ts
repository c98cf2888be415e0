import { afterEach, expect, test, vi } from 'vitest'
import { THEMES } from './catalog.ts'
import { boardContext } from './context.ts'
import { buildBoardSvg, renderItemSvg, renderItemsSvg } from './render.ts'
import type { Board, BoardItem } from './types.ts'

const at = { x: 1, y: 2, rot: 0, color: '#F2C230' }
const token = (id: string, fields = {}) => ({ ...at, id, t: 'tok', kind: 'rv', ...fields }) as BoardItem
const zone = { ...at, id: 'zone', t: 'zone', w: 4, h: 2 } as BoardItem
const area = { id: 'area', t: 'meas', kind: 'area', z: 'zone' } as BoardItem
const cone = { ...at, id: 'cone', t: 'mat', kind: 'cone' } as BoardItem
const text = { ...at, id: 'text', t: 'text', text: 'a < b' } as BoardItem
const pass = { id: 'pass', t: 'line', kind: 'pass', color: 'auto', x1: 0, y1: 0, x2: 9, y2: 0 } as BoardItem

function editorItems(...items: BoardItem[]): string {
  boardContext.board = { id: 'b', view: 'area', items } as Board
  return String(renderItemsSvg(items, THEMES.dark, 1))
}
const idsOf = (markup: string) => [...markup.matchAll(/data-id="([^"]*)"/g)].map(([, id]) => id)

afterEach(() => {
  boardContext.board = null
})

test('paints by kind, then in list order, and last what was brought to the front', () => {
  const front = token('front', { fr: 1 })
  const markup = editorItems(front, text, token('a'), pass, cone, zone, token('b'))
  expect(idsOf(markup)).toEqual(['zone', 'cone', 'pass', 'a', 'b', 'text', 'front'])
})

test('paints measures lowest, but lets them be grabbed above zones', () => {
  expect(idsOf(editorItems(token('a'), zone, area))).toEqual(['area', 'zone', 'area', 'a'])
  expect(editorItems(zone, area)).toMatch(/<g class="mh" data-id="area">.*<\/g>$/)
})

test('moves, turns and scales each item as its fields say', () => {
  const place = (item: object, u = 1) =>
    String(renderItemSvg({ ...at, id: '', ...item } as BoardItem, THEMES.dark, u)).match(
      /transform="([^"]*)"/,
    )?.[1]
  expect(place(cone)).toBe('translate(1 2) scale(0.805)')
  expect(place({ ...cone, bz: 1, rot: 90 }, 1.55)).toBe(
    'translate(1 2) rotate(90) scale(1.248) translate(0 -0.42)',
  )
  expect(place({ t: 'mat', kind: 'goal' }, 1.55)).toBe('translate(1 2) scale(1)')
  expect(place({ ...text, s: 2 })).toBe('translate(1 2) scale(2)')
  expect(place(token('a', { s: 2 }))).toBe('translate(1 2) scale(1.4)')
})

test('gives an item its id and an invisible shape to grab only in the editor', () => {
  const clean = String(renderItemSvg(pass, THEMES.dark, 1))
  expect(clean).not.toMatch(/data-id|rgba\(0,0,0,0\)/)
  expect(editorItems(pass)).toContain('stroke="rgba(0,0,0,0)"')
})

test('lets nothing from a foreign board become markup', () => {
  const evil = '"/><image href="x" onerror="alert(1)"/>'
  const items = [zone, cone, text, pass, token('a', { num: evil, label: evil, rot: evil, s: evil, pn: evil })]
  const markup = editorItems(
    ...items.map((item, i) => Object.assign({}, item, { id: i + evil, color: evil, name: evil, text: evil })),
  )
  expect(markup).not.toContain('<image')
})

test('keeps the rest of a board when one item cannot be painted', () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const broken = { ...pass, id: 'broken', pts: { length: 1 } } as unknown as BoardItem
  expect(idsOf(editorItems(broken, token('a')))).toEqual(['a'])
  editorItems(broken)
  expect(warn).toHaveBeenCalledTimes(1)
})

test('fades earlier steps, and shows steps on one spot as one person with all badges', () => {
  const step = (ps: number, x: number) => token(`s${ps}`, { pg: 'p', ps, x })
  expect(editorItems(step(1, 0), step(2, 5), step(3, 9)).match(/opacity="0.42"/g)).toHaveLength(2)
  const stacked = editorItems(step(1, 0), step(2, 0.1))
  expect(idsOf(stacked)).toEqual(['s2'])
  expect(stacked.match(/>[12]<\/text>/g)).toEqual(['>1</text>', '>2</text>'])
})

test('the height of a picture follows from its width and the part of the field that it shows', () => {
  const picture = { view: 'area', items: [], theme: THEMES.dark, width: 1000, banners: true }
  expect(buildBoardSvg(picture).height).toBe(635)
  const cropped = buildBoardSvg({ ...picture, banners: false, box: [0, 0, 20, 10] })
  expect(cropped.height).toBe(500)
  expect(String(cropped.markup)).toContain('viewBox="0 0 20 10"')
})
