import { lookUp } from './records.ts'
import type { KeeperActionKey, LineKind, Theme, ThemeKey, TokenItem, TokenKind, ViewKey } from './types.ts'

/**
 * The fixed tables of the board, in which `n` is always the name on the screen and `c` the colour. Boards store their keys
 * and colours, and the planner tells people and lines apart by these.
 */

export interface FieldView {
  n: string
  /** The visible window in metres: x, y, width, height. */
  vb: readonly [number, number, number, number]
  /** Marks, strokes and letters are multiples of this, so that they stay legible where more field is shown. */
  u: number
}

export const FIELD_VIEWS: Readonly<Record<ViewKey, FieldView>> = {
  area: { n: 'Área', vb: [-26, -5.5, 52, 33], u: 1 },
  medio: { n: 'Medio campo', vb: [-37, -5, 74, 60.5], u: 1.35 },
  tres: { n: 'Tres cuartos', vb: [-37, -5, 74, 84.5], u: 1.55 },
  libre: { n: 'Sin líneas', vb: [-33.8, -10.45, 67.6, 42.9], u: 1 },
}

export const THEMES: Readonly<Record<ThemeKey, Theme>> = {
  dark: {
    grassA: '#2A5238',
    grassB: '#2D573B',
    line: 'rgba(255,255,255,.82)',
    ink: '#FFFFFF',
    net: 'rgba(255,255,255,.32)',
    bg: '#0B1A11',
    light: false,
  },
  light: {
    grassA: '#FFFFFF',
    grassB: '#F3F6F3',
    line: '#A3B1A7',
    ink: '#14261B',
    net: '#BFCAC2',
    bg: '#FFFFFF',
    light: true,
  },
}

/** The colours offered for tokens, materials, zones and texts. */
export const ITEM_PALETTE = [
  'auto',
  '#F2C230',
  '#FF8A3D',
  '#D8443A',
  '#3FCB8E',
  '#B07CFF',
  '#9AA5B1',
  '#1E2A22',
] as const

/** The colours offered for lines and shot cones. */
export const LINE_PALETTE = [
  'auto',
  '#4FC3F0',
  '#9CD35A',
  '#F28A2E',
  '#FF5A4E',
  '#FFD21F',
  '#B07CFF',
  '#C9D1CC',
] as const

export const SKETCH_PALETTE = LINE_PALETTE

interface TokenKindInfo {
  n: string
  c: string
  label: string
  /** 90 looks down the field, -90 up towards the goal. */
  rot: number
}

export const TOKEN_KINDS: Readonly<Record<TokenKind, TokenKindInfo>> = {
  gk: { n: 'Portero', c: '#F2C230', label: 'POR', rot: 90 },
  pl: { n: 'Compañero', c: '#FFFFFF', label: '', rot: -90 },
  aux: { n: 'Lanzador', c: '#3FCB8E', label: 'LAN', rot: -90 },
  rv: { n: 'Rival', c: '#D8443A', label: '', rot: -90 },
  co: { n: 'Entrenador', c: '#1E2A22', label: '', rot: -90 },
}

/** A palette entry that makes a token of `kind` with some fields already set. */
interface TokenPreset {
  n: string
  kind: TokenKind
  set: Partial<Pick<TokenItem, 'color' | 'num' | 'label' | 'ball'>>
}

export type TokenPresetKey = 'gkr' | 'gkw' | 'gka' | 'plb' | 'cog'

export const TOKEN_PRESETS: Readonly<Record<TokenPresetKey, TokenPreset>> = {
  gkr: { n: 'Portero rival', kind: 'gk', set: { color: '#D8443A', num: 1 } },
  gkw: { n: 'Portero en espera', kind: 'gk', set: { color: '#9AA3AD' } },
  gka: { n: 'Portero auxiliar', kind: 'gk', set: { color: '#4FC3F0', label: 'AUX' } },
  plb: { n: 'Con balón', kind: 'pl', set: { ball: true } },
  cog: { n: 'Ent. porteros', kind: 'co', set: { num: 'EP' } },
}

/** A token's kind; one that this version does not know counts as a team-mate. */
export function tokenKindInfo(kind: string): TokenKindInfo {
  return lookUp(TOKEN_KINDS, kind) ?? TOKEN_KINDS.pl
}

/** Name of a token kind or preset. */
export function tokenKindName(key: string): string {
  return (lookUp(TOKEN_PRESETS, key) ?? tokenKindInfo(key)).n
}

export const KEEPER_COLOR = '#F28A2E'
const FOOT_COLOR = '#4FC3F0'
const HAND_COLOR = '#9CD35A'

export type DashStyle = 'dot' | 'dash' | 'run' | 'dashdot' | 'dashdotdot'
export type LineHead = 'arrow' | 'arrowbar' | 'cross' | 'dot' | 'fists' | 'none'

interface LineKindInfo {
  n: string
  /** Long name, where the palette's is too short for a legend. */
  ln?: string
  c: string
  /** Absent = solid. */
  st?: DashStyle
  /** Absent = arrow. */
  hd?: LineHead
  /** A curve even if nobody has bent it. */
  cur?: 1
}

interface GroupedLineKind extends LineKindInfo {
  g: string
}

const KEEPER = { g: 'Portero', c: KEEPER_COLOR }
const FOOT = { g: 'Balón con el pie', c: FOOT_COLOR }
const HAND = { g: 'Balón con la mano', c: HAND_COLOR }
const STRIKE = { g: 'Golpeo y rival' }
const PLAYERS = { g: 'Jugadores' }

