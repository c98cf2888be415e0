import { expect, test } from 'vitest'
import { movementOf } from './movement.ts'
import { phase } from './player.ts'
import { mixAng, toAng } from './pose-blend.ts'
import { preset } from './presets.ts'
import { blank } from './sheet.ts'
import { copyPose, FLOOR, type FullPose, shift } from './skeleton.ts'
import { changeView } from './views.ts'

test('a bone turns the shorter way round, and a stretched one changes its length evenly', () => {
  const posed = (degrees: number, length: number) => {
    const pose = structuredClone(blank().frames.ini) as FullPose
    const [x, y] = pose.codoD
    const angle = (degrees * Math.PI) / 180
    pose.manoD = [x + length * Math.cos(angle), y + length * Math.sin(angle)]
    return pose
  }
  const half = mixAng(toAng(posed(170, 30)), toAng(posed(-170, 50)), 0.5)
  expect(half.manoD![0] - half.codoD![0]).toBeCloseTo(-40)
  expect(half.manoD![1]).toBeCloseTo(half.codoD![1])
})

test('seen from the front, a knee that is drawn up and a heel that is pulled to the hip do not swing aside', () => {
  const sheet = blank()
  const end = structuredClone(sheet.frames.ini) as FullPose
  const { caderaD: hip } = end
  end.rodillaD = [hip[0] + 50, hip[1] - 20]
  end.pieD = [hip[0] + 50, hip[1] + 34]
  end.pieI = [end.rodillaI[0], end.rodillaI[1] - 54]
  sheet.frames.fin = end
  changeView(sheet, 'frente')
  const half = movementOf(sheet)(0.5) as FullPose
  expect(Math.abs(half.rodillaD[0] - half.caderaD[0])).toBeLessThan(10)
  expect(Math.abs(half.pieI[0] - half.rodillaI[0])).toBeLessThan(1)
})

test.each(['pie', 'zancada'])('feet that move past a cone stay on the floor: %s', posture => {
  const sheet = blank()
  const ini = preset(posture, 'lado')
  const fin = copyPose(ini)
  shift(fin, [160, 0])
  sheet.frames = { ini, fin }
  sheet.items = [{ id: 'cone', t: 'cono', x: ini.pieD[0] + 20, y: FLOOR }]
  const half = movementOf(sheet)(0.5) as FullPose
  expect([half.pieD[1], half.pieI[1]]).toEqual([expect.closeTo(ini.pieD[1]), expect.closeTo(ini.pieI[1])])
})

test.each([
  [0, 0],
  [650, 0.5],
  [1300, 1],
  [1950, 0.5],
  [2600, 0],
])('after %i ms the movement is at %f', (elapsed, u) => expect(phase(elapsed)).toBeCloseTo(u))
