import { expect, test } from 'vitest'
import { preAll } from '../app/predefined.ts'
import { armTo } from './arms.ts'
import { glueHolds } from './grips.ts'
import { itemPos, twoOn } from './holds.ts'
import { mirrorSheet } from './mirror.ts'
import { distance, minus } from './points.ts'
import { blank, type FigureItem, type FigureSheet, sample } from './sheet.ts'
import { copyPose, type FullPose, JOINTS, mirrorPose, shift, swapSides, VIEWN } from './skeleton.ts'
import { changeView } from './views.ts'

const near = ([x, y]: [number, number]) => [expect.closeTo(x, 1), expect.closeTo(y, 1)]

function sheetWith(...items: Partial<FigureItem>[]): FigureSheet {
  const sheet = blank()
  sheet.items = items.map((item, i) => ({ id: `i${i}`, t: 'cono', x: 0, y: 0, ...item }))
  return sheet
}

test('when a standing figure turns to the front, its joints keep their heights and its two sides move apart', () => {
  const sheet = blank()
  const heights = Object.entries(sheet.frames.ini).map(([joint, [, y]]) => [joint, y])
  changeView(sheet, 'frente')
  expect(sheet.frames.ini).toMatchObject({
    hombroD: near([177.7, 79]),
    hombroI: near([219.7, 79]),
    codoD: near([156.8, 116.5]),
    manoD: near([177.7, 152.3]),
    pieD: near([187.7, 263]),
  })
  expect(Object.fromEntries(Object.entries(sheet.frames.ini).map(([joint, [, y]]) => [joint, y]))).toEqual(
    Object.fromEntries(heights),
  )
})

test('turning to another view and back changes no pose, unless a joint was moved in between', () => {
  const bar: Partial<FigureItem> = { t: 'barra', att: 'manoD', two: true }
  const bell: Partial<FigureItem> = { t: 'kettlebell', att: 'manoD', two: true }
  for (const items of [[], [bar], [bell]])
    for (const view of ['frente', 'espalda'] as const) {
      const sheet = sheetWith(...items)
      mirrorPose(sheet.frames.ini, false)
      sheet.dir = -1
      sheet.frames.fin = copyPose(sheet.frames.ini)
      sheet.frames.fin.manoD = [150, 90]
      glueHolds(sheet, { free: false })
      const before = JSON.stringify(sheet.frames)
      changeView(sheet, view)
      // Repainting must leave the converted poses as they are.
      glueHolds(sheet, { free: false })
      changeView(sheet, 'lado')
      expect([JSON.stringify(sheet.frames), sheet.dir]).toEqual([before, -1])

      changeView(sheet, view)
      sheet.frames.ini.cabeza![0] += 1
      changeView(sheet, 'lado')
      expect(JSON.stringify(sheet.frames)).not.toBe(before)
      expect(sheet.dir).toBe(-1)
    }
})

test('a figure that is moved in the front view keeps its posture in the side view', () => {
  const { e } = preAll().find(({ P }) => P.n === 'Swing con kettlebell')!
  const sheet = structuredClone(e)
  changeView(sheet, 'frente')
  shift(sheet.frames.fin!, [4, 0])
  changeView(sheet, 'lado')
  const [before, after] = [e.frames.fin!, sheet.frames.fin!] as [FullPose, FullPose]
  for (const joint of JOINTS) {
    const moved = distance(minus(after[joint], after.cadera), minus(before[joint], before.cadera))
    expect(moved, joint).toBeLessThan(3)
  }
})

test('moving a hand or mirroring the figure in another view leaves the other joints as they were', () => {
  for (const [name, view] of [
    ['Pájaro-perro', 'frente'],
    ['Press de banca con mancuernas', 'frente'],
    ['Salto lateral al cajón', 'lado'],
    ['Plancha lateral', 'lado'],
  ] as const)
    for (const isMirrored of [false, true]) {
      const { e } = preAll().find(({ P }) => P.n === name)!
      const sheet = structuredClone(e)
      changeView(sheet, view)
      const frame = e.frames.fin ? 'fin' : 'ini'
      sheet.frames[frame]!.manoD![1] -= 5
      if (isMirrored) mirrorSheet(sheet)
      changeView(sheet, e.vista)
      const before = copyPose(e.frames[frame]!) as FullPose
      const after = sheet.frames[frame] as FullPose
      const isSwapped = isMirrored && view === 'frente'
      if (isSwapped) swapSides(before)
      for (const joint of JOINTS) {
        if (joint === (isSwapped ? 'manoI' : 'manoD')) continue
        const moved = distance(minus(after[joint], after.cadera), minus(before[joint], before.cadera))
        expect(moved, `${name}: ${joint}`).toBeLessThan(1)
      }
    }
})

