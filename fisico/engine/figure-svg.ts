import { type Markup, svg } from '../../common/markup.ts'
import type { Colours } from './colours.ts'
import { distance, minus, type Point, plus } from './points.ts'
import { disc, line, oneDecimal } from './shapes.ts'
import type { Direction } from './sheet.ts'
import { type Joint, L, type Pose, SIDES, type Side, type View } from './skeleton.ts'

/** The mannequin. `hit` adds the zones that a finger touches. Bones with a missing end are left out. */
export function fig(pose: Pose, view: View, dir: Direction, colours: Colours, hit = false): Markup {
  const pen: Pen = { pose, view, dir, colours, details: !colours.ghost }
  const { ink } = colours
  const trunk = bone(pose.cadera, pose.cuello, ink, 11)
  const under = svg`${hit && touchZones(pose)}${pen.details && shadow(pose)}`
  if (view === 'lado') {
    const far = colours.fd ?? colours.far
    return svg`${under}${arm(pen, 'I', far)}${leg(pen, 'I', far)}${trunk}${leg(pen, 'D', ink)}${arm(pen, 'D', ink)}${head(pen)}`
  }
  return svg`${under}${leg(pen, 'D', ink)}${leg(pen, 'I', ink)}${trunk}${bone(pose.hombroD, pose.hombroI, ink, 9)}
${bone(pose.caderaD, pose.caderaI, ink, 9)}${arm(pen, 'D', ink)}${arm(pen, 'I', ink)}${head(pen)}`
}

/** The tip of a foot: from the side, forwards at a right angle to the shin; from the front or the back, outwards. */
export function toe(pose: Pose, side: Side, view: View, dir: Direction): Point | undefined {
  const [knee, foot] = [pose[`rodilla${side}`], pose[`pie${side}`]]
  if (!knee || !foot) return
  if (view !== 'lado') return plus(foot, [foot[0] < pose.cadera[0] ? -13 : 13, 4])
  const [x, y] = minus(foot, knee)
  const reach = (dir * TOE) / (distance(knee, foot) || 1)
  return plus(foot, [y * reach, -x * reach])
}

const TOE = 17
const HEAD = 14

interface Pen {
  pose: Pose
  view: View
  dir: Direction
  colours: Colours
  details: boolean
}

function bone(a: Point | undefined, b: Point | undefined, colour: string, width: number): Markup | undefined {
  return a && b && line(a, b, colour, width)
}

function arm({ pose, details, colours }: Pen, side: Side, colour: string) {
  const [shoulder, elbow] = [pose[`hombro${side}`], pose[`codo${side}`]]
  return [
    bone(shoulder, elbow, colour, 9),
    bone(elbow, pose[`mano${side}`], colour, 8.5),
    details && colour === colours.ink && tick(shoulder, elbow, colour),
  ]
}

function leg(pen: Pen, side: Side, colour: string) {
  const { pose, details, colours } = pen
  const [hip, knee, foot] = [pose[`cadera${side}`], pose[`rodilla${side}`], pose[`pie${side}`]]
  return [
    bone(hip, knee, colour, 9),
    bone(knee, foot, colour, 8.5),
    foot && sole(pen, side, foot, colour),
    details && colour === colours.ink && tick(hip, knee, colour),
  ]
}

function sole({ pose, view, dir }: Pen, side: Side, foot: Point, colour: string) {
  return bone(view === 'lado' ? foot : plus(foot, [0, 2]), toe(pose, side, view, dir), colour, 8.5)
}

/** A mark across the end of the upper bone shows where a nearly straight limb bends. */
function tick(from: Point | undefined, to: Point | undefined, colour: string): Markup | undefined {
  if (!from || !to) return
  const [x, y] = minus(to, from)
  const half = 5.5 / (distance(from, to) || 1)
  return line(plus(to, [-y * half, x * half]), plus(to, [y * half, -x * half]), colour, 2.2)
}

function head({ pose, view, dir, colours, details }: Pen): Markup | undefined {
  const { cabeza, cuello } = pose
  if (!cabeza) return
  const { ink, hd } = colours
  // A neck that points at the viewer looks short and flattens the face. A stretched one must not pull the face off the head.
  const length = Math.max(L.cabeza, distance(cuello, cabeza))
  const up: Point = [(cabeza[0] - cuello[0]) / length, (cabeza[1] - cuello[1]) / length]
  const forward: Point = view === 'lado' && dir === -1 ? [up[1], -up[0]] : [-up[1], up[0]]
  const at = (along: number, above: number): Point => [
    cabeza[0] + forward[0] * along + up[0] * above,
    cabeza[1] + forward[1] * along + up[1] * above,
  ]
  const face =
    view === 'lado'
      ? [disc(at(14.5, 0), 3.6, ink), disc(at(6, 3), 2.4, ink)]
      : view === 'frente' && [disc(at(-5.5, 2), 2.4, ink), disc(at(5.5, 2), 2.4, ink)]
  const fill = details && view === 'espalda' ? ink : (hd ?? 'none')
  return svg`${line(cuello, at(0, -HEAD), ink, 9)}${disc(cabeza, HEAD, fill, [ink, 4.5])}${details && face}`
}

const NEAR_FLOOR = 210
const SUPPORTS: readonly Joint[] = ['pieD', 'pieI', 'cadera', 'manoD', 'manoI', 'rodillaD', 'rodillaI']

/** The shadow lies under what is near the floor; under the feet when the whole figure is in the air. */
function shadow(pose: Pose): Markup | undefined {
  const known = SUPPORTS.flatMap(joint => (pose[joint] ? [pose[joint]] : []))
  const low = known.filter(([, y]) => y > NEAR_FLOOR)
  const xs = (low.length ? low : known.slice(0, 2)).map(([x]) => x)
  const [x0, x1] = [Math.min(...xs), Math.max(...xs)]
  const rx = Math.max(46, (x1 - x0) / 2 + 16)
  return svg`<ellipse cx="${oneDecimal((x0 + x1) / 2)}" cy="273" rx="${oneDecimal(rx)}" ry="${oneDecimal(Math.min(14, rx * 0.2))}" fill="#000" opacity=".09" pointer-events="none"/>`
}

function touchZones(pose: Pose) {
  const zone = (a: Joint, b: Joint) => bone(pose[a], pose[b], 'transparent', 30)
  return [
    ...SIDES.flatMap(s => [
      zone(`hombro${s}`, `codo${s}`),
      zone(`codo${s}`, `mano${s}`),
      zone(`cadera${s}`, `rodilla${s}`),
      zone(`rodilla${s}`, `pie${s}`),
    ]),
    zone('cadera', 'cuello'),
    pose.cabeza && disc(pose.cabeza, 26, 'transparent'),
  ]
}
