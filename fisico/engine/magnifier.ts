import './magnifier.css'
import { clamp } from '../../common/clamp.ts'
import { svg } from '../../common/markup.ts'
import { holdersOf } from './catalogue.ts'
import type { FigureDrag } from './drag.ts'
import { distance, type Point } from './points.ts'
import { type Joint, KIDS, PAR, type Pose, stemOf } from './skeleton.ts'
import { PHOTO, pixelsPerUnit, stage } from './stage.ts'
import { editor, poseOf } from './state.ts'
import { nearSurf, SNAP_J, surfaces } from './surfaces.ts'

/** A finger hides what it drags: a corner of the stage shows the spot enlarged. A mouse hides nothing. */
export function watchFinger(): void {
  const { svg } = stage!
  svg.addEventListener('pointermove', lupaTick)
  svg.addEventListener('pointerup', lupaHide)
  svg.addEventListener('pointercancel', lupaHide)
}

/** Sizes in pixels. A joint's angle needs more room, for both its bones, and shows after `wait` milliseconds. */
const SPOT = { w: 132, h: 92, zoom: 2 }
const ANGLE = { w: 170, h: 128, wait: 180 }
/** The magnifier shows a joint or an item that is nearer than this to what could catch or hold it. */
const NEAR = 60
const MARGIN = 8
/** The room that the magnifier leaves around the finger. */
const FINGER = 70

interface Lens {
  w: number
  h: number
  zoom: number
  centre: Point
  cross: Point
}

type Corner = 'tl' | 'tr' | 'bl' | 'br'

let glass: { element: HTMLElement; corner: Corner | null } | null = null
/** The joint drag in progress, and when it began to move. */
let began: { drag: FigureDrag; at: number } | null = null

function lupaTick(event: PointerEvent): void {
  const { drag } = editor
  const lens = event.pointerType !== 'mouse' && drag?.moved ? lensFor(drag) : null
  if (lens) show(lens, event)
  else lupaHide()
}

function lupaHide(): void {
  glass?.element.remove()
  glass = null
}

/** What to enlarge: an item near a joint that can hold it, a joint near a surface that catches it, or a joint's angle. */
function lensFor(drag: FigureDrag): Lens | null {
  const { ex, magnet, frame } = editor
  const pose = poseOf(frame)
  const scale = pixelsPerUnit()
  const near = NEAR / scale
  const spot = (at: Point): Lens => ({ ...SPOT, centre: at, cross: at })

  if (drag.k === 'i') {
    const item = ex.items.find(({ id }) => id === drag.id)
    if (!magnet || !item || item.att) return null
    const at: Point = [item.x, item.y]
    const hangs = holdersOf(item.t).some(joint => pose[joint] && distance(pose[joint], at) <= near)
    return hangs ? spot(at) : null
  }
  if (drag.k !== 'j' && drag.k !== 'ij') return null
  const joint = drag.j!
  const at = pose[joint]
  if (!at) return null
  if (drag.k === 'j' && began?.drag !== drag) began = { drag, at: performance.now() }
  if (magnet && SNAP_J.includes(joint) && nearSurf(surfaces(ex), joint, at, near)) return spot(at)
  const waited = drag.k === 'j' && performance.now() - began!.at >= ANGLE.wait
  return waited && joint !== 'cadera' ? angleLens(pose, joint, at, scale) : null
}

/** Shows the bent joint in the middle, with both its bones in sight. */
function angleLens(pose: Pose, joint: Joint, cross: Point, scale: number): Lens {
  const parent = PAR[joint as keyof typeof PAR]
  const vertex = ['mano', 'pie'].includes(stemOf(joint)) ? parent : joint
  const centre = pose[vertex] ?? cross
  const ends = [PAR[vertex as keyof typeof PAR], ...KIDS.get(vertex)!]
  const far = Math.max(1, ...ends.map(end => (pose[end] ? distance(centre, pose[end]) * scale : 0)))
  return { w: ANGLE.w, h: ANGLE.h, zoom: clamp((0.4 * ANGLE.h) / far, 0.6, 1.8), centre, cross }
}

function show({ w, h, zoom, centre, cross }: Lens, event: PointerEvent): void {
  glass ??= { element: newGlass(), corner: null }
  const { element } = glass
  const box = stage!.box.getBoundingClientRect()
  const finger: Point = [event.clientX - box.left, event.clientY - box.top]
  const corners = cornersOf(box, w, h)
  glass.corner = freeCorner(corners, glass.corner, finger, w, h)
  const [left, top] = corners[glass.corner]
  Object.assign(element.style, { width: `${w}px`, height: `${h}px`, left: `${left}px`, top: `${top}px` })

  const unit = 1 / (zoom * pixelsPerUnit())
  const picture = element.firstElementChild!
  picture.setAttribute(
    'viewBox',
    [centre[0] - (w * unit) / 2, centre[1] - (h * unit) / 2, w * unit, h * unit].join(' '),
  )
  const arms = picture.lastElementChild!
  arms.setAttribute('transform', `translate(${cross.join(' ')}) scale(${unit})`)
}

/**
 * The magnifier refers to the stage's own pieces instead of copying them, so every repaint shows at once. Each has a
 * `use` of its own, since the browser builds a `use` anew as a whole whenever something in it changes.
 */
function newGlass(): HTMLElement {
  const pieces = [PHOTO, ...[...stage!.picture.children].map(piece => piece.id)]
  const element = document.createElement('div')
  element.className = 'magnifier'
  element.setAttribute('aria-hidden', 'true')
  element.innerHTML =
    svg`<svg preserveAspectRatio="xMidYMid slice">${pieces.map(id => svg`<use href="#${id}"/>`)}<path d="M-9 0H9M0 -9V9" stroke="var(--acc)" stroke-width="2.34"/></svg>`.text
  stage!.box.append(element)
  return element
}

function cornersOf({ width, height }: DOMRect, w: number, h: number): Record<Corner, Point> {
  const [right, bottom] = [width - w - MARGIN, height - h - MARGIN]
  return { tl: [MARGIN, MARGIN], tr: [right, MARGIN], bl: [MARGIN, bottom], br: [right, bottom] }
}

/** The magnifier's corner: the current one while the finger keeps away from it, else the first free or the farthest. */
function freeCorner(
  corners: Record<Corner, Point>,
  current: Corner | null,
  [x, y]: Point,
  w: number,
  h: number,
): Corner {
  const free = (corner: Corner) => {
    const [left, top] = corners[corner]
    return x < left - FINGER || x > left + w + FINGER || y < top - FINGER || y > top + h + FINGER
  }
  const away = (corner: Corner) => distance([x, y], [corners[corner][0] + w / 2, corners[corner][1] + h / 2])
  const all = Object.keys(corners) as Corner[]
  if (current && free(current)) return current
  return all.find(free) ?? all.reduce((best, corner) => (away(corner) > away(best) ? corner : best))
}
