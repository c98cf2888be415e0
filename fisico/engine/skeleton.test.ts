import { expect, test } from 'vitest'
import { toe } from './figure-svg.ts'
import type { Point } from './points.ts'
import { posesFor, preset } from './presets.ts'
import {
  build,
  copyPose,
  desc,
  FLOOR,
  type FullPose,
  JOINTS,
  mirrorPose,
  normPose,
  place,
  points,
  SIDES,
} from './skeleton.ts'

/** Rounded for comparing poses that were computed in different ways. */
function rounded(pose: object) {
  return Object.fromEntries(
    Object.entries(pose).map(([joint, [x, y]]) => [joint, [+x.toFixed(6), +y.toFixed(6)]]),
  )
}

test('an unknown preset gives the standing pose: on the floor, centred, shoulders on the neck', () => {
  const pose = preset('nadie', 'lado')
  expect(pose).toEqual(preset('pie', 'lado'))
  expect(Math.max(pose.pieD[1], pose.pieI[1])).toBeCloseTo(263)
  const xs = JOINTS.map(joint => pose[joint][0])
  expect(Math.min(...xs) + Math.max(...xs)).toBeCloseTo(400)
  expect([pose.hombroD, pose.hombroI]).toEqual([pose.cuello, pose.cuello])
  expect([pose.caderaD, pose.caderaI]).toEqual([pose.cadera, pose.cadera])
  expect(pose.hombroD).not.toBe(pose.cuello)
})

test.each(['lado', 'frente', 'espalda'] as const)('the hanging pose (%s) keeps feet off the floor', view => {
  const pose = preset('colgado', view)
  expect(pose.cadera[1]).toBe(150)
  expect(Math.max(pose.pieD[1], pose.pieI[1])).toBeLessThan(260)
})

test('from the side, no toes go through the floor, and on all fours hands and knees rest on it', () => {
  for (const { id } of posesFor('lado'))
    for (const s of SIDES) expect(toe(preset(id, 'lado'), s, 'lado', 1)![1], id).toBeLessThan(FLOOR + 1)
  const { manoD, manoI, rodillaD, rodillaI } = preset('cuadru', 'lado')
  for (const [, y] of [manoD, manoI, rodillaD, rodillaI]) expect(y).toBeGreaterThan(FLOOR - 7)
})

test('the back shows the front posture mirrored, with the joints "D" still on the left of the screen', () => {
  for (const { id, d } of posesFor('espalda')) {
    const front = build(d, false)
    expect(rounded(preset(id, 'espalda'))).toEqual(rounded(place(mirrorPose(front, true), id === 'colgado')))
    expect(preset(id, 'espalda').hombroD[0]).toBeLessThan(preset(id, 'espalda').hombroI[0])
  }
})

test('giving a pose standard bones leaves presets as they are and shortens a stretched arm', () => {
  for (const view of ['lado', 'frente'] as const)
    for (const { id } of posesFor(view))
      expect(rounded(normPose(preset(id, view), view === 'lado'))).toEqual(rounded(preset(id, view)))

  const pose: FullPose = preset('pie', 'lado')
  const stretched = copyPose(pose)
  stretched.codoD = [pose.hombroD[0] + 90, pose.hombroD[1]]
  stretched.manoD = stretched.codoD
  const norm = normPose(stretched, true)
  expect(norm.codoD).toEqual([pose.hombroD[0] + 38, pose.hombroD[1]])
  // A bone without length points to the right.
  expect(norm.manoD).toEqual([pose.hombroD[0] + 38 + 36, pose.hombroD[1]])
})

test('a hand without an elbow is lost when a pose gets standard bones, but not when it is mirrored', () => {
  const bare = { cadera: [200, 160] as Point, cuello: [200, 84] as Point, manoD: [210, 100] as Point }
  expect(points(place(normPose(bare, true))).map(([joint]) => joint)).not.toContain('manoD')
  expect(mirrorPose({ ...bare }, true)).toEqual({ cadera: [200, 160], cuello: [200, 84], manoI: [190, 100] })
})

test('all other joints hang on the hip, none on a hand', () => {
  expect(desc('cadera').sort()).toEqual(JOINTS.filter(joint => joint !== 'cadera').sort())
  expect(desc('cuello')).toEqual(['cabeza', 'hombroD', 'codoD', 'manoD', 'hombroI', 'codoI', 'manoI'])
  expect(desc('manoD')).toEqual([])
})