/** In the order of palette and legend. */
export const LINE_KINDS: Readonly<Record<LineKind, GroupedLineKind>> = {
  gk: { ...KEEPER, n: 'Desplazamiento', ln: 'Desplazamiento del portero', st: 'dot' },
  dive: { ...KEEPER, n: 'Caída / estirada', hd: 'arrowbar' },
  exit: { ...KEEPER, n: 'Salida', ln: 'Salida del portero', st: 'dot', hd: 'cross' },
  catch: { ...KEEPER, n: 'Blocaje', hd: 'dot' },
  punch: { ...KEEPER, n: 'Despeje de puños', hd: 'fists' },
  deflect: { ...KEEPER, n: 'Desvío' },
  pass: { ...FOOT, n: 'Pase raso', ln: 'Pase raso con el pie' },
  mid: { ...FOOT, n: 'Media altura', ln: 'Media altura con el pie', st: 'dashdot' },
  lob: { ...FOOT, n: 'Aéreo', ln: 'Aéreo con el pie', st: 'dash', cur: 1 },
  bounce: { ...FOOT, n: 'Con bote', ln: 'Balón con bote' },
  gkick: { ...FOOT, n: 'Saque de puerta', st: 'dash', cur: 1 },
  volley: { ...FOOT, n: 'Volea / semivolea', st: 'dashdotdot' },
  hroll: { ...HAND, n: 'Rodado', ln: 'Rodado con la mano' },
  htense: { ...HAND, n: 'Tenso (media altura)', ln: 'Tenso con la mano', st: 'dashdot' },
  hthrow: { ...HAND, n: 'Lanzado', ln: 'Lanzado con la mano', st: 'dash', cur: 1 },
  shot: { ...STRIKE, n: 'Disparo', c: '#FF5A4E' },
  strike: { ...STRIKE, n: 'Golpeo mano/pie', c: '#FFD21F' },
  dribble: { ...PLAYERS, n: 'Conducción', c: 'auto' },
  run: {
    ...PLAYERS,
    n: 'Movimiento / carrera sin balón',
    ln: 'Movimiento sin balón',
    c: '#C9D1CC',
    st: 'run',
  },
  plain: { ...PLAYERS, n: 'Línea sin flecha', c: 'auto', hd: 'none' },
}

export const LINE_GROUPS: readonly string[] = [...new Set(Object.values(LINE_KINDS).map(kind => kind.g))]

/** Stands for dimension lines where a catalogue entry is asked for. */
const DIM_KIND_INFO: LineKindInfo = { n: 'Medida', c: 'auto' }

/** A line's kind; one that this version does not know is shown as a pass. */
export function lineKindInfo(kind: string): LineKindInfo {
  return kind === 'dim' ? DIM_KIND_INFO : (lookUp(LINE_KINDS, kind) ?? LINE_KINDS.pass)
}

/** Name for legend and search; empty for dimension lines and unknown kinds. */
export function lineKindLongName(kind: string): string {
  const info = lookUp(LINE_KINDS, kind)
  return info?.ln ?? info?.n ?? ''
}

export function isCurvedKind(kind: string | undefined): boolean {
  return kind !== undefined && lookUp(LINE_KINDS, kind)?.cur === 1
}

/** Two lines that one tool draws: `a` is the kind of the line there, `b` that of the line back. */
interface LinePair {
  n: string
  a: LineKind
  b: LineKind
}

type LinePairKey = 'gkv' | 'pair' | 'ptiro' | 'pvolea' | 'paereo' | 'mtiro' | 'rtiro'

export const LINE_PAIRS: Readonly<Record<LinePairKey, LinePair>> = {
  gkv: { n: 'Desplazamiento y vuelta', a: 'gk', b: 'gk' },
  pair: { n: 'Pase y pase', a: 'pass', b: 'pass' },
  ptiro: { n: 'Pase y tiro', a: 'pass', b: 'shot' },
  pvolea: { n: 'Pase y volea', a: 'pass', b: 'volley' },
  paereo: { n: 'Pase y aéreo', a: 'pass', b: 'lob' },
  mtiro: { n: 'Media altura y tiro', a: 'mid', b: 'shot' },
  rtiro: { n: 'Rodado y tiro', a: 'hroll', b: 'shot' },
}

interface KeeperAction {
  n: string
  /** Strokes in a box of 48. */
  st: string
  /** The ball: centre and radius in the same box. */
  b?: readonly [number, number, number]
}

/** What a goalkeeper does on the spot, shown as a badge. */
export const KEEPER_ACTIONS: Readonly<Record<KeeperActionKey, KeeperAction>> = {
  catch: {
    n: 'Blocaje',
    st: 'M24 26V44M12 5C7 11 8 18 15 22M36 5C41 11 40 18 33 22',
    b: [24, 13, 7],
  },
  mid: { n: 'Recogida media', st: 'M24 4V12M24 38V44M12 16V23A12 12 0 0 0 36 23V16', b: [24, 24, 7] },
  low: { n: 'Recogida baja', st: 'M24 4V20M6 45H42M12 28V29A12 12 0 0 0 36 29V28', b: [24, 35, 6.5] },
  cross: { n: 'Parada en cruz', st: 'M24 9V27M6 18H42M24 27L14 38L7 38M24 27L33 33L33 43' },
  first: { n: 'Primer toque', st: 'M9 9L14 5V22M29 33H43M37 27L43 33L37 39', b: [18, 33, 7] },
}

const ITEM_DISPLAY_SCALE = 0.7

/** Display scale of tokens and of materials that are not shown at their real size. */
export function itemScale(item: { s?: number }): number {
  return (item.s || 1) * ITEM_DISPLAY_SCALE
}
