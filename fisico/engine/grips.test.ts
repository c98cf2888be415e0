import { expect, test } from 'vitest'
import { armTo } from './arms.ts'
import type { MoveMarks } from './drag.ts'
import {
  commitGrip,
  glueHolds,
  gripLook,
  railMove,
  railOf,
  release,
  snapRect,
  startGrip,
  tryAttach,
  twoRelease,
} from './grips.ts'
import { itemPos, twoGeom } from './holds.ts'
import { type MoveContext, moveJoint } from './joints.ts'
import { distance, type Point } from './points.ts'
import { blank, type FigureItem, type FigureSheet } from './sheet.ts'
import type { FullPose } from './skeleton.ts'

const drag: MoveMarks = {}
const ctx: MoveContext = { magnet: true, grid: false, free: false, viewWidth: 300, drag }

/** A figure from the front or the side, its hands at these points, with one item. */
function holding(view: FigureSheet['vista'], right: Point, left: Point, item: Partial<FigureItem>) {
  const sheet = blank(view)
  const pose = sheet.frames.ini as FullPose
  armTo(pose, 'D', right)
  armTo(pose, 'I', left)
  const it: FigureItem = { id: 'i', t: 'barra', x: 0, y: 0, r: 0, s: 1, ...item }
  sheet.items = [it]
  return { sheet, pose, it }
}

test('a hand slides along a bar held by both hands, but never past the other hand', () => {
  const { sheet, pose, it } = holding('frente', [180, 120], [220, 120], { att: 'manoD', two: true })
  const before = twoGeom(it, pose)
  expect(before).toMatchObject({ x: 200, y: 120, sx: 1 })
  expect(before.r).toBeCloseTo(0)
  const rail = railOf(sheet, pose, 'manoD')!
  expect(railMove(sheet, pose, 'manoD', rail, [260, 130], ctx)).toBe(true)
  expect(pose.manoD).toEqual([expect.closeTo(220), expect.closeTo(120)])
  expect(itemPos(it, pose)).toEqual([expect.closeTo(200), expect.closeTo(120)])
  railMove(sheet, pose, 'manoD', rail, [165, 118], ctx)
  expect(pose.manoD).toEqual([expect.closeTo(165), expect.closeTo(120)])
  expect(itemPos(it, pose)).toEqual([expect.closeTo(200), expect.closeTo(120)])
})

test('a hand pulled 60 units off a bar lets go; the bar stays where it was, or in the other hand', () => {
  const one = holding('lado', [230, 120], [190, 150], { att: 'manoD', ao: [10, 0] })
  expect(railMove(one.sheet, one.pose, 'manoD', railOf(one.sheet, one.pose, 'manoD')!, [230, 181], ctx)).toBe(
    false,
  )
  expect(one.it).toMatchObject({ att: null, x: 240, y: 120, ao: null })

  const two = holding('frente', [180, 120], [220, 120], { att: 'manoD', two: true })
  expect(railMove(two.sheet, two.pose, 'manoD', railOf(two.sheet, two.pose, 'manoD')!, [180, 60], ctx)).toBe(
    false,
  )
  expect(two.it).toMatchObject({ att: 'manoI', two: false })
  expect(itemPos(two.it, two.pose)).toEqual([expect.closeTo(200), expect.closeTo(120)])
})

test.each([
  [34, true],
  [36, false],
])('a hand dragged %i units off a kettlebell that both hands hold stays on it: %s', (away, stays) => {
  const { sheet, pose, it } = holding('lado', [223, 100], [217, 100], {
    t: 'kettlebell',
    att: 'manoD',
    two: true,
  })
  const rail = railOf(sheet, pose, 'manoI')!
  expect(railMove(sheet, pose, 'manoI', rail, [220, 100 + away], ctx)).toBe(stays)
  expect(it.two).toBe(stays)
  glueHolds(sheet, ctx)
  if (!stays) expect(itemPos(it, pose)).toEqual(pose.manoD)
})

