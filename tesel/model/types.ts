/**
 * The board document. Everything lies in metres: x grows to the right, y down the field, and the goal
 * line of the upper goal is y = 0. Angles are degrees, clockwise on screen. Field names are part of the
 * stored format; an absent field has the meaning that its comment gives.
 */
export interface Board {
  id: string
  title: string
  view: ViewKey
  /** List order is stacking order among items of one kind. */
  items: BoardItem[]
  legend: boolean
  /** Grid step in metres; absent = no grid, 0 is never stored. */
  grid?: number
  /** Keys of the hidden layers. */
  hidden?: LayerKey[]
  /** The free-hand layer; absent when it holds nothing. */
  sk?: Sketch
  created: number
  updated: number
  /** Its earlier versions, each as "id.updated". They tell which of two copies was made from the other. */
  versions?: string[]

  // What the library and the planner keep with a board.
  folder?: string | null
  /** A template for new boards. */
  tpl?: true
  /** A sample board, until the coach saves it. */
  example?: boolean
  /** Picture of the library card, a JPEG data URL. */
  thumb?: string
  /** Shared by the boards that are the phases of one exercise; `exN` counts them from 1. */
  ex?: string
  exN?: number
  /** Export choices of this board, laid over the profile's. */
  expo?: Partial<ExportOptions>
  /** Where the legend stood in the picture that was last sent to the planner. */
  legPos?: string
}

export type ViewKey = 'area' | 'medio' | 'tres' | 'libre'
/** Goalkeepers, team-mates, opponents, other people; material, arrows, zones and texts, measures. */
export type LayerKey = 'gk' | 'pl' | 'rv' | 'st' | 'mat' | 'ln' | 'zn' | 'ms'

export type BoardItem = TokenItem | MaterialItem | LineItem | ZoneItem | TextItem | ConeItem | MeasureItem

interface ItemBase {
  id: string
  lock?: true
  /** Items of one group are selected together. */
  grp?: string
  /** Brought to the front: painted after everything without `fr`, by rising `fr`. */
  fr?: number
}

interface Coloured {
  /** "auto" (the theme's ink) or #RRGGBB. */
  color: string
}

export interface Point {
  x: number
  y: number
}

/** A person. */
export interface TokenItem extends ItemBase, Coloured, Point {
  t: 'tok'
  kind: TokenKind
  /** Where the person looks. */
  rot: number
  /** Size factor, .4 to 3; absent = 1. */
  s?: number
  num?: string | number
  /** Role label beside the token. */
  label?: string
  /** The side on which the label stands: `lp` if the coach has chosen one, else `la`, found automatically, else below. */
  lp?: LabelSide
  la?: LabelSide
  /** Label placed by hand, relative to the token in its unscaled frame; wins over `lp` and `la`. */
  lo?: Point
  ball?: boolean
  /** Where the ball lies: an index into `BALL_DIRECTIONS`; absent = 3, the lower right. */
  bp?: number
  /** Goalkeeper action shown as a badge at corner `ac` (absent = tr). */
  act?: KeeperActionKey
  ac?: Corner
  /** Tokens with the same `pg` are successive positions of one person, numbered by `ps`. */
  pg?: string
  ps?: number
  /** Step number shown instead of `ps`, at corner `sc` (absent = tl). */
  pn?: number
  sc?: Corner
}

/** Goalkeeper, team-mate, thrower, opponent, coach. */
export type TokenKind = 'gk' | 'pl' | 'aux' | 'rv' | 'co'
export type KeeperActionKey = 'catch' | 'mid' | 'low' | 'cross' | 'first'
export type Corner = 'tl' | 'tr' | 'bl' | 'br'
export type LabelSide = Corner | 't' | 'l' | 'r' | 'b'

export interface MaterialItem extends ItemBase, Coloured, Point {
  t: 'mat'
  kind: MaterialKind
  rot: number
  s?: number
  /** (x, y) is where a standing material touches the ground. On older boards, without `bz`, it is the picture's middle. */
  bz?: 1
}

export type MaterialKind =
  | 'cone'
  | 'flatcone'
  | 'pole'
  | 'hurdle'
  | 'ring'
  | 'ladder'
  | 'ball'
  | 'balls'
  | 'minigoal'
  | 'goal'
  | 'rebounder'
  | 'cannon'
  | 'dummy'
  | 'wall'
  | 'chinos'
  | 'pica_h'
  | 'pared'
  | 'medball'
  | 'fitball'
  | 'bosu'
  | 'steps'
  | 'tenis'
  | 'reac'
  | 'luces'
  | 'plato'
  | 'cuerda'
  | 'paracaidas'
  | 'banda'
  | 'miniband'
  | 'mat'

/** An arrow, a line, or a dimension line (`dim`). The head is at the second end. */
export interface LineItem extends ItemBase, Coloured {
  t: 'line'
  kind: LineKind | 'dim'
  x1: number
  y1: number
  x2: number
  y2: number
  /** A curve's control point, or where the ball bounces or is deflected; absent = computed by `lineControlPoint`. */
  cx?: number
  cy?: number
  /** Bend points of a line drawn free-hand. */
  pts?: Point[]
  a1?: AnchorRef
  a2?: AnchorRef
  /** How far ends that are tied to items are moved to the line's right, to leave room for a line back. */
  off?: number
  /** Order number, 1 to 99, with its size factor, its position on the path (0 to 1) and its offset from there. */
  n?: number
  ns?: number
  nt?: number
  ndx?: number
  ndy?: number
  /** How a goalkeeper's movement ends. */
  fin?: EndAction
  /** Id of the shot cone whose shot line this is, and its length as a fraction of the cone's axis. */
  cn?: string
  cf?: number
}

