import { expect, test } from 'vitest'
import { aPoints, arcDegF, litArcs } from './angles.ts'
import { extrasSvg, itemBoxes, labelPos, trailPoses } from './annotations-svg.ts'
import { FIXED, PAGE } from './colours.ts'
import { distance, type Point } from './points.ts'
import { preset } from './presets.ts'
import { blank, type FigureArc, type FigureSheet } from './sheet.ts'
import { FLOOR, type FullPose } from './skeleton.ts'

const arc = (g: FigureArc['g'], m = '', s: FigureArc['s'] = 'D'): FigureArc => ({
  id: `${g}${s}${m}`,
  g,
  s,
  m,
})
const paint = (sheet: FigureSheet, look: Parameters<typeof extrasSvg>[3] = null) =>
  extrasSvg(sheet, sheet.frames.ini, PAGE, look).text

test("a joint's trail from the start to the end pose is curved, as the limbs turn", () => {
  const sheet = blank()
  sheet.trails = ['manoD']
  expect(paint(sheet)).toBe('')
  sheet.frames.fin = preset('sentadilla', 'lado')
  const way = trailPoses(sheet).map(pose => pose.manoD!)
  for (const point of [
    [224.2, 158.7],
    [242.7, 156.8],
    [253.3, 149],
  ] as Point[])
    expect(Math.min(...way.map(at => distance(at, point)))).toBeLessThan(0.2)
  expect(paint(sheet, { sel: null })).toContain('data-tr="manoD"')
  expect(paint(sheet)).not.toContain('data-')
  delete sheet.frames.fin.manoD
  expect(paint(sheet)).toBe('')
})

test('how angles are measured depends on the pose and on the view', () => {
  const sheet = blank()
  const pose = sheet.frames.ini as FullPose
  Object.assign(pose, { cadera: [200, 160], caderaD: [200, 160], rodillaD: [200, 214], pieD: [200, 263] })
  // A straight knee is a round angle, so it is highlighted.
  expect(arcDegF(sheet, pose, arc('rodilla'))).toBeCloseTo(180)
  sheet.arcs = [arc('rodilla'), arc('codo')]
  expect(litArcs(sheet, pose)).toEqual(['rodillaD'])
  // Between trunk and floor (`ts`), the angle opens to the side to which the trunk leans.
  pose.cuello = [150, 100]
  expect(aPoints(sheet, pose, arc('cadera', 'ts'))!.C).toEqual([130, 160])
  // Other views lack `ts`, and measure the leg against the vertical (`pv`) instead.
  expect(aPoints({ ...sheet, vista: 'espalda' }, pose, arc('cadera', 'ts'))!.md[0]).toBe('pv')
  // A damaged pose may lack the joint.
  expect(aPoints(sheet, { cadera: [0, 0], cuello: [0, -76] }, arc('codo'))).toBeNull()
})

test('labels of angles keep apart and above the floor, even on one joint', () => {
  const sheet = blank()
  sheet.arcs = [arc('hombro'), arc('hombro', '', 'I'), arc('rodilla'), arc('rodilla', 'pv'), arc('cadera')]
  const labels = [...paint(sheet).matchAll(/<text x="([\d.]+)" y="([\d.]+)"/g)].map(
    ([, x, y]): Point => [Number(x), Number(y)],
  )
  expect(labels).toHaveLength(5)
  for (const [i, [x, y]] of labels.entries()) {
    expect(y).toBeLessThan(FLOOR)
    for (const other of labels.slice(i + 1))
      expect(Math.abs(x - other[0]) >= 28 || Math.abs(y - other[1]) >= 14).toBe(true)
  }
})

test("a label goes to the angle's middle unless something is there", () => {
  expect(labelPos([200, 100], 0, [], [], [])).toEqual([240, 100])
  const blocked = labelPos([200, 100], 0, [], [], [[240, 95, 60, 30]])
  expect(blocked[0] < 210 || Math.abs(blocked[1] - 100) > 15).toBe(true)
})

test('while the mannequin is selected, an angle takes presses only on its label, not over the joints', () => {
  const sheet = blank()
  sheet.arcs = [arc('rodilla')]
  const targets = (look: Parameters<typeof extrasSvg>[3]) => paint(sheet, look).match(/data-arc/g)?.length
  expect([targets({ sel: null }), targets({ sel: { t: 'fig' } }), targets(null)]).toEqual([3, 1, undefined])
})

test('texts are escaped, get boxes that fit their length, and are left out while they are edited', () => {
  const sheet = blank()
  sheet.texts = [
    { id: 'a', s: '<b>"Baja"&</b>', x: 200, y: 50 },
    { id: 'b', s: 'x'.repeat(32), x: 200, y: 90 },
  ]
  const markup = extrasSvg(sheet, sheet.frames.ini, FIXED, null).text
  expect(markup).toContain('&lt;b&gt;&quot;Baja&quot;&amp;&lt;/b&gt;')
  expect(markup).toContain('width="320"')
  expect(paint(sheet, { sel: null, editing: 'a' })).not.toContain('Baja')
})

test('labels keep clear of turned equipment, but not of cones, nor of scenes such as a box', () => {
  const sheet = blank('frente')
  sheet.items = [
    { id: 'a', t: 'barra', x: 100, y: 50, r: 90 },
    { id: 'b', t: 'cono', x: 100, y: 270 },
    { id: 'c', t: 'e_cajon', x: 100, y: 270 },
    // A kind that the catalogue lacks, though every object has a property of that name.
    { id: 'd', t: 'constructor', x: 0, y: 0 },
  ]
  expect(itemBoxes(sheet, sheet.frames.ini)).toEqual([[100, 50, expect.closeTo(60), expect.closeTo(180)]])
})
