import { expect, test } from 'vitest'
import { entryOf } from '../engine/catalogue.ts'
import { U } from '../engine/equipment.ts'
import { toe } from '../engine/figure-svg.ts'
import { itemPos } from '../engine/holds.ts'
import { angBad } from '../engine/limits.ts'
import { movementOf } from '../engine/movement.ts'
import { angleFrom, DEGREE, distance, middle, type Point, wrap } from '../engine/points.ts'
import { mixAng, toAng } from '../engine/pose-blend.ts'
import type { FigureItem } from '../engine/sheet.ts'
import {
  FLOOR,
  type FullPose,
  type Hand,
  isHand,
  type Joint,
  points,
  SIDES,
  type Side,
} from '../engine/skeleton.ts'
import { groupsBy, searchCards } from './browse.ts'
import type { HandOrFoot, PoseSketch } from './exercises/exercise.ts'
import { mkPre, preAll } from './predefined.ts'

const cards = preAll()
const card = (name: string) => cards.find(({ P }) => P.n === name)!

test('there are 106 different exercises, each in a type and a zone; their cards are built once', () => {
  const counts = (axis: 't' | 'z') => groupsBy(axis, cards).map(({ label, cards }) => [label, cards.length])
  expect(counts('t')).toEqual([
    ['Movilidad', 12],
    ['Estiramientos', 13],
    ['Fuerza', 38],
    ['Potencia', 5],
    ['Pliometría', 14],
    ['Equilibrio', 24],
  ])
  expect(counts('z')).toEqual([
    ['Tren inferior', 62],
    ['Core', 14],
    ['Tren superior', 24],
    ['Cuerpo completo', 6],
  ])
  expect(new Set(cards.map(({ P }) => P.n)).size).toBe(106)
  expect(new Set(cards.map(({ svg }) => svg.text.replace(/pre-arrow-\d+/g, ''))).size).toBe(106)
  expect(preAll()).toBe(cards)
})

test.each([
  ['plancha', 8],
  ['hombro', 13],
  ['sentadilla bulgara', 1],
])('searching for "%s" finds %i exercises', (text, found) => {
  expect(searchCards(text, cards)).toHaveLength(found)
})

test('a card names the view, whether the exercise has a movement, and its equipment', () => {
  expect(card('Plancha').tag).toBe('De lado · postura fija')
  expect(card('Zancada con mancuernas').tag).toBe('De lado · con movimiento · Mancuerna')
  expect(card('Press de banca con mancuernas').tag).toBe('De lado · con movimiento · Banco · Mancuerna')
})

test('every sheet is a new one, with the annotations and the ground of its exercise', () => {
  const { P, e } = card('Sentadilla')
  const sheet = mkPre(P)
  expect([sheet.id, sheet.arcs[0]!.id]).not.toContain(e.id)
  expect(sheet).toMatchObject({
    nombre: 'Sentadilla',
    suelo: null,
    arcs: [{ g: 'rodilla', s: 'D', m: 'mp' }],
  })
  expect(sheet.frames.fin!.pieD![0]).toBeCloseTo(sheet.frames.ini.pieD![0])

  const plank = card('Plancha').e
  const [x, y] = plank.frames.ini.cadera
  expect(plank.texts).toMatchObject([{ s: '30-45 s', x: Math.round(x), y: Math.round(y) - 60 }])
  expect(card('Swing con kettlebell').e.trails).toEqual(['manoD'])
  expect(card('Saltos de vallas').e.suelo).toBe('gym')
})

test('both hands meet on the handle of a kettlebell seen from the front', () => {
  const { ini, fin } = card('Sentadilla sumo').e.frames
  for (const { manoD, manoI } of [ini, fin!] as FullPose[]) {
    expect(manoI[0] - manoD[0]).toBeCloseTo(10)
    expect(manoI[1]).toBeCloseTo(manoD[1])
  }
})

