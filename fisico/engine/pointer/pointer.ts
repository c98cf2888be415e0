import { dragShare, FINGERTIP_PX } from '../../../common/fingertip.ts'
import { isPalm } from '../../../common/palm.ts'
import { addMatAt, closeBottomSheet } from '../commands.ts'
import { railOf, startGrip } from '../grips.ts'
import { distance, type Point, towards } from '../points.ts'
import type { ParamKey } from '../sheet.ts'
import { isHand, type Joint } from '../skeleton.ts'
import { render, sp, stage } from '../stage.ts'
import { editor, ensureFrame, hooks, poseOf, pushStep, saveDraft } from '../state.ts'
import { dragArrow, dragArrowEnd, dragText } from './annotation.ts'
import { dragBody, dragSceneHandle } from './body.ts'
import type { Gesture } from './gesture.ts'
import { pickTarget } from './hit.ts'
import { dragGrip, dragHeld, dragItem } from './item.ts'
import { dragJoint } from './joint.ts'
import { drawStroke } from './pen.ts'
import { keepFromScribble } from './scribble.ts'
import { dragView, followBody, pinch, wheel } from './view.ts'

/** Follows touches, pens and the mouse on the stage: one finger edits, two zoom. */
export function listenToPointers(): void {
  const { svg } = stage!
  svg.addEventListener('pointerdown', press)
  svg.addEventListener('pointermove', move)
  svg.addEventListener('pointerup', release)
  svg.addEventListener('pointercancel', release)
  keepFromScribble(svg)
  // Browsers hand a touch close to a button to that button, unless what was touched listens for clicks too.
  svg.addEventListener('click', () => {})
  // The browser's menu would open after a long press on a laptop's touch screen. On a Mac it also opens at a click with Ctrl,
  // whose release it keeps from the page: what was pressed would then follow the mouse.
  svg.addEventListener('contextmenu', event => event.preventDefault())
  svg.addEventListener(
    'wheel',
    event => {
      // Zooming frames the sheet anew: what is being dragged would land elsewhere. A finger easily brushes a Mac's mouse.
      if (gesture) return event.preventDefault()
      wheel(event)
      render()
    },
    { passive: false },
  )
}

/** Begins a stroke of the pen tool, which goes on until the finger lifts. */
export function startPen(at: Point): void {
  editor.sel = null
  begin(drawStroke(at))
}

/** After this many milliseconds, a press on a held item frees it. */
const HOLD = 480

/** The last position of every pointer that is down, by its id. */
const pts = new Map<number, Point>()
/** The last event of a pointer that is down. */
let last: PointerEvent | undefined
let pinching: ReturnType<typeof pinch> | null = null
let gesture: Gesture | null = null
let pressedAt: Point = [0, 0]
/** `pressedAt` in the stage's coordinates. */
let start: Point = [0, 0]
/** The sheet as it was at the press: the undo step of the first real move. */
let before = ''
let holdTimer: ReturnType<typeof setTimeout> | undefined
/** Takes back what a touch has done with a tool or with material, if a second finger comes to zoom, or the touch was a palm. */
let takeBack: (() => void) | undefined

function press(event: PointerEvent): void {
  if (event.button > 0 || isPalm(event, last)) return
  const where: Point = [event.clientX, event.clientY]
  if (isPalm(last, event)) takeBack?.()
  last = event
  // The release of the last touch may never have arrived. So a new touch first ends whatever is unfinished.
  if (event.isPrimary || event.pointerType === 'pen') {
    pts.clear()
    endPinch()
    drop()
  }
  pts.set(event.pointerId, where)
  // The touch stays with this element, which the next repaint takes out of the stage.
  keepFromScribble(event.target!)
  try {
    // This must come before the first repaint, which replaces the touched element and would end the touch.
    stage!.svg.setPointerCapture(event.pointerId)
  } catch {
    // A pointer that cannot be captured still works while it stays on the stage.
  }
  if (pts.size === 2) startPinch()
  if (pts.size > 1 || editor.anim !== null) return

  const at = sp(event)
  if (editor.placeMat) {
    const kind = editor.placeMat
    use(() => {
      editor.placeMat = null
      addMatAt(kind, at)
    })
    return
  }
  const target = pickTarget(event)
  pressedAt = where
  start = at
  if (editor.tool && !target?.hasAttribute('data-e')) {
    use(() => hooks.toolDown(at, target))
    render()
    return
  }
  before = JSON.stringify(editor.ex)
  const next = gestureOn(target, at, where)
  const joint = next?.drag.k === 'j' ? next.drag.j! : null
  editor.selJ = editor.pressJ = joint
  if (next) begin(next)
  render()
}

