import { expect, test } from 'vitest'
import { preAll } from '../app/predefined.ts'
import { arcDegF } from './angles.ts'
import type { MoveMarks } from './drag.ts'
import { type MoveContext, moveBody, moveJoint } from './joints.ts'
import { angBad } from './limits.ts'
import { angleFrom, DEGREE, distance, type Point, polar } from './points.ts'
import { posesFor, preset } from './presets.ts'
import { blank, type FigureItem, type FigureSheet } from './sheet.ts'
import { copyPose, type FullPose, type Joint, L, PAR, points, VIEWN, type View } from './skeleton.ts'
import { depthBelowFloor, nearSurf, SNAP_J, surfaces } from './surfaces.ts'
import { changeView } from './views.ts'

const drag: MoveMarks = {}
const noMagnet: MoveContext = { magnet: false, grid: false, free: false, viewWidth: 300, drag }
const magnet: MoveContext = { ...noMagnet, magnet: true }

function standing(view: FigureSheet['vista'] = 'lado') {
  const sheet = blank(view)
  return { sheet, pose: sheet.frames.ini as FullPose }
}

/** Drags a joint to a point as a finger does, in many small steps, and runs `each` after every one. */
function dragTo(
  { sheet, pose }: ReturnType<typeof standing>,
  joint: Joint,
  to: Point,
  ctx: MoveContext,
  each?: () => void,
) {
  const from = pose[joint]
  for (let step = 1; step <= 60; step++) {
    const at = (axis: 0 | 1) => from[axis] + ((to[axis] - from[axis]) * step) / 60
    moveJoint(sheet, pose, joint, [at(0), at(1)], ctx)
    each?.()
  }
}

const BONES: [Joint, number][] = [
  ['cuello', L.cuello],
  ['cabeza', L.cabeza],
  ...(['D', 'I'] as const).flatMap((s): [Joint, number][] => [
    [`codo${s}`, L.brazo],
    [`mano${s}`, L.ante],
    [`rodilla${s}`, L.muslo],
    [`pie${s}`, L.tibia],
  ]),
]

function expectWholeBones(pose: FullPose) {
  for (const [joint, length] of BONES)
    expect(distance(pose[joint], pose[PAR[joint as keyof typeof PAR]]), joint).toBeCloseTo(length, 1)
}

test('a hand out of reach stretches the arm towards the finger and takes the elbow along', () => {
  const it = standing()
  const elbow = it.pose.codoD
  dragTo(it, 'manoD', [349, 79], noMagnet)
  expect(distance(it.pose.manoD, [272.5, 79.2])).toBeLessThan(2)
  expect(distance(it.pose.codoD, elbow)).toBeGreaterThan(20)
  expect(drag.ik).toBe('codoD')
  expectWholeBones(it.pose)
})

test('an elbow stays bent to its side while the hand comes back', () => {
  const it = standing()
  const bend = () => {
    const { hombroD, codoD, manoD } = it.pose
    return Math.sin(angleFrom(hombroD, manoD) - angleFrom(hombroD, codoD))
  }
  const before = Math.sign(bend())
  dragTo(it, 'manoD', [240, 60], noMagnet)
  dragTo(it, 'manoD', [225, 120], noMagnet)
  expect(Math.sign(bend())).toBe(before)
})

test('after many drags, every bone still has its length and no joint is under the floor', () => {
  for (const view of ['lado', 'frente', 'espalda'] as const)
    for (const ctx of [noMagnet, magnet, { ...magnet, grid: true }]) {
      const it = standing(view)
      const goals: [Joint, Point][] = [
        ['manoI', [120, 300]],
        ['pieD', [300, 330]],
        ['cadera', [150, 230]],
        ['cabeza', [400, 100]],
        ['codoD', [100, 40]],
        ['pieI', [90, 120]],
        ['cadera', [260, 60]],
        ['cuello', [330, 290]],
      ]
      for (const [joint, to] of goals) dragTo(it, joint, to, ctx)
      expectWholeBones(it.pose)
      expect(depthBelowFloor(it.pose, ['pieD', 'pieI', 'manoD', 'manoI', 'cabeza', 'cadera'])).toBeLessThan(
        0.6,
      )
    }
})

test.each([noMagnet, magnet])('a foot never goes through the floor', ctx => {
  const it = standing()
  // The ankle of a foot that stands on the floor is at y = 264.
  dragTo(it, 'pieD', [200, 330], ctx, () => expect(it.pose.pieD[1]).toBeLessThanOrEqual(264.02))
})

