import { expect, test } from 'vitest'
import { CAT, entryOf, fitOf, P, rOf, SCENES, V } from './catalogue.ts'
import { FIXED, GHOST, PAGE } from './colours.ts'
import { val } from './equipment.ts'
import { handlesOf, setParam } from './scene-handles.ts'
import { addScene, scenePose } from './scene-pose.ts'
import { blank, type FigureItem } from './sheet.ts'
import { VIEWN, type View } from './skeleton.ts'

const VIEWS = Object.keys(VIEWN) as View[]
const item = (t: string, more?: Partial<FigureItem>): FigureItem => ({ id: 'i', t, x: 0, y: 270, ...more })
const choice = (name: string) =>
  SCENES.flatMap(({ g, list }) => list.map(it => [g, it] as const)).find(([, it]) => it.n === name)!

test('the tool panel offers 20 materials and 17 scenes, all in the catalogue', () => {
  expect([...CAT.values()].filter(entry => entry.g && !entry.hide)).toHaveLength(20)
  expect(SCENES.map(({ list }) => list.length)).toEqual([10, 7])
  for (const { t } of SCENES.flatMap(({ list }) => list)) expect(CAT.has(t)).toBe(true)
})

test.each(['constructor', '__proto__', 'nada'])('the unknown kind "%s" is treated as a cone', kind => {
  expect(entryOf(kind)).toBe(CAT.get('cono'))
  expect([V(kind, 'frente').bot, rOf(item(kind), 'lado')]).toEqual([0, 16])
})

test('every kind draws well-formed markup in every view and colour, without NaN or undefined', () => {
  for (const kind of CAT.keys())
    for (const view of VIEWS)
      for (const colours of [PAGE, FIXED, GHOST]) {
        const drawing = String(V(kind, view).d(colours, item(kind))).trim()
        expect(drawing, kind).toMatch(/^<[\s\S]+>$/)
        expect(drawing, kind).not.toMatch(/NaN|Infinity|undefined|\[object/)
        for (const tag of drawing.match(/<\w[^>]*>/g)!) {
          const names = [...tag.matchAll(/ ([\w-]+)="/g)].map(([, name]) => name)
          expect(new Set(names).size, tag).toBe(names.length)
        }
        expect(fitOf(item(kind), view).every(Number.isFinite)).toBe(true)
        for (const surface of val(V(kind, view).top, item(kind)) ?? [])
          expect(surface.every(Number.isFinite)).toBe(true)
      }
})

test('parameters are kept within their limits, whatever the sheet says', () => {
  const hurdles = item('e_vallas', { p: { n: 1e9, alt: -5, sep: 92.5 } })
  expect([P(hurdles, 'n'), P(hurdles, 'alt'), P(hurdles, 'sep'), P(hurdles, 'len')]).toEqual([6, 15, 92.5, 0])
})

test.each([
  ['e_rack', 'alt', 233, 180],
  ['e_dominadas', 'alt', 233, 235],
  ['e_banco', 'ang', -20, 0],
  ['e_banco', 'ang', Number.NaN, 0],
  ['e_conos', 'n', 3.4, 3],
] as const)('%s: setting %s to %f stores %f', (kind, key, value, stored) => {
  const it = item(kind)
  setParam(it, key, value)
  expect(P(it, key)).toBe(stored)
})

test('dragging a handle to where it already is keeps its value', () => {
  for (const kind of CAT.keys())
    for (const view of VIEWS)
      for (const { k, at, set } of handlesOf(item(kind), view))
        expect(set(...at(item(kind)), item(kind)), `${kind} ${k}`).toBeCloseTo(P(item(kind), k), 6)
})

test('a row has a handle for its number of elements, and one for their distance if there are several', () => {
  const row = item('e_vallas', { p: { n: 1 } })
  expect(handlesOf(row, 'lado').map(({ k }) => k)).toEqual(['alt', 'n'])
  const end = handlesOf(row, 'lado').at(-1)!
  // The handle lies 30 units behind the last hurdle. Dragged by the distance of two more, it adds two.
  setParam(row, 'n', end.set(30 + 2 * 112.5, 0, row))
  expect(P(row, 'n')).toBe(3)
  // From the front, hurdles are drawn differently and have one handle. Cones look as from the side, with the same handles.
  expect([handlesOf(row, 'frente').length, handlesOf(item('e_conos'), 'espalda').length]).toEqual([1, 2])
})

test('adding the pull-up bar makes the mannequin hang from it', () => {
  const sheet = blank()
  const bar = addScene(sheet, sheet.frames.ini, ...choice('Dominadas'), false)
  expect(bar).toMatchObject({ x: 199, y: 270, esc: true, fx: 1 })
  expect(sheet).toMatchObject({ suelo: 'gym', dir: 1, items: [bar] })
  const { manoD, pieD } = sheet.frames.ini
  expect(manoD).toEqual([199, expect.closeTo(-17.5)])
  expect(pieD![1]).toBeCloseTo(239.9, 1)
})

test('a scene replaces the others and sets both poses, or is added beside them and changes no pose', () => {
  const sheet = blank()
  sheet.frames.fin = blank().frames.ini
  addScene(sheet, sheet.frames.ini, ...choice('Dominadas'), false)
  expect(sheet.frames.fin).toEqual(sheet.frames.ini)
  const before = structuredClone(sheet.frames)
  addScene(sheet, sheet.frames.ini, ...choice('Cajón'), true)
  expect(sheet.items.map(({ t, x }) => [t, x])).toEqual([
    ['e_cajon', 369],
    ['e_dominadas', 199],
  ])
  expect(sheet.frames).toEqual(before)
  addScene(sheet, sheet.frames.ini, ...choice('Balón medicinal'), false)
  expect(sheet).toMatchObject({ suelo: 'campo', items: [{ t: 'balon', y: 251, esc: true, att: 'manoD' }] })
})

test('when a scene faces left, the figure on it is mirrored about the origin of the scene', () => {
  const box = item('e_dominadas', { x: 100, fx: -1 })
  const [left, right] = [scenePose(box, 'lado')!.q, scenePose({ ...box, fx: 1 }, 'lado')!.q]
  expect(left.pieD![0] - 100).toBeCloseTo(100 - right.pieD![0])
  expect(scenePose(item('cono'), 'lado')).toBeNull()
})
