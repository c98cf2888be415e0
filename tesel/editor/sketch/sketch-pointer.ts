import { svg } from '../../../common/markup.ts'
import { boardContext, viewUnit } from '../../model/context.ts'
import { resolveColor } from '../../model/item-colours.ts'
import { circlePathD, polylinePathD } from '../../model/path-data.ts'
import { lerpPoint, pointDistance, round2 } from '../../model/points.ts'
import { encodePoints, rectCorners, simplifyPolyline, smoothPoints } from '../../model/polyline.ts'
import { makeId } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { SKETCH_WIDTHS, sketchStrokeWidth, strokePathD } from '../../model/sketch.ts'
import { addTrailPoint } from '../../model/trail.ts'
import type { Point, SketchStroke } from '../../model/types.ts'
import { bumpRev, showToast } from '../../model/ui-store.ts'
import { tapSlack } from '../canvas/gesture.ts'
import { paintLayer } from '../canvas/stage-layers.ts'
import { toFieldPoint } from '../canvas/viewport.ts'
import { inputBox } from '../dialogs/boxes.ts'
import { enclosedArea } from '../fill/fill-area.ts'
import { eraseStrokes, sketchTextSize } from './erase.ts'
import { editorTheme } from './sketch-layer.ts'
import type { SketchToolKey } from './sketch-settings.ts'
import { addSketchStroke, commitSketchStrokes, setSketchStrokes, sketchStrokes } from './sketch-strokes.ts'

/** The stroke under the finger, from press to release. */
interface LiveStroke {
  tool: SketchToolKey
  points: Point[]
  start: Point
  startTime: number
  clientX: number
  clientY: number
  moved: boolean
  /** The strokes as they were before the eraser touched them: undo brings these back. */
  before?: SketchStroke[]
}

let live: LiveStroke | null = null

/** A longer stroke is continued as a new one, so that painting the current one stays quick. */
const MOST_POINTS = 2000
/** In screen pixels. */
const SHORTEST_SHAPE = 6

export function sketchPointerDown(event: PointerEvent): void {
  if (event.button !== 0) return
  const point = toFieldPoint(event)
  const { clientX, clientY } = event
  const tool = session.lapiz.herr
  live = { tool, points: [point], start: point, startTime: Date.now(), clientX, clientY, moved: false }
  session.lapiz.activo = true
  if (tool === 'goma') {
    live.before = sketchStrokes()
    erase(point, point)
  }
  preview(point)
}

export function sketchPointerMove(event: PointerEvent): void {
  const at = toFieldPoint(event)
  if (!live) {
    if (session.lapiz.herr === 'goma' && event.pointerType === 'mouse') preview(at)
    return
  }
  if (Math.hypot(event.clientX - live.clientX, event.clientY - live.clientY) > tapSlack()) live.moved = true
  // Browsers report several moves in one event: with all of them, the line is smoother.
  const between = event.getCoalescedEvents?.() ?? []
  for (const point of between.length > 1 ? between.map(toFieldPoint) : [at]) extend(live, point)
  preview(at)
}

export function sketchPointerUp(event: PointerEvent): void {
  if (!live) return
  const at = toFieldPoint(event)
  const { tool, points, start } = live
  if (isFreehand(tool)) {
    addTrailPoint(points, at, boardContext.ppu())
    finishPenStroke(live)
  } else if (tool === 'goma') finishErasing(live)
  else if (isShape(tool)) addShape(tool, start, points.at(-1)!)
  letGo()
  if (tool === 'goma') preview(at)
  if (tool === 'tx') void editSketchText(start)
  if (tool === 'fl') fillArea(start)
}

/**
 * Ends the stroke when another gesture takes over, or the mode ends. What was drawn or erased stays only if it was clearly
 * meant.
 */
export function endSketchStroke(): void {
  if (!live) return
  const isMeant = live.moved && Date.now() - live.startTime >= 250
  if (isMeant && isFreehand(live.tool)) finishPenStroke(live)
  if (isMeant) finishErasing(live)
  else if (live.before) setSketchStrokes(live.before)
  letGo()
}

/**
 * Like `endSketchStroke`, but shapes stay, too, and so does what was erased: for a finger that the system has taken away, and
 * for undo, which then takes back this stroke and not the one before.
 */
export function cutSketchStroke(): void {
  if (!live) return
  if (live.moved && isShape(live.tool)) addShape(live.tool, live.start, live.points.at(-1)!)
  finishErasing(live)
  endSketchStroke()
}

/** Writes a text at a point, or changes the one that stands there. */
async function editSketchText(point: Point): Promise<void> {
  const old = textAt(point)
  const isStillOn = sameSketch()
  const answer = await inputBox(old ? 'Editar texto' : 'Texto', old?.s ?? '', 'Aceptar', '')
  if (typeof answer !== 'string' || !isStillOn()) return
  const s = [...answer].slice(0, 60).join('')
  const { color: c, grosor: w } = session.lapiz
  if (!old) {
    if (s) addSketchStroke({ id: makeId(), t: 'tx', c, w, x: round2(point.x), y: round2(point.y), s })
    return
  }
  // Changes the present strokes: others may have been added or deleted while the question was open.
  commitSketchStrokes(
    sketchStrokes().flatMap(stroke => (stroke.id !== old.id ? stroke : s ? { ...stroke, s } : [])),
  )
}

