import { expect, test } from 'vitest'
import { twoGeom } from './holds.ts'
import { mirrorSheet, resetPoses } from './mirror.ts'
import { blank, type FigureItem, type FigureSheet } from './sheet.ts'
import { type FullPose, lowest } from './skeleton.ts'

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

/** A sheet with everything that a mirror turns. */
function fullSheet(view: FigureSheet['vista']): FigureSheet {
  const sheet = blank(view)
  sheet.items = [
    item('mancuerna', { x: 30, r: 15, fx: -1, att: 'manoI', ao: [3, 4] }),
    item('barra', { att: 'manoD', two: true, gD: 20, gI: -12, ao: null }),
  ]
  sheet.arrows = [{ id: 'a', x1: 10, y1: 20, x2: 30, y2: 40, xc: 5, yc: 6 }]
  sheet.texts = [{ id: 't', s: 'x', x: 50, y: 60 }]
  sheet.trails = ['manoD', 'cabeza']
  sheet.arcs = [{ id: 'g', g: 'codo', s: 'I', m: '' }]
  return sheet
}

test('a mirrored figure looks to the left in the side view, and swaps its right and left limbs in the front view', () => {
  const side = fullSheet('lado')
  mirrorSheet(side)
  expect(side.frames.ini.cadera[0]).toBeCloseTo(201.31)
  expect(side).toMatchObject({ dir: -1, trails: ['manoD', 'cabeza'], arcs: [{ s: 'I' }] })
  expect(side.items[0]).toMatchObject({ x: 370, r: -15, fx: 1, att: 'manoI', ao: [-3, 4] })

  const front = fullSheet('frente')
  mirrorSheet(front)
  expect(front).toMatchObject({ dir: 1, trails: ['manoI', 'cabeza'], arcs: [{ s: 'D' }] })
  expect(front.items).toMatchObject([{ att: 'manoD' }, { att: 'manoD', two: true, gD: 12, gI: -20 }])
})

test.each(['lado', 'frente', 'espalda'] as const)('mirrored twice (%s), a sheet is as it was', view => {
  const sheet = fullSheet(view)
  sheet.items.push(item('balon', { att: 'manoD', two: true, cs: 1 }))
  const before = structuredClone(sheet)
  mirrorSheet(sheet)
  mirrorSheet(sheet)
  for (const [joint, point] of Object.entries(before.frames.ini))
    expect(sheet.frames.ini[joint as 'cadera']).toEqual(point.map(n => expect.closeTo(n)))
  expect({ ...sheet, frames: 0 }).toEqual({ ...before, frames: 0 })
})

test('a ball in both hands is mirrored with them, and does not jump to their other side', () => {
  for (const view of ['lado', 'frente'] as const) {
    const sheet = blank(view)
    Object.assign(sheet.frames.ini, { manoD: [210, 100], manoI: [225, 122] })
    sheet.items = [item('balon', { att: 'manoD', two: true })]
    const at = () => twoGeom(sheet.items[0]!, sheet.frames.ini)
    const before = at()
    mirrorSheet(sheet)
    expect(at().x).toBeCloseTo(400 - before.x)
    expect(at().y).toBeCloseTo(before.y)
  }
})

test.each(['ini', 'fin'] as const)(
  'resetting the mannequin in either pose (%s) leaves the end of a jump in the air',
  frame => {
    const sheet = blank()
    const start = sheet.frames.ini as FullPose
    sheet.frames.fin = structuredClone(start)
    for (const pose of [start, sheet.frames.fin]) for (const point of Object.values(pose)) point[0] += 60
    for (const point of Object.values(sheet.frames.fin)) point[1] -= 30
    resetPoses(sheet, frame)
    const fresh = blank().frames.ini
    expect(sheet.frames.ini.cadera).toEqual(fresh.cadera.map(n => expect.closeTo(n)))
    expect(sheet.frames.fin.pieD![1] - sheet.frames.ini.pieD![1]).toBeCloseTo(-30)
  },
)

test('after a reset, a pose whose legs were stretched stands on the floor like the other', () => {
  const sheet = blank()
  sheet.frames.fin = structuredClone(sheet.frames.ini)
  for (const [joint, point] of Object.entries(sheet.frames.ini)) if (!joint.startsWith('pie')) point[1] -= 30
  resetPoses(sheet, 'ini')
  for (const pose of [sheet.frames.ini, sheet.frames.fin]) expect(lowest(pose)).toBeCloseTo(270)
})
