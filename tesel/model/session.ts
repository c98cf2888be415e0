import { readLocalJson, readSwitch, removeLocal, writeLocal } from '../../common/local-storage.ts'
import { sanitizeItems } from './sanitize.ts'
import { embedded } from './store.ts'
import type {
  Board,
  BoardFolder,
  BoardItem,
  BoardProfile,
  ConeRef,
  Sketch,
  SketchStroke,
  SketchTool,
} from './types.ts'

/** The state of the board's page (not a training session). It changes in place: screens follow `rev` of the UI store. */
export interface BoardSession {
  /** The library in memory, in the order of the store. */
  saved: Map<string, Board>
  folders: BoardFolder[]
  profile: BoardProfile
  /** Key of the active tool. */
  tool: string
  /** Open tab of the tool palette, and what its search field holds. */
  tab: string
  tQ: string
  /** The selected item, or several. */
  sel: string | null
  multi: string[]
  /** The open board has unsaved changes. */
  dirty: boolean
  /** Snapshots of the board, oldest first. */
  undoS: string[]
  redoS: string[]
  /** The edit under way in the properties popover already has its undo step. */
  popCk: boolean
  /** Factor 1 to 5, and the centre of the visible window in metres. */
  zoom: { k: number; cx: number; cy: number }
  /** Points picked so far for a shot cone. */
  conePick: ConeRef[]
  clip: BoardClip | null
  /** Folded: the legend, the layers panel, the phases panel, and groups of the palette by "tab:group". */
  legMini: boolean
  layMini: boolean
  pasMini: boolean
  grpClosed: Record<string, boolean>
  /** Full-screen editing; whether its tool tray is folded, or else what unfolded it. */
  fs: boolean
  fsmin: boolean
  fsOpenBy: 'tab' | 'hover' | null
  /** Side of the editor's dock. */
  dock: 'dk-t' | 'dk-l' | 'dk-r' | 'dk-b'
  /** Open category of the full-screen tray. */
  trayCat: string
  /** The coach chose to go on in portrait. */
  gateOff: boolean
  /** The gesture and the two-finger zoom under way. Only the editor knows their types. */
  drag: object | null
  pinch: object | null
  /** The page runs inside the planner. */
  readonly embed: boolean
  lapiz: SketchMode
}

/** Items carried from one board to another. */
interface BoardClip {
  /** Id of the board they were copied from. */
  from: string
  /** How many items there are. */
  n: number
  items: BoardItem[]
}

export interface SketchMode {
  on: boolean
  /** The tool (*herramienta*); `ar` draws arrows, `goma` erases. */
  herr: SketchTool | 'ar' | 'goma'
  color: string
  grosor: 1 | 2 | 3
  alfa: number
  /** The mode's own history: whole stroke lists. */
  undo: SketchStroke[][]
  redo: SketchStroke[][]
  /** The sketch as it was when the mode began. */
  ini: { strokes: SketchStroke[]; sketch: Sketch | undefined } | null
  /** A stroke is being made. */
  activo: boolean
}

const CLIP = 'velmar-tesel-clip'
const CLOSED_GROUPS = 'velmar-tesel-grupos'

export const session: BoardSession = {
  saved: new Map(),
  folders: [],
  profile: {
    name: '',
    club: '',
    crest: '',
    exportBg: 'dark',
    exportLegend: true,
    exportHeader: true,
    exportLegPos: 'field',
  },
  tool: 'select',
  tab: 'fichas',
  tQ: '',
  sel: null,
  multi: [],
  dirty: false,
  undoS: [],
  redoS: [],
  popCk: false,
  zoom: { k: 1, cx: 0, cy: 0 },
  conePick: [],
  clip: readClip(),
  legMini: readSwitch('velmar-tesel-legmini') ?? isPhone(),
  layMini: true,
  pasMini: true,
  grpClosed: readClosedGroups(),
  fs: false,
  fsmin: false,
  fsOpenBy: null,
  dock: 'dk-r',
  trayCat: '',
  gateOff: false,
  drag: null,
  pinch: null,
  embed: embedded,
  lapiz: {
    on: false,
    herr: 'pen',
    color: 'auto',
    grosor: 2,
    alfa: 0.4,
    undo: [],
    redo: [],
    ini: null,
    activo: false,
  },
}

/** Makes one item the selection, or none. */
export function selectItem(id: string | null): void {
  session.sel = id
  session.multi = []
  session.popCk = false
}

export function saveClip(): void {
  if (session.clip) writeLocal(CLIP, JSON.stringify(session.clip))
  else removeLocal(CLIP)
}

export function saveClosedGroups(): void {
  writeLocal(CLOSED_GROUPS, JSON.stringify(session.grpClosed))
}

/** On phones the legend begins folded: open, it would hide a third of the field. */
function isPhone(): boolean {
  return (
    globalThis.matchMedia?.('(hover: none) and ((max-height: 520px) or (max-width: 520px))').matches ?? false
  )
}

function readClip(): BoardClip | null {
  const clip = readLocalJson(CLIP) as Partial<BoardClip> | undefined
  const items = sanitizeItems(clip?.items)
  return items.length ? { from: String(clip?.from), n: items.length, items } : null
}

function readClosedGroups(): Record<string, boolean> {
  const groups = readLocalJson(CLOSED_GROUPS)
  return typeof groups === 'object' && !Array.isArray(groups) ? { ...groups } : {}
}
