import { clamp } from '../../common/clamp.ts'
import { type Markup, svg } from '../../common/markup.ts'
import { ANG_OK, aPoints, arcTurn } from './angles.ts'
import { CAT, V } from './catalogue.ts'
import { type Colours, FIXED, GREEN, PAGE } from './colours.ts'
import { itemPos } from './holds.ts'
import type { Look } from './look.ts'
import { movementOf } from './movement.ts'
import { angleFrom, DEGREE, distance, type Point, polar } from './points.ts'
import { d, disc, line, oneDecimal, stroke } from './shapes.ts'
import type { FigureArc, FigureSheet, FigureText } from './sheet.ts'
import { FLOOR, type Joint, ORDER, PAR, type Pose } from './skeleton.ts'

/** Trails, measured angles and texts: the last layer of a sheet's picture. */
export function extrasSvg(sheet: FigureSheet, pose: Pose, colours: Colours, look: Look | null): Markup {
  return svg`${trailsSvg(sheet, look)}${arcsSvg(sheet, pose, colours, look)}${sheet.texts.map(text => textSvg(text, colours, look))}`
}

const BLUE = '#2f7fd8'
const STEPS = 16

/** The poses on the way from the start to the end, as the animation shows them. */
export function trailPoses(sheet: FigureSheet): Pose[] {
  if (!sheet.frames.fin) return []
  const poseAt = movementOf(sheet)
  return Array.from({ length: STEPS + 1 }, (_, i) => poseAt(i / STEPS))
}

function trailsSvg(sheet: FigureSheet, look: Look | null): Markup[] {
  const poses = sheet.trails.length ? trailPoses(sheet) : []
  return sheet.trails.flatMap(joint => {
    const points = poses.flatMap(pose => (pose[joint] ? [pose[joint]] : []))
    if (!points.length || points.length < poses.length) return []
    const path = `M${points.map(([x, y]) => d`${x} ${y}`).join('L')}`
    return [
      svg`${stroke(path, BLUE, 3, svg` stroke-dasharray="7 6" pointer-events="none"`)}
${disc(points[0]!, 4, BLUE)}${disc(points.at(-1)!, 4, BLUE)}${look && stroke(path, 'transparent', 20, svg` data-tr="${joint}"`)}`,
    ]
  })
}

const RADIUS = 24

function arcsSvg(sheet: FigureSheet, pose: Pose, colours: Colours, look: Look | null): Markup[] {
  if (!sheet.arcs.length) return []
  const body = segsOf(pose)
  const grey = look?.grey ? segsOf(look.grey) : []
  const boxes: LabelBox[] = [
    ...sheet.texts.map((text): LabelBox => [text.x, text.y, textWidth(text), 30]),
    ...itemBoxes(sheet, pose),
  ]
  return sheet.arcs.flatMap(arc => {
    const points = aPoints(sheet, pose, arc)
    if (!points) return []
    const turn = arcTurn(points)
    const label = labelPos(points.J, angleFrom(points.J, points.A) + turn / 2, body, grey, boxes)
    boxes.push([label[0], label[1] - 5, 56, 28])
    return [arcSvg(arc, points, turn, label, colours, look)]
  })
}

function arcSvg(
  arc: FigureArc,
  { J, A, C, refA, refC }: NonNullable<ReturnType<typeof aPoints>>,
  turn: number,
  label: Point,
  colours: Colours,
  look: Look | null,
): Markup {
  const [from, to] = [polar(J, RADIUS, angleFrom(J, A)), polar(J, RADIUS, angleFrom(J, C))]
  const sector = d`M${from[0]} ${from[1]}A${RADIUS} ${RADIUS} 0 0 ${turn > 0 ? 1 : 0} ${to[0]} ${to[1]}`
  const ends: [Point, boolean][] = [
    [A, refA],
    [C, refC],
  ]
  const chosen = look?.sel?.t === 'g' && look.sel.id === arc.id
  // While the mannequin is selected, its joints can be dragged, so an angle drawn on a joint must not catch the press.
  const target = look && look.sel?.t !== 'fig' && svg` data-arc="${arc.id}"`
  return svg`${chosen && ends.map(([end, reference]) => !reference && line(J, end, GREEN, 11, svg` stroke-opacity=".45"`))}
${ends.map(([end, reference]) => reference && line(J, end, GREEN, 2.5, svg` stroke-dasharray="6 5"`))}
<path d="${sector}" fill="${GREEN}" fill-opacity=".14" stroke="${GREEN}" stroke-width="3" stroke-linecap="round"${target || svg` pointer-events="none"`}/>
${target && svg`<circle cx="${oneDecimal(J[0])}" cy="${oneDecimal(J[1])}" r="13" fill="transparent"${target}/>`}
${degreesSvg(Math.round(Math.abs(turn) / DEGREE), label, colours, look && svg` data-arc="${arc.id}"`)}`
}