/** Uses a tool or places material, and prepares `takeBack` if that has changed the sheet. */
function use(run: () => void): void {
  const { hist, fut, placeMat } = editor
  run()
  // Each new undo step replaces `fut`, which tells it from all others.
  const own = editor.fut
  if (own === fut) return
  takeBack = () => {
    // Something else has been changed since, or this has been undone.
    if (editor.fut !== own || own.length) return
    Object.assign(editor, { ex: JSON.parse(hist.pop()!), fut, sel: null, placeMat })
    saveDraft()
  }
}

function begin(next: Gesture): void {
  gesture = next
  editor.drag = next.drag
  clearTimeout(holdTimer)
  if (!next.hold) return
  holdTimer = setTimeout(() => {
    // Freeing an item by a long press is a change, which undo takes back together with the move that follows.
    const freed = next.hold!()
    pushStep(before)
    freed.drag.moved = true
    editor.selJ = editor.pressJ = null
    begin(freed)
    render()
    saveDraft()
  }, HOLD)
}

/** Selects what was pressed, and returns what dragging it does. An angle can only be selected. */
function gestureOn(target: Element | null, at: Point, where: Point): Gesture | null {
  const dataOf = (name: string) => target?.getAttribute(`data-${name}`) ?? null
  const { ex, frame } = editor
  const handle = dataOf('h')
  if (handle) {
    const scene = ex.items.find(item => item.id === editor.sel?.id)
    return scene ? dragSceneHandle(scene, handle as ParamKey) : null
  }
  const [arrowId, end] = dataOf('e')?.split(':') ?? []
  const bent = ex.arrows.find(arrow => arrow.id === arrowId)
  if (bent) return dragArrowEnd(bent, end!)

  const joint = dataOf('j') as Joint | null
  if (joint) {
    ensureFrame()
    editor.sel = { t: 'fig' }
    return dragJoint(joint, isHand(joint) ? railOf(ex, poseOf(frame), joint) : null)
  }
  const item = ex.items.find(({ id }) => id === dataOf('i'))
  if (item) {
    select('i', item.id)
    const held = item.att && poseOf(frame)[item.att]
    if (!held) return dragItem(item, at)
    ensureFrame()
    const hand = startGrip(ex, poseOf(frame), item, at, editor.selJ)
    return hand ? dragGrip(item, hand, at) : dragHeld(item, at)
  }
  const text = ex.texts.find(({ id }) => id === dataOf('t'))
  if (text) {
    select('t', text.id)
    return dragText(text, at)
  }
  const arc = ex.arcs.find(({ id }) => id === dataOf('arc'))
  if (arc) {
    select('g', arc.id)
    return null
  }
  const arrow = ex.arrows.find(({ id }) => id === dataOf('a'))
  if (arrow) {
    select('a', arrow.id)
    return dragArrow(arrow, at)
  }
  if (!dataOf('f')) return dragView(where)
  ensureFrame()
  editor.sel = { t: 'fig' }
  return dragBody(at)
}

function select(t: 'i' | 't' | 'g' | 'a', id: string): void {
  editor.sel = { t, id }
  closeBottomSheet()
}

function move(event: PointerEvent): void {
  const where: Point = [event.clientX, event.clientY]
  if (!pts.has(event.pointerId)) return
  pts.set(event.pointerId, where)
  last = event
  if (pinching && pts.size >= 2) {
    const [one, two] = [...pts.values()]
    pinching(one!, two!)
    render()
    return
  }
  if (!gesture) return
  const { drag } = gesture
  const travel = distance(pressedAt, where)
  // A fingertip rolls while it taps, so a drag begins late. The pen tool and moves of the view follow every pixel.
  const beginsLate = event.pointerType !== 'mouse' && !gesture.silent
  if (!drag.moved) {
    if ((beginsLate && travel <= FINGERTIP_PX) || gesture.begins?.(travel) === false) return
    clearTimeout(holdTimer)
    drag.moved = true
    if (!gesture.silent) pushStep(before)
  }
  gesture.move(beginsLate ? towards(start, sp(event), dragShare(travel)) : sp(event), event)
  render()
}

function release(event: PointerEvent): void {
  if (!pts.delete(event.pointerId)) return
  last = undefined
  if (pinching) {
    if (pts.size >= 2) return
    endPinch()
    render()
    return
  }
  const done = gesture
  drop()
  if (!done) return
  done.release?.()
  if (done.drag.moved) followBody()
  render()
  saveDraft()
}

/** A second finger ends what the first one did, and both zoom. */
function startPinch(): void {
  if (gesture?.drag.moved && gesture.drag.k !== 'pan') saveDraft()
  takeBack?.()
  drop()
  const [one, two] = [...pts.values()]
  pinching = pinch(one!, two!)
  editor.pinching = true
  render()
}

function endPinch(): void {
  pinching = null
  editor.pinching = false
}

/** Ends the gesture without its `release`. */
function drop(): void {
  clearTimeout(holdTimer)
  takeBack = undefined
  gesture = null
  editor.drag = null
  editor.pressJ = null
}