test.each<[name: string, view: 'lado' | 'frente', item: Partial<FigureItem>, held: object | null]>([
  [
    'a ball between both hands',
    'frente',
    { t: 'balon', x: 200, y: 120 },
    { att: 'manoD', two: true, cs: -1 },
  ],
  ['a ball on one hand', 'frente', { t: 'balon', x: 160, y: 120 }, { att: 'manoD', two: false }],
  ['a dumbbell too far from everything', 'frente', { t: 'mancuerna', x: 150, y: 120 }, null],
  ['a vest near a hand', 'frente', { t: 'chaleco', x: 180, y: 121 }, null],
  ['a vest at the neck', 'frente', { t: 'chaleco', x: 200, y: 90 }, { att: 'cuello' }],
  ['a harness at the neck', 'lado', { t: 'arnes', x: 199, y: 79 }, null],
  ['a bar across both hands', 'frente', { t: 'barra', x: 205, y: 130 }, { att: 'manoD', two: true }],
  ['a cone', 'frente', { t: 'cono', x: 180, y: 120 }, null],
])('a dropped item attaches only to nearby joints that may hold it: %s', (_, view, item, held) => {
  const it = holding(view, [180, 120], [220, 120], item)
  expect(tryAttach(it.sheet, it.pose, it.it, ctx)).toBe(!!held)
  expect(it.it).toMatchObject(held ?? { x: item.x })
  expect(tryAttach(it.sheet, it.pose, { ...it.it, att: null }, { ...ctx, magnet: false })).toBe(false)
})

test('a free hand takes hold of a bar that it comes near, and then the other hand can, too', () => {
  const { sheet, pose, it } = holding('frente', [180, 120], [220, 120], { x: 200, y: 135 })
  const first = gripLook(sheet, pose, 'manoD', ctx)!
  expect(first.pt).toEqual([expect.closeTo(180), expect.closeTo(135)])
  expect(drag.snapAt).toBe('manoD')
  expect(commitGrip(sheet, pose, first, ctx)).toBe('Mano pegada')
  expect(itemPos(it, pose)).toEqual([expect.closeTo(200), expect.closeTo(135)])
  expect(commitGrip(sheet, pose, gripLook(sheet, pose, 'manoI', ctx)!, ctx)).toBe('Las dos manos pegadas')
  expect(it).toMatchObject({ att: 'manoD', two: true })
  expect(itemPos(it, pose)).toEqual([expect.closeTo(200), expect.closeTo(135)])
  expect(gripLook(sheet, pose, 'manoD', ctx)).toBeNull()
})

test.each(['kettlebell', 'balon', 'goma', 'saco'])(
  '%s stays where it was when the second hand joins',
  kind => {
    const { sheet, pose, it } = holding('frente', [185, 118], [216, 122], { t: kind, x: 200, y: 120 })
    if (kind === 'goma') it.att = 'manoD'
    else commitGrip(sheet, pose, gripLook(sheet, pose, 'manoD', ctx)!, ctx)
    commitGrip(sheet, pose, gripLook(sheet, pose, 'manoI', ctx)!, ctx)
    expect(it.two).toBe(true)
    // A band moves: it now lies between the hands.
    if (kind !== 'goma') expect(distance(itemPos(it, pose), [200, 120])).toBeLessThan(2)
  },
)

test('a skipping rope pulled to more than twice its width slips out of the hand that pulls', () => {
  const { sheet, pose, it } = holding('frente', [180, 120], [220, 120], {
    t: 'comba',
    att: 'manoD',
    two: true,
    s: 0.4,
  })
  // The rope hangs below the hands, also when seen from the front.
  expect(twoGeom(it, pose)).toMatchObject({ x: 200, y: expect.closeTo(121.6) })
  expect(twoGeom(it, pose).r).toBeCloseTo(0)
  const hasSlipped = twoRelease(sheet, pose, 'manoI')!
  pose.manoI = [240, 120]
  expect(hasSlipped()).toBe(false)
  pose.manoI = [250, 120]
  expect(hasSlipped()).toBe(true)
  expect(it).toMatchObject({ att: 'manoD', two: false })
})