test('a knee stops 20° past straight; one that is bent further already can still be moved', () => {
  const it = standing()
  const { rodillaD: knee, pieD: foot } = it.pose
  const straight = angleFrom(knee, foot)
  for (let step = 1; step <= 90; step++)
    moveJoint(it.sheet, it.pose, 'pieD', polar(knee, L.tibia, straight * (1 - step / 90)), noMagnet)
  expect(distance(it.pose.pieD, [220.8, 259.1])).toBeLessThan(0.5)

  it.pose.pieD = polar(knee, L.tibia, straight - 60 * DEGREE)
  expect(angBad(it.sheet, it.pose)).toBe(true)
  const target = polar(knee, L.tibia, straight - 50 * DEGREE)
  moveJoint(it.sheet, it.pose, 'pieD', target, noMagnet)
  expect(distance(it.pose.pieD, target)).toBeLessThan(0.01)
})

test('a dragged hip moves no foot until the legs are straight, and never snaps to the floor', () => {
  const it = standing()
  const feet = [it.pose.pieD, it.pose.pieI]
  dragTo(it, 'cadera', [190, 215], magnet)
  expect([it.pose.pieD, it.pose.pieI]).toEqual(feet)
  expect(it.pose.rodillaD[0]).toBeGreaterThan(it.pose.cadera[0] + 20)
  for (const y of [250, 254, 256.4])
    dragTo(it, 'cadera', [190, y], magnet, () => expect(drag.snapAt === 'cadera').toBe(false))

  dragTo(it, 'cadera', [190, 100], noMagnet)
  expect(it.pose.pieD[1]).toBeCloseTo(208, 0)
  expectWholeBones(it.pose)
})

type NamedPose = readonly [name: string, sheet: FigureSheet, pose: FullPose]

const posesOf = (sheet: FigureSheet): NamedPose[] =>
  Object.values(sheet.frames).flatMap(pose =>
    pose ? [[`${sheet.nombre}, ${sheet.vista}`, sheet, pose]] : [],
  )

/** Every posture that comes with the editor. */
const ready: NamedPose[] = [
  ...preAll().flatMap(({ e }) => posesOf(e)),
  ...(Object.keys(VIEWN) as View[]).flatMap(view =>
    posesFor(view).map(({ id }): NamedPose => [id, blank(view), preset(id, view)]),
  ),
]

/** The predefined exercises in the other view: from the front if they are drawn from the side, and the reverse. */
const fromOtherSide = preAll().flatMap(({ e }) => {
  const sheet = structuredClone(e)
  changeView(sheet, e.vista === 'lado' ? 'frente' : 'lado')
  return posesOf(sheet)
})

test.each([
  // The last number is how far any joint may move. When the hip moves a little, a straight knee moves farther, and the
  // magnet adds to that.
  ['no magnet', ready, noMagnet, 14],
  ['magnet', ready, magnet, 18],
  ['no magnet, from another side', fromOtherSide, noMagnet, 14],
])('no predefined posture leaps when a finger trembles on a joint (%s)', (_, postures, ctx, most) => {
  const leaps: string[] = []
  for (const [name, sheet, pose] of postures)
    for (const joint of SNAP_J)
      for (let turn = 0; turn < 360; turn += 45) {
        const touched = copyPose(pose)
        moveJoint(sheet, touched, joint, polar(pose[joint], 2, turn * DEGREE), ctx)
        const far = points(touched).find(([it, at]) => distance(at, pose[it]) > most)
        if (far) leaps.push(`${name}: ${joint} moves ${far[0]}`)
      }
  expect(leaps).toEqual([])
})

test('while a thigh points at the viewer, a slight drag of its knee does not throw the foot about', () => {
  const sheet = blank()
  sheet.frames.ini = preset('sentado', 'lado')
  changeView(sheet, 'frente')
  const pose = sheet.frames.ini as FullPose
  const foot = pose.pieD
  moveJoint(sheet, pose, 'rodillaD', polar(pose.rodillaD, 2, -Math.PI / 2), noMagnet)
  expect(distance(pose.pieD, foot)).toBeLessThan(14)
})

test('a squatting figure, seen from the front, stands up without moving its feet', () => {
  const sheet = blank()
  sheet.frames.ini = preset('sentadilla', 'lado')
  changeView(sheet, 'frente')
  const pose = sheet.frames.ini as FullPose
  const { cadera, pieD, pieI } = pose
  dragTo({ sheet, pose }, 'cadera', [cadera[0], cadera[1] - 30], noMagnet)
  expect([pose.pieD, pose.pieI]).toEqual([pieD, pieI])
  expect(pose.cadera[1]).toBeCloseTo(cadera[1] - 30)
})