/** Fills the area that strokes enclose around a point. */
function fillArea(point: Point): void {
  const answer = enclosedArea(sketchStrokes(), point, viewUnit())
  if (answer === 'open') showToast('Esa zona no está cerrada')
  else if (answer === 'stroke') showToast('Toca dentro de una zona, no sobre una línea')
  else addSketchStroke({ id: makeId(), t: 'fl', c: session.lapiz.color, o: 0.45, d: answer.d })
}

function extend(stroke: LiveStroke, point: Point): void {
  if (stroke.tool === 'goma') {
    erase(stroke.points[0]!, point)
    stroke.points = [point]
  } else if (!isFreehand(stroke.tool)) stroke.points = [stroke.start, point]
  else {
    addTrailPoint(stroke.points, point, boardContext.ppu())
    if (stroke.points.length <= MOST_POINTS) return
    finishPenStroke(stroke)
    stroke.points = stroke.points.slice(-1)
    stroke.startTime = Date.now()
    stroke.moved = true
  }
}

function finishPenStroke({ tool, points }: LiveStroke): void {
  const { color: c, grosor: w, alfa: o } = session.lapiz
  const path =
    points.length > 3 ? simplifyPolyline(smoothPoints(points, 1), 0.6 / boardContext.ppu()) : points
  const shared = { id: makeId(), c, w, p: encodePoints(path) }
  addSketchStroke(tool === 'mk' ? { ...shared, t: 'mk', o } : { ...shared, t: 'pen' })
}

function addShape(tool: Shape, from: Point, to: Point): void {
  if (pointDistance(from, to) * boardContext.ppu() < SHORTEST_SHAPE) return
  const { color: c, grosor: w } = session.lapiz
  const shared = { id: makeId(), c, w, p: encodePoints([from, to]) }
  addSketchStroke(tool === 'ar' ? { ...shared, t: 'ln', h: 1 } : { ...shared, t: tool })
}

/** Erases all the way between two points: a quick finger is reported only every few pixels. */
function erase(from: Point, to: Point): void {
  const strokes = sketchStrokes()
  const radius = eraserRadius()
  const steps = Math.ceil(pointDistance(from, to) / radius) || 1
  let left = strokes
  for (let step = 1; step <= steps; step++)
    left = eraseStrokes(left, lerpPoint(from, to, step / steps), radius, viewUnit())
  if (left !== strokes) setSketchStrokes(left)
}

function finishErasing(stroke: LiveStroke): void {
  const { before } = stroke
  const left = sketchStrokes()
  if (before && before !== left) commitSketchStrokes(left, before)
  delete stroke.before
}

function letGo(): void {
  live = null
  session.lapiz.activo = false
  paintLayer('gSkLive')
  bumpRev()
}

function textAt(point: Point): SketchStroke | undefined {
  const u = viewUnit()
  const near = sketchStrokes().flatMap(stroke => {
    if (stroke.t !== 'tx') return []
    const size = sketchTextSize(stroke, u)
    const distance = pointDistance({ x: stroke.x ?? 0, y: stroke.y ?? 0 }, point)
    return distance < Math.max(size, (stroke.s?.length ?? 0) * size * 0.3) ? [{ stroke, distance }] : []
  })
  return near.sort((a, b) => a.distance - b.distance)[0]?.stroke
}

/** Returns a function that tells whether the sketch mode is still on, and on the same board. */
function sameSketch(): () => boolean {
  const { board } = boardContext
  return () => session.lapiz.on && boardContext.board === board
}

function preview(pointer: Point): void {
  paintLayer('gSkLive', live && live.tool !== 'goma' ? liveStrokeSvg(live) : eraserRing(pointer))
}

function liveStrokeSvg({ tool, points, start }: LiveStroke) {
  if (tool === 'tx' || tool === 'fl') return svg``
  const { color, grosor, alfa } = session.lapiz
  const ink = resolveColor(color, editorTheme())
  const width = sketchStrokeWidth({ t: tool === 'mk' ? 'mk' : 'pen', w: grosor }, viewUnit())
  const end = points.at(-1)!
  const d = isFreehand(tool)
    ? strokePathD(points)
    : tool === 're'
      ? polylinePathD(rectCorners(start, end))
      : tool === 'ci'
        ? circlePathD(start.x, start.y, pointDistance(start, end))
        : polylinePathD([start, end])
  return svg`<path d="${d}" fill="none" stroke="${ink}" stroke-width="${round2(width)}" stroke-linecap="round" stroke-linejoin="round"${tool === 'mk' && svg` stroke-opacity="${alfa}"`}/>`
}

function eraserRing({ x, y }: Point) {
  return svg`<circle cx="${round2(x)}" cy="${round2(y)}" r="${eraserRadius()}" fill="rgba(255,255,255,.18)" stroke="#fff" stroke-width="${1.5 / boardContext.ppu()}"/>`
}

function eraserRadius(): number {
  return SKETCH_WIDTHS.goma[session.lapiz.grosor - 1]! * viewUnit()
}

type Shape = 'ln' | 'ar' | 're' | 'ci'

function isShape(tool: SketchToolKey): tool is Shape {
  return ['ln', 'ar', 're', 'ci'].includes(tool)
}

function isFreehand(tool: SketchToolKey): tool is 'pen' | 'mk' {
  return tool === 'pen' || tool === 'mk'
}
