import type { FigureDrag, FigureSelection } from './drag.ts'
import type { Point } from './points.ts'
import { blank, type FigureSheet, type Frame, sample } from './sheet.ts'
import { copyPose, type Joint, type Pose } from './skeleton.ts'
import { store } from './store.ts'

/** Whether the page runs inside the planner's frame: its address says so, and another window holds it. */
export const EMBED =
  typeof window !== 'undefined' &&
  window.parent !== window &&
  new URLSearchParams(window.location.search).get('embed') === '1'

/** The one sheet being edited and all that the editor remembers about it. */
export const editor: EditorState = {
  ex: EMBED ? blank() : sample(),
  frame: 'ini',
  hist: [],
  fut: [],
  sel: null,
  selJ: null,
  pressJ: null,
  drag: null,
  pinching: false,
  bottomSheet: null,
  tool: null,
  penDash: false,
  tEditing: null,
  placeMat: null,
  magnet: true,
  grid: store.get('velmar-fisico-grid', false),
  ghost: true,
  free: false,
  view: { x: 0, y: 0, w: 400, h: 300 },
  zf: 1,
  ox: 0,
  oy: 0,
  covered: 0,
  bg: null,
  anim: null,
  animPose: null,
}

export interface EditorState {
  ex: FigureSheet
  /** The pose being edited. */
  frame: Frame
  /** Undo and redo: whole sheets as JSON text. */
  hist: string[]
  fut: string[]
  sel: FigureSelection | null
  /** The joint chosen by the last press, and the one under the finger. */
  selJ: Joint | null
  pressJ: Joint | null
  drag: FigureDrag | null
  /** Two fingers zoom and move the view. */
  pinching: boolean
  /** The open bottom sheet. */
  bottomSheet: 'mas' | 'exportar' | null
  tool: Tool | null
  penDash: boolean
  /** The text being edited in place, which the stage leaves out. */
  tEditing: string | null
  /** The material that the next press puts on the stage. */
  placeMat: string | null
  magnet: boolean
  grid: boolean
  /** Show the other pose in grey. */
  ghost: boolean
  /** Dragging a joint may change the length of its bone. */
  free: boolean
  view: ViewBox
  /** How the user has zoomed the stage, as a factor, and moved it. */
  zf: number
  ox: number
  oy: number
  /** The share of the stage's width, at its right, that tools hid when the sheet was framed. */
  covered: number
  bg: TracingPhoto | null
  /** The running animation's next frame, and the pose that it shows. */
  anim: number | null
  animPose: Pose | null
}

export type Tool = 'pen' | 'txt' | 'ras' | 'arc' | 'goma'
interface ViewBox {
  x: number
  y: number
  w: number
  h: number
}
interface TracingPhoto extends ViewBox {
  src: string
  /** 0 to 1. */
  op: number
}

/** How the engine reaches the page around it, which fills these in when it starts. */
export const hooks: EditorHooks = {
  toast() {},
  afterRender() {},
  renderBottomSheet() {},
  toolDown() {},
  finishPen() {},
  covered: () => 0,
}

interface EditorHooks {
  /** Shows a short message; an empty one hides the current. */
  toast(message: string): void
  /** Called after every repaint of the stage, to bring menus, buttons and marks up to date. */
  afterRender(): void
  /** Shows, rebuilds or hides the bottom sheet that `editor.bottomSheet` names. */
  renderBottomSheet(): void
  /** Called for a press while a tool is active. `target` is what was pressed. */
  toolDown(at: Point, target: Element | null): void
  finishPen(stroke: Point[]): void
  /** The share of the stage's width, at its right, that tools hide now. */
  covered(): number
}

const UNDO_STEPS = 80

/** Takes a snapshot of the sheet as an undo step; called before every change. */
export function snap(): void {
  pushStep(JSON.stringify(editor.ex))
}

/** Records the sheet as it was, for a change that has already begun. */
export function pushStep(before: string): void {
  editor.hist.push(before)
  if (editor.hist.length > UNDO_STEPS) editor.hist.shift()
  editor.fut = []
  editor.ex.sample = false
}

/** Stores the draft. The page fills this in when it starts. */
export const draftKeeper: { keep(sheet: FigureSheet): void } = { keep() {} }

let draftTimer: ReturnType<typeof setTimeout> | undefined

/** Stores the sheet as the draft, 300 ms after the last of a burst of changes. */
export function saveDraft(): void {
  clearTimeout(draftTimer)
  draftTimer = setTimeout(flushDraft, 300)
}

/** Stores a waiting draft at once, such as when the page is left. */
export function flushDraft(): void {
  if (draftTimer === undefined) return
  clearTimeout(draftTimer)
  draftTimer = undefined
  draftKeeper.keep(editor.ex)
}

export function poseOf(frame: Frame): Pose {
  return editor.ex.frames[frame] ?? editor.ex.frames.ini
}

/** Creates the end pose, as a copy of the start pose, when it is edited for the first time. */
export function ensureFrame(): void {
  const { frames } = editor.ex
  if (editor.frame === 'fin') frames.fin ??= copyPose(frames.ini)
}