test('a kneeling figure can sit back on its heels, but not sink through its knee', () => {
  const { e } = preAll().find(({ P }) => P.n === 'Flexor de cadera en rodilla')!
  const kneeling = () => ({ sheet: e, pose: copyPose(e.frames.ini) as FullPose })
  const { cadera, rodillaI, pieI } = kneeling().pose
  const down = kneeling()
  dragTo(down, 'cadera', [cadera[0], cadera[1] + 40], noMagnet)
  expect(distance(down.pose.cadera, cadera)).toBeLessThan(2)

  const back = kneeling()
  dragTo(back, 'cadera', [cadera[0] - 45, cadera[1] + 40], noMagnet)
  expect(back.pose.cadera[1]).toBeGreaterThan(cadera[1] + 15)
  expect(distance(back.pose.rodillaI, rodillaI)).toBeLessThan(5)
  expect(back.pose.pieI).toEqual(pieI)
})

test('a slowly turned joint is held at a round angle, and no other angle takes over meanwhile', () => {
  const { sheet } = standing()
  const pose = preset('colgado', 'lado')
  sheet.arcs = [
    { id: 'rodilla', g: 'rodilla', s: 'D', m: 'mp' },
    { id: 'vertical', g: 'rodilla', s: 'D', m: 'pv' },
  ]
  // The thigh lies 13° below level, so that the two angles reach round numbers at different moments.
  moveJoint(sheet, pose, 'rodillaD', polar(pose.caderaD, L.muslo, 13 * DEGREE), noMagnet)
  const knee = pose.rodillaD
  const held: string[] = []
  for (let finger = 15; finger <= 130; finger += 0.5) {
    moveJoint(sheet, pose, 'pieD', polar(knee, L.tibia, finger * DEGREE), magnet)
    const hold = drag.angHold
    if (!hold) continue
    const arc = sheet.arcs.find(({ id }) => id === hold.id)!
    expect(Math.abs(arcDegF(sheet, pose, arc)! - hold.degrees)).toBeLessThanOrEqual(0.2)
    held.push(`${hold.id} ${hold.degrees}`)
  }
  // A round number holds the joint while the finger turns by about 6°, without interruption.
  const pieces = held.filter((hold, i) => hold !== held[i - 1])
  expect(pieces.filter(hold => hold === 'rodilla 90')).toHaveLength(1)
  expect(held.filter(hold => hold === 'rodilla 90').length).toBeGreaterThanOrEqual(10)
})

test('while bones may stretch, a dragged elbow takes the hand along and the upper arm grows', () => {
  const it = standing()
  const forearm = [it.pose.manoD[0] - it.pose.codoD[0], it.pose.manoD[1] - it.pose.codoD[1]]
  moveJoint(it.sheet, it.pose, 'codoD', [280, 100], { ...noMagnet, free: true })
  const { codoD, manoD, hombroD } = it.pose
  expect(codoD).toEqual([280, 100])
  expect([manoD[0] - codoD[0], manoD[1] - codoD[1]]).toEqual(forearm.map(n => expect.closeTo(n)))
  expect(distance(hombroD, codoD)).toBeGreaterThan(80)
})

const box: FigureItem = { id: 'c', t: 'e_cajon', x: 300, y: 270, esc: true }

test('the whole figure steps onto a box and never sinks into the floor', () => {
  const it = standing()
  it.sheet.items = [box]
  const { cadera, pieD } = it.pose
  // The feet come 5 units too low. The magnet lifts them onto the top of the box, which is at y = 207.5.
  const onTop: Point = [300 - (pieD[0] - cadera[0]), 207.5 - 6 - (pieD[1] - cadera[1]) + 5]
  moveBody(it.sheet, it.pose, onTop, magnet)
  expect(Math.min(it.pose.pieD[1], it.pose.pieI[1])).toBeCloseTo(201.5)
  expect(drag.snapAt).toMatch(/^pie/)
  moveBody(it.sheet, it.pose, [200, 260], noMagnet)
  expect(Math.max(it.pose.pieD[1], it.pose.pieI[1])).toBeCloseTo(264)
})

test('joints do not snap to held or turned equipment; a hand on a fixed bar lies on its middle', () => {
  const { sheet } = standing()
  // The floor is always the first surface.
  const count = (...items: FigureItem[]) => surfaces({ ...sheet, items }).length
  const roller: FigureItem = { id: 'f', t: 'foam', x: 250, y: 270 }
  expect([count(), count(roller), count({ ...roller, r: 15 }), count({ ...roller, r: 360 })]).toEqual([
    1, 2, 1, 2,
  ])
  expect(count({ ...roller, att: 'manoD' })).toBe(1)

  const pose = preset('colgado', 'lado')
  const hanging = { sheet: { ...sheet, items: [{ ...box, t: 'e_dominadas', x: 200 }] }, pose }
  moveJoint(hanging.sheet, pose, 'manoD', [200, -14], { ...magnet, free: true })
  expect(pose.manoD).toEqual([200, -17.5])
  expect(nearSurf(surfaces(hanging.sheet), 'manoD', [200, -40], 30)).toBe(true)
  expect(nearSurf(surfaces(hanging.sheet), 'manoD', [200, 100], 30)).toBe(false)
})