export type LineKind =
  | 'gk'
  | 'dive'
  | 'exit'
  | 'catch'
  | 'punch'
  | 'deflect'
  | 'pass'
  | 'mid'
  | 'lob'
  | 'bounce'
  | 'gkick'
  | 'volley'
  | 'hroll'
  | 'htense'
  | 'hthrow'
  | 'shot'
  | 'strike'
  | 'dribble'
  | 'run'
  | 'plain'

export type EndAction = 'dive' | 'catch' | 'punch' | 'exit' | 'deflect'

/**
 * What a line end is tied to: anchor point `k` of an item ("a" = the point of its rim that faces the line),
 * or end `e` of another line.
 */
export type AnchorRef = { id: string; k: number | 'a' } | { id: string; e: '1' | '2' }

export interface ZoneItem extends ItemBase, Coloured, Point {
  t: 'zone'
  /** Absent = rectangle. */
  shape?: ZoneShape
  w: number
  h: number
  rot: number
  name?: string
}

export type ZoneShape = 'rect' | 'ellipse' | 'circle'

export interface TextItem extends ItemBase, Coloured, Point {
  t: 'text'
  rot: number
  s?: number
  text: string
}

/** A shot cone: the triangle between a shooter, `s`, and two points at the goal, `a` and `b`. */
export interface ConeItem extends ItemBase, Coloured {
  t: 'cone'
  a: ConeRef
  b: ConeRef
  s: ConeRef
  /** The points [a, b, s] as last resolved: shown when a reference no longer leads anywhere. */
  pts?: Point[]
  /** False hides the bisector; anything else shows it. */
  bis?: boolean
  /** False hides what the goalkeeper covers. */
  cov?: boolean
  /** Goalkeeper's reach in metres; absent = 1.5. */
  reach?: number
  /** Corner `i` while it is dragged to `p`. */
  dp?: { i: number; p: Point }
}

/** A post of the view's goal (`post`), post `k` of the placed goal `id`, the centre of the item `id`, or nothing. */
export type ConeRef = { post?: 0 | 1; id?: string; k?: 0 | 1 }

/** The area or diameter of zone `z`, or of a free rectangle or circle of its own. */
export interface MeasureItem extends ItemBase {
  t: 'meas'
  kind: 'area' | 'diam'
  z?: string
  shape?: 'rect' | 'circle'
  x?: number
  y?: number
  w?: number
  h?: number
}

/** The free-hand layer. */
export interface Sketch {
  v: 1
  s: SketchStroke[]
  /** Sketched on a blank sheet; absent: over the field. */
  bg?: 'blanco'
  /** False leaves it out of exported pictures. */
  exp?: boolean
}

export interface SketchStroke {
  id: string
  t: SketchTool
  c: string
  /** Thickness; absent = 2. */
  w?: 1 | 2 | 3
  /** Points as x0, y0, x1, y1, … */
  p?: number[]
  /** Opacity of markers and fills. */
  o?: number
  /** An arrow head at the last point. */
  h?: 1
  /** Straight from point to point: what the eraser has left of a rectangle. */
  r?: 1
  /** Centre and letters of a text. */
  x?: number
  y?: number
  s?: string
  /** Path of a filled area. */
  d?: string
}

/** Pen, marker, straight line, rectangle, circle, text, filled area. */
export type SketchTool = 'pen' | 'mk' | 'ln' | 're' | 'ci' | 'tx' | 'fl'

/** How a board becomes a picture. */
export interface ExportOptions {
  bg?: ThemeKey
  /** Width of the field picture in pixels. */
  width?: number
  /** Without margin, round corners and footer. */
  clean?: boolean
  foot?: boolean
  /** A clean picture still has the header and the legend below the field, if they are chosen. */
  foto?: boolean
  /** A clean picture still has the banner strip. */
  banners?: boolean
  header?: boolean
  legend?: boolean
  legPos?: string
  measures?: boolean
  /** Shows hidden layers, too. */
  hidden?: boolean
  sketch?: boolean
  /** Crops the picture to the play. */
  zoom?: boolean
}

export type ThemeKey = 'dark' | 'light'

export interface Theme {
  grassA: string
  grassB: string
  line: string
  /** What the colour "auto" stands for. */
  ink: string
  net: string
  bg: string
  light: boolean
}

/** The coach and their choices; an absent field has the default that the settings show. */
export interface BoardProfile {
  name: string
  club: string
  /** Data URL of a picture, or empty. */
  crest: string
  crestOrig?: string
  lastBackup?: number
  defView?: string
  defGrid?: number
  autoNum?: boolean
  exportBg: ThemeKey
  exportHeader: boolean
  exportLegend: boolean
  exportLegPos: string
  exportMeasures?: boolean
  exportHidden?: boolean
  exportZoom?: boolean
}

export interface BoardFolder {
  id: string
  name: string
  /** Absent = the default folder colour. */
  color?: string
  created: number
  /** Absent = the folder lies at the root. */
  parent?: string
}