function degreesSvg(degrees: number, [x, y]: Point, colours: Colours, target: Markup | null): Markup {
  const lit = ANG_OK.includes(degrees)
  const half = (String(degrees).length + 1) * 5.6 + 8
  const pill =
    lit &&
    svg`<rect x="${oneDecimal(x - half)}" y="${oneDecimal(y - 20)}" width="${oneDecimal(2 * half)}" height="28" rx="14" fill="${GREEN}" fill-opacity=".2" stroke="${GREEN}" stroke-opacity=".55" stroke-width="1.5"/>`
  const halo =
    !lit &&
    svg` stroke="${colours === FIXED ? '#ffffff' : PAGE.bg}" stroke-width="4" stroke-linejoin="round" paint-order="stroke"`
  return svg`<g${target}>${pill}<text x="${oneDecimal(x)}" y="${oneDecimal(y)}" text-anchor="middle" font-size="${lit ? 17 : 16}" font-weight="800" fill="${GREEN}"${halo}>${degrees}°</text></g>`
}

function textWidth({ s }: FigureText): number {
  return Math.max(36, 16 + 9.5 * s.length)
}

function textSvg(text: FigureText, colours: Colours, look: Look | null): Markup | undefined {
  if (look?.editing === text.id) return
  const width = textWidth(text)
  const edge =
    look?.sel?.t === 't' && look.sel.id === text.id
      ? svg`stroke="${colours.A}" stroke-width="2.5"`
      : svg`stroke="#dcd7cf" stroke-width="1.5"`
  return svg`<g${look && svg` data-t="${text.id}"`}><rect x="${oneDecimal(text.x - width / 2)}" y="${oneDecimal(text.y - 15)}" width="${oneDecimal(width)}" height="30" rx="7" fill="#ffffff" ${edge}/>
<text x="${oneDecimal(text.x)}" y="${oneDecimal(text.y + 5.5)}" text-anchor="middle" font-size="16" font-weight="700" fill="#1D1D1F">${text.s}</text></g>`
}

type Segment = readonly [Point, Point]
/** A box around its middle, which is at `x` and `y`. */
type LabelBox = readonly [x: number, y: number, width: number, height: number]

/** The bones of a pose. */
function segsOf(pose: Pose): Segment[] {
  return ORDER.flatMap(joint => {
    const [from, to] = [pose[PAR[joint] as Joint], pose[joint]]
    return from && to ? [[from, to] as const] : []
  })
}

/** The distance from a point to a segment. */
function dSeg(x: number, y: number, a: Point, b: Point): number {
  const [dx, dy] = [b[0] - a[0], b[1] - a[1]]
  const length = dx * dx + dy * dy
  const t = length ? clamp(((x - a[0]) * dx + (y - a[1]) * dy) / length, 0, 1) : 0
  return distance([x, y], [a[0] + t * dx, a[1] + t * dy])
}

const TURNS = [0, 0.4, -0.4, 0.8, -0.8, 1.2, -1.2, 1.7, -1.7, 2.3, -2.3, Math.PI]
const REACHES = [40, 50, 62, 78]
/** More room than this around a label makes it no better. */
const CLEAR = 9

/** The baseline of a degree label: near the angle's middle, clear of body, equipment and other labels. */
export function labelPos(
  vertex: Point,
  bisector: number,
  body: readonly Segment[],
  grey: readonly Segment[],
  boxes: readonly LabelBox[],
): Point {
  let best: Point = vertex
  let highest = Number.NEGATIVE_INFINITY
  for (const turn of TURNS)
    for (const reach of REACHES) {
      // Places near the joint, in the middle of the angle, are preferred: others need more room around them.
      const cost = 3 * Math.abs(turn) + 0.45 * (reach - 40)
      // Even with enough room around it, this place couldn't beat the best one so far.
      if (CLEAR - cost <= highest) continue
      const [x, below] = polar(vertex, reach, bisector + turn)
      const y = below - 5
      let clear = Math.min(CLEAR, FLOOR - 14 - y)
      for (const [a, b] of body) clear = Math.min(clear, dSeg(x, y, a, b) - 8)
      // Labels may come a little nearer to the grey pose.
      for (const [a, b] of grey) clear = Math.min(clear, (dSeg(x, y, a, b) - 8) * 1.4)
      for (const box of boxes) clear = Math.min(clear, fromBox(x, y, box) - 12)
      if (clear - cost > highest) [highest, best] = [clear - cost, [x, below]]
    }
  return best
}

function fromBox(x: number, y: number, [cx, cy, w, h]: LabelBox): number {
  return Math.hypot(Math.max(0, Math.abs(x - cx) - w / 2), Math.max(0, Math.abs(y - cy) - h / 2))
}

/**
 * The boxes of equipment that labels keep clear of. Scenes, such as a bench, have none, nor has what stands on the floor or
 * is painted behind the mannequin.
 */
export function itemBoxes(sheet: FigureSheet, pose: Pose): LabelBox[] {
  return sheet.items.flatMap(item => {
    const entry = CAT.get(item.t)
    const tile = V(item.t, sheet.vista).vb
    if (!entry || entry.esc || entry.back || entry.floor || !tile) return []
    const [, , width = 0, height = 0] = tile.split(' ').map(Number)
    const [w, h] = [width * (item.s ?? 1), height * (item.s ?? 1)]
    const turn = (item.r ?? 0) * DEGREE
    const [cos, sin] = [Math.abs(Math.cos(turn)), Math.abs(Math.sin(turn))]
    const [x, y] = itemPos(item, pose)
    return [[x, y, cos * w + sin * h, sin * w + cos * h] as const]
  })
}