test('a press on a held bar drags the nearer hand, and a second press drags the other if it is almost as near', () => {
  const { sheet, pose, it } = holding('frente', [197, 100], [203, 100], { att: 'manoD', two: true })
  expect(startGrip(sheet, pose, it, [196, 104], null)).toBe('manoD')
  expect(startGrip(sheet, pose, it, [196, 104], 'manoD')).toBe('manoI')
  expect(startGrip(sheet, pose, it, [150, 100], null)).toBeNull()
})

test.each([
  ['balon', 'frente'],
  ['kettlebell', 'lado'],
  ['barra', 'lado'],
] as const)('a press near a hand moves the item with both arms, not the hand: %s, %s', (t, view) => {
  const { sheet, pose, it } = holding(view, [203, 100], [197, 100], { t, att: 'manoD', two: true })
  expect(startGrip(sheet, pose, it, [204, 104], null)).toBeNull()
  expect(railOf(sheet, pose, 'manoD')).toMatchObject({ one: false })
  it.two = false
  // A single hand slides only along a bar.
  expect(!!railOf(sheet, pose, 'manoD')).toBe(t === 'barra')
})

test.each([
  [95, 90],
  [99, 99],
  [178, -180],
  [-4, 0],
  [270, -90],
])('an item let go at %i° comes to lie at %i°', (degrees, straight) =>
  expect(snapRect(degrees)).toBe(straight),
)

test('a bar that is held nearly upright is made upright, a slanted one stays slanted', () => {
  const tilted = (degrees: number) => {
    const { sheet, pose, it } = holding('lado', [220, 120], [220, 120], { att: 'manoD', two: true })
    const [dx, dy] = [15 * Math.cos((degrees * Math.PI) / 180), 15 * Math.sin((degrees * Math.PI) / 180)]
    Object.assign(pose, { manoD: [220 + dx, 120 + dy], manoI: [220 - dx, 120 - dy] })
    glueHolds(sheet, ctx)
    const once = JSON.stringify(sheet)
    glueHolds(sheet, ctx)
    expect(JSON.stringify(sheet)).toBe(once)
    return twoGeom(it, pose).r
  }
  expect(tilted(85)).toBeCloseTo(90, 0)
  expect(tilted(99)).toBeCloseTo(-81)
})

test('tidying the holds a second time changes nothing, however the arms are twisted', () => {
  for (const kind of ['barra', 'pica', 'kettlebell', 'goma', 'balon', 'mancuerna', 'trx'])
    for (const view of ['lado', 'frente', 'espalda'] as const)
      for (let turn = 0; turn < 12; turn++) {
        const { sheet, pose } = holding(view, [0, 0], [0, 0], {
          t: kind,
          att: 'manoD',
          two: kind !== 'trx',
          r: 30,
          ao: [3, 4],
        })
        Object.assign(pose, blank(view).frames.ini)
        moveJoint(sheet, pose, 'manoD', [200 + 90 * Math.cos(turn), 100 + 90 * Math.sin(turn)], ctx)
        moveJoint(
          sheet,
          pose,
          'manoI',
          [200 + 80 * Math.cos(turn * 1.7), 90 + 80 * Math.sin(turn * 1.7)],
          ctx,
        )
        glueHolds(sheet, ctx)
        const once = JSON.stringify(sheet)
        glueHolds(sheet, ctx)
        expect(JSON.stringify(sheet), `${kind} ${view} ${turn}`).toBe(once)
      }
})

test('an item that is let go stays where it was held', () => {
  const { pose, it } = holding('frente', [180, 118], [220, 122], { att: 'manoD', two: true })
  release(it, pose)
  expect(it).toMatchObject({ att: null, two: false, ao: null, x: 200, y: 120, r: 0 })
})
