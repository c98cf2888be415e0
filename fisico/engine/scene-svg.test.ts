import { expect, test } from 'vitest'
import { CAT } from './catalogue.ts'
import { PAGE, PREG } from './colours.ts'
import { fig } from './figure-svg.ts'
import { bbox, frameView } from './framing.ts'
import { preset } from './presets.ts'
import { isBack, itemSvg, scene, sceneFixed } from './scene-svg.ts'
import { blank, type FigureItem, sample } from './sheet.ts'
import { type Pose, points } from './skeleton.ts'

const item = (t: string, more?: Partial<FigureItem>): FigureItem => ({
  id: t,
  t,
  x: 0,
  y: 0,
  r: 0,
  s: 1,
  fx: 1,
  ...more,
})

test('scenes such as a box, and what the far hand holds, are behind the body unless the user brings them forward', () => {
  const [side, front] = [blank(), blank('frente')]
  const far = item('mancuerna', { att: 'manoI' })
  expect([isBack(far, side), isBack(far, front), isBack({ ...far, z: 'front' }, side)]).toEqual([
    true,
    false,
    false,
  ])
  expect([isBack(item('e_cajon'), side), isBack(item('nada'), side), isBack(item('cajon'), side)]).toEqual([
    true,
    false,
    true,
  ])
})

test('a vest leans with the trunk', () => {
  const pose = {
    ...blank().frames.ini,
    cadera: [200, 160] as [number, number],
    cuello: [238, 94] as [number, number],
  }
  expect(itemSvg(item('chaleco', { att: 'cuello' }), pose, PAGE, null, 'lado').text).toMatch(/rotate\(29\.9/)
})

test('the face stays on the head when the neck is stretched', () => {
  for (const view of ['lado', 'frente'] as const) {
    const pose: Pose = { ...preset('pie', view), cuello: [200, 100], cabeza: [260, 20] }
    const face = [...fig(pose, view, 1, PAGE).text.matchAll(/cx="([\d.]+)" cy="([\d.]+)" r="(?:3.6|2.4)"/g)]
    expect(face).toHaveLength(2)
    for (const [, x, y] of face) expect(Math.hypot(Number(x) - 260, Number(y) - 20)).toBeLessThan(15)
  }
})

test('the view of an empty sheet reaches below the floor and has the shape of the stage', () => {
  const sheet = blank()
  const view = frameView(sheet, 2, { zf: 1, ox: 0, oy: 0, covered: 0 })
  expect(view.w / view.h).toBeCloseTo(2)
  expect(view.h).toBeGreaterThanOrEqual(220)
  expect(view.y + view.h).toBeGreaterThanOrEqual(306)
  expect(frameView(sheet, 2, { zf: 2, ox: 10, oy: 0, covered: 0 })).toMatchObject({
    w: view.w / 2,
    x: view.x + view.w / 4 + 10,
  })
  sheet.items = [item('e_porteria', { x: 100, y: 270, esc: true, fx: -1 })]
  expect(bbox(sheet, sheet.frames.ini)[0]).toBeLessThan(100)
})

test('a pose so wide that the tools would hide a part of it is framed beside them; others stay in the middle', () => {
  const sheet = blank()
  const framed = (covered: number) => frameView(sheet, 0.85, { zf: 1, ox: 0, oy: 0, covered })
  expect(framed(0.15)).toEqual(framed(0))
  sheet.frames.ini = preset('plancha', 'lado')
  const { x, w } = framed(0.15)
  const xs = points(sheet.frames.ini).map(([, at]) => at[0])
  expect(Math.max(...xs) + 16).toBeLessThan(x + w * 0.85)
  expect(Math.min(...xs)).toBeGreaterThan(x)
})

test('damaged poses are painted as far as possible', () => {
  const sheet = blank()
  sheet.items = [item('barra', { att: 'manoD', two: true }), item('e_goma', { x: 100, y: 270, esc: true })]
  sheet.trails = ['manoD']
  sheet.frames.ini = { cadera: [200, 160], cuello: [200, 84], pieD: [200, 263] }
  for (const vista of ['lado', 'frente', 'espalda'] as const)
    expect(scene({ ...sheet, vista }, sheet.frames.ini, PAGE, { sel: null }, 'm').text).not.toMatch(
      /NaN|undefined|Infinity/,
    )
})

test('pictures for use outside the page have fixed colours, no classes and no data attributes', () => {
  const sheet = sample()
  sheet.items = [...CAT.keys()].map(kind => item(kind, { att: kind === 'balon' ? 'manoD' : null }))
  sheet.arcs = [{ id: 'a', g: 'rodilla', s: 'D', m: '' }]
  sheet.texts = [{ id: 't', s: 'Baja', x: 0, y: 0 }]
  sheet.trails = ['manoD']
  const pictures = [
    sceneFixed(sheet, sheet.frames.ini, 'm'),
    ...sheet.items.map(it => itemSvg(it, sheet.frames.ini, PREG, null, 'lado')),
  ]
  for (const picture of pictures) expect(picture.text).not.toMatch(/var\(|class=|data-/)
})