test('turned from the front to the back, the figure and its equipment are mirrored about the hip', () => {
  for (const name of ['Salto lateral al cajón', 'Rotación externa de hombro tumbado']) {
    const front = structuredClone(preAll().find(({ P }) => P.n === name)!.e)
    const hip = front.frames.ini.cadera[0]
    const back = structuredClone(front)
    changeView(back, 'espalda')
    for (const frame of ['ini', 'fin'] as const) {
      const [seen, turned] = [front.frames[frame] as FullPose, back.frames[frame] as FullPose]
      expect(turned.manoD).toEqual(near([2 * hip - seen.manoI[0], seen.manoI[1]]))
      front.items.forEach((item, i) => {
        const [x, y] = itemPos(item, seen)
        const at = itemPos(back.items[i]!, turned)
        expect(distance(at, [2 * hip - x, y]), `${name}: ${item.t}`).toBeLessThan(1)
      })
    }
    changeView(back, 'frente')
    expect(back.items).toMatchObject(front.items)
  }
})

test('in the front view a box lies under the figure that lands on it, and a cone beside the figure', () => {
  const sheet = structuredClone(preAll().find(({ P }) => P.n === 'Salto al cajón')!.e)
  const [box] = sheet.items
  const cone: FigureItem = { id: 'cone', t: 'cono', x: 210, y: 270 }
  sheet.items.push(cone)
  const fromBox = () => sheet.frames.fin!.cadera[0] - box!.x
  const aside = fromBox()
  for (const view of ['frente', 'espalda'] as const) {
    changeView(sheet, view)
    expect(Math.abs(fromBox())).toBeLessThan(1)
    expect(Math.abs(cone.x - sheet.frames.ini.cadera[0])).toBeGreaterThan(30)
    // Back in the side view the figure lands on the box as before, even if its pose was changed in the other view.
    sheet.frames.fin!.cabeza![0] += 1
    changeView(sheet, 'lado')
    expect(fromBox()).toBeCloseTo(aside)
  }
})

test('a dumbbell that both hands seem to hold in the side view becomes one for each hand', () => {
  const shared = sheetWith({ t: 'mancuerna', att: 'manoD' })
  shared.frames.ini.manoI = [...shared.frames.ini.manoD!]
  changeView(shared, 'frente')
  expect(shared.items.map(({ att }) => att)).toEqual(['manoD', 'manoI'])
  expect(shared.items[0]!.id).not.toBe(shared.items[1]!.id)

  const alone = sheetWith({ t: 'mancuerna', att: 'manoD' })
  alone.frames.ini.manoI = [260, 100]
  changeView(alone, 'frente')
  expect(alone.items).toHaveLength(1)
})

test('a dumbbell that one hand holds in the front view is not doubled by a turn to the side and back', () => {
  const sheet = structuredClone(preAll().find(({ P }) => P.n === 'Rotación externa de hombro tumbado')!.e)
  changeView(sheet, 'lado')
  sheet.frames.ini.cabeza![0] += 1
  changeView(sheet, 'frente')
  expect(sheet.items).toHaveLength(1)
})

test('two hands on a kettlebell are 10 units apart, with the elbows down', () => {
  const sheet = sheetWith({ t: 'kettlebell', att: 'manoD', two: true })
  sheet.frames.ini = sample().frames.ini
  changeView(sheet, 'frente')
  const pose = sheet.frames.ini as FullPose
  expect(twoOn(sheet.items[0]!, pose)).toBe(true)
  expect(pose.manoI[0] - pose.manoD[0]).toBeCloseTo(10)
  expect(pose.codoD[1]).toBeGreaterThan(pose.hombroD[1])
})

test('towards a point that is too far away, an arm reaches 73.5 units', () => {
  const pose = blank('frente').frames.ini as FullPose
  armTo(pose, 'D', [pose.hombroD[0] - 300, pose.hombroD[1]])
  expect(pose.manoD).toEqual(near([pose.hombroD[0] - 73.5, pose.hombroD[1]]))
  expect(distance(pose.codoD, pose.hombroD)).toBeCloseTo(38)
  expect(distance(pose.codoD, pose.manoD)).toBeCloseTo(36)
})

test('poses with missing joints pass through every view', () => {
  const sheet = blank()
  sheet.frames.ini = { cadera: [200, 160], cuello: [200, 84], manoD: [230, 100] }
  for (const view of [...Object.keys(VIEWN), 'lado'] as (keyof typeof VIEWN)[]) changeView(sheet, view)
  expect(Object.keys(sheet.frames.ini).length).toBe(3)
})