/** In every pose, no joint bends too far, hands reach what they hold, and the body is above the floor and in balance. */
test.each(cards.map(it => [it.P.n, it] as const))('%s: a body can take these poses', (_, { P, e }) => {
  const { ini, fin } = e.frames as { ini: FullPose; fin: FullPose | null }
  const sketched: [FullPose, PoseSketch][] = [[ini, P.i]]
  if (fin) sketched.push([fin, P.f!])

  for (const [pose, { keep = [], to = {} }] of sketched) {
    expect(angBad(e, pose)).toBe(false)
    if (e.vista === 'lado') for (const s of SIDES) expect(bentBack(pose, s), `elbow ${s}`).toBe(false)
    const soles = SIDES.map(s => [pose[`pie${s}`], toe(pose, s, e.vista, 1)!] as const)
    for (const [x, y] of [...points(pose).map(([, at]) => at), ...soles.map(([, tip]) => tip)])
      expect(y, `floor at ${x}`).toBeLessThanOrEqual(FLOOR)

    for (const item of e.items)
      for (const hand of handsOn(item)) {
        const grip = entryOf(item.t).rad ?? 6
        expect(distance(pose[hand], itemPos(item, pose)), `${hand} on ${item.t}`).toBeLessThan(grip + 2)
      }
    for (const end of keep) expect(distance(pose[end], ini[end]), `${end} stays`).toBeLessThan(2)
    for (const [end, spot] of Object.entries(to))
      expect(distance(pose[end as HandOrFoot], spot(pose)), `${end} reaches`).toBeLessThan(6)

    // A figure must be in balance if it stands on its feet alone, without large equipment that could hold it.
    if (e.suelo || !onFeetAlone(pose)) continue
    const xs = soles.flatMap(([ankle, tip]) => (grounded(ankle) ? [ankle[0], tip[0]] : []))
    expect(centreOfMassX(pose), 'balance').toBeGreaterThan(Math.min(...xs) - HEEL)
    expect(centreOfMassX(pose), 'balance').toBeLessThan(Math.max(...xs) + 2)
  }

  if (!fin) return
  // The start posture, moved to where the end pose is.
  const there = mixAng({ ...toAng(ini), root: fin.cadera }, toAng(ini), 0)
  const moved = points(there).map(([joint, at]) => distance(at, fin[joint]))
  expect(Math.max(...moved), 'the end is another posture').toBeGreaterThan(10)
})

const moving = cards.filter(({ e }) => e.frames.fin)

test.each(moving.map(({ P, e }) => [P.n, e] as const))('%s: a body can move like this', (_, e) => {
  const poseAt = movementOf(e)
  const boxes = e.items.flatMap(({ t, x, p }) =>
    t === 'cono' ? [[x, 4, 28]] : t === 'e_cajon' ? [[x, e.vista === 'lado' ? 35 : 30, p!.alt! * U]] : [],
  ) as [x: number, half: number, height: number][]
  for (let u = 0.05; u < 1; u += 0.05) {
    const pose = poseAt(u) as FullPose
    for (const [x, half, height] of boxes)
      for (const s of SIDES)
        for (const at of [pose[`pie${s}`], toe(pose, s, e.vista, 1)!])
          if (Math.abs(at[0] - x) < half)
            expect(at[1], 'through a box').toBeLessThan(FLOOR - height + LEANING)
    const lowest = Math.max(
      ...points(pose).map(([, [, y]]) => y),
      ...SIDES.map(s => toe(pose, s, e.vista, 1)![1]),
    )
    expect(lowest, 'floor').toBeLessThanOrEqual(FLOOR + SINKING)
    if (e.vista !== 'lado') continue
    for (const s of SIDES) {
      expect(bentBack(pose, s), `elbow ${s}`).toBe(false)
      const [hip, knee, foot] = [pose[`cadera${s}`], pose[`rodilla${s}`], pose[`pie${s}`]]
      const bend = wrap(angleFrom(knee, foot) - angleFrom(hip, knee)) / DEGREE
      expect(bend, `knee ${s}`).toBeGreaterThan(-10)
    }
  }
})

/** How far a foot may reach below the top of a box that it rests on, or of a cone that it touches. */
const LEANING = 5

/** During a movement limbs turn while the hip goes straight, so a foot may sink into the floor by this much. */
const SINKING = 12

/** Whether an elbow, seen from the side, bends backwards. Above 150° the arm is folded forwards, hand at the shoulder. */
function bentBack(pose: FullPose, side: Side): boolean {
  const [shoulder, elbow, hand] = [pose[`hombro${side}`], pose[`codo${side}`], pose[`mano${side}`]]
  const degrees = wrap(angleFrom(elbow, hand) - angleFrom(shoulder, elbow)) / DEGREE
  return degrees > 20 && degrees < 150
}

/** How far the heel reaches behind the ankle. */
const HEEL = 8

function handsOn({ att, two, t }: FigureItem): readonly Hand[] {
  if (two || (att === 'cuello' && t === 'barra')) return ['manoD', 'manoI']
  return att && isHand(att) ? [att] : []
}

const grounded = ([, y]: Point) => y > FLOOR - 14

function onFeetAlone(pose: FullPose): boolean {
  const others: Joint[] = ['cadera', 'cuello', 'manoD', 'manoI', 'codoD', 'codoI', 'rodillaD', 'rodillaI']
  return (grounded(pose.pieD) || grounded(pose.pieI)) && !others.some(joint => pose[joint][1] > FLOOR - 20)
}

/** The x of the body's centre of mass, from what its parts weigh. */
function centreOfMassX(pose: FullPose): number {
  const parts: [Joint, Joint, weight: number][] = [
    ['cadera', 'cuello', 0.5],
    ['cuello', 'cabeza', 0.08],
    ...SIDES.flatMap((s): [Joint, Joint, number][] => [
      [`hombro${s}`, `codo${s}`, 0.028],
      [`codo${s}`, `mano${s}`, 0.022],
      [`cadera${s}`, `rodilla${s}`, 0.1],
      [`rodilla${s}`, `pie${s}`, 0.06],
    ]),
  ]
  return parts.reduce((sum, [a, b, weight]) => sum + middle(pose[a], pose[b])[0] * weight, 0)
}
