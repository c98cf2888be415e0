import { type Markup, svg } from '../../common/markup.ts'
import { THEMES } from './catalog.ts'
import { colorLuminance, resolveAutoColor } from './item-colours.ts'
import { MATERIALS } from './materials.ts'
import { path } from './path-data.ts'
import { round2 } from './points.ts'
import { lookUp } from './records.ts'
import { BOARD_FONT, shapesToSvg } from './shapes.ts'
import type { Corner, LabelSide, Point, Theme, TokenItem } from './types.ts'
import { directionAt, shifted } from './vector.ts'

/**
 * A person: a disc with a wedge that shows where they look; the coach a square without one. Everything
 * here is in the token's own frame, before its display scale: `u` is the view's unit.
 */
export function renderTokenSvg(token: TokenItem, theme: Theme, u: number): Markup {
  const r = TOKEN_RADIUS * u
  // "auto" is white on the light theme, too, or shirts would look black. Only the coach is dark there: in white, with
  // a white rim, nobody would see the square.
  const colour = resolveAutoColor(token.color, token.kind === 'co' ? theme : THEMES.dark)
  const ink = colorLuminance(colour) > 0.62 ? '#14261B' : '#FFFFFF'
  return svg`${body(token, r, u, colour, ink)}${number(token, r, ink)}${token.ball && ball(token, u)}${token.label && roleLabel(token, theme, u)}`
}

/** Radius of a token's disc in view units. */
export const TOKEN_RADIUS = 0.85

/** Where a carried ball lies, in degrees: 0 is to the right, -90 straight up. */
export const BALL_DIRECTIONS = [-90, -45, 0, 45, 90, 135, 180, 225] as const

/** The corner that the ball takes in each diagonal direction. The badges use the same corners. */
export const BALL_CORNERS: Readonly<Partial<Record<number, Corner>>> = { 1: 'tr', 3: 'br', 5: 'bl', 7: 'tl' }

const DEFAULT_DIRECTION = 3

/** Index into `BALL_DIRECTIONS`. */
export function ballDirection(token: TokenItem): number {
  return token.bp ?? DEFAULT_DIRECTION
}

export function ballOffset(token: TokenItem, u: number): Point {
  const direction = ballDirection(token)
  const degrees = BALL_DIRECTIONS[direction] ?? BALL_DIRECTIONS[DEFAULT_DIRECTION]
  return shifted({ x: 0, y: 0 }, directionAt(degrees), (BALL_CORNERS[direction] ? 1.02 : 1.05) * u)
}

export function badgeOffset(corner: Corner, u: number): Point {
  return { x: (corner.endsWith('l') ? -0.8 : 0.8) * u, y: (corner.startsWith('t') ? -0.8 : 0.8) * u }
}

interface LabelPlace extends Point {
  /** Text anchor: which end of the text lies at the point. */
  a: 'start' | 'middle' | 'end'
}

/** The label stands where the user put it, else on the side that was chosen or found automatically, else below. */
export function tokenLabelPosition(token: TokenItem, u: number): LabelPlace {
  if (token.lo) return { x: token.lo.x, y: token.lo.y, a: 'middle' }
  const places = labelPlaces(u)
  return lookUp(places, token.lp ?? token.la ?? 'b') ?? places.b
}

/**
 * Ball, action badge and step badge share four corners. Moves the one that was just added or turned
 * to the first free corner; where none is free, it stays.
 */
export function fixBadgeCorners(token: TokenItem, which: 'ball' | 'act' | 'step'): void {
  const taken: (Corner | undefined)[] = []
  if (which !== 'step' && (token.pg || token.pn)) taken.push(token.sc ?? 'tl')
  if (which !== 'act' && token.act) taken.push(token.ac ?? 'tr')
  if (which !== 'ball' && token.ball) taken.push(BALL_CORNERS[ballDirection(token)])
  const free = (corner: Corner | undefined) => !corner || !taken.includes(corner)

  if (which === 'ball') {
    if (free(BALL_CORNERS[ballDirection(token)])) return
    const direction = [3, 1, 5, 7, 2, 6, 0, 4].find(index => free(BALL_CORNERS[index]))
    token.bp = direction === DEFAULT_DIRECTION ? undefined : direction
  } else if (which === 'act') {
    token.ac = freeCorner(token.ac, ['tr', 'tl', 'br', 'bl'], free)
  } else {
    token.sc = freeCorner(token.sc, ['tl', 'tr', 'bl', 'br'], free)
  }
}

/** The corner to store for a badge: `now` if it is free, else the first free one. The default, `order[0]`, isn't stored. */
function freeCorner(now: Corner | undefined, order: Corner[], free: (corner: Corner) => boolean) {
  const found = free(now ?? order[0]!) ? now : (order.find(free) ?? now)
  return found === order[0] ? undefined : found
}

function labelPlaces(u: number): Record<LabelSide, LabelPlace> {
  const r = TOKEN_RADIUS * u
  const [aside, corner] = [r + 0.3 * u, 0.8 * r + 0.15 * u]
  const level = r + 0.38 * u
  return {
    b: { x: 0, y: r + 0.7 * u, a: 'middle' },
    t: { x: 0, y: -(r + 0.62 * u), a: 'middle' },
    l: { x: -aside, y: 0, a: 'end' },
    r: { x: aside, y: 0, a: 'start' },
    tl: { x: -corner, y: -level, a: 'end' },
    tr: { x: corner, y: -level, a: 'start' },
    bl: { x: -corner, y: level, a: 'end' },
    br: { x: corner, y: level, a: 'start' },
  }
}

function body(token: TokenItem, r: number, u: number, colour: string, ink: string): Markup {
  const edge = round2(0.12 * u)
  if (token.kind === 'co')
    return svg`<rect x="${round2(-r)}" y="${round2(-r)}" width="${round2(2 * r)}" height="${round2(2 * r)}" rx="${round2(0.3 * r)}" fill="${colour}" stroke="rgba(255,255,255,.55)" stroke-width="${edge}"/>`
  const wedge = path`M${0.9 * r} ${-0.42 * r}L${1.5 * r} 0L${0.9 * r} ${0.42 * r}Z`
  const ring =
    token.kind === 'gk' &&
    svg`<circle r="${round2(0.74 * r)}" fill="none" stroke="${ink}" stroke-opacity=".45" stroke-width="${round2(0.08 * u)}"/>`
  return svg`<path d="${wedge}" transform="rotate(${round2(token.rot)})" fill="${colour}" stroke="rgba(0,0,0,.3)" stroke-width="${round2(0.08 * u)}"/><circle r="${round2(r)}" fill="${colour}" stroke="rgba(0,0,0,.35)" stroke-width="${edge}"/>${ring}`
}

function number(token: TokenItem, r: number, ink: string): Markup {
  const txt = firstCharacters(String(token.num ?? ''), 3)
  if (!txt) return svg``
  return shapesToSvg([{ txt, x: 0, y: 0, fs: txt.length > 2 ? 0.8 * r : r, color: ink, fw: 700 }])
}

function ball(token: TokenItem, u: number): Markup {
  const { x, y } = ballOffset(token, u)
  // The picture's ball has a radius of .38; here it shows one of .44 view units.
  return svg`<g transform="translate(${round2(x)} ${round2(y)}) scale(${(0.44 * u) / 0.38})">${MATERIALS.ball.d('')}</g>`
}

function roleLabel(token: TokenItem, theme: Theme, u: number): Markup {
  const { x, y, a } = tokenLabelPosition(token, u)
  const halo = theme.light ? '#fff' : 'rgba(0,0,0,.55)'
  return svg`<text x="${round2(x)}" y="${round2(y + 0.25 * u)}" text-anchor="${a}" font-size="${round2(0.72 * u)}" font-family="${BOARD_FONT}" font-weight="700" letter-spacing="${round2(0.03 * u)}" fill="${theme.ink}" stroke="${halo}" stroke-width="${round2(0.18 * u)}" stroke-linejoin="round" paint-order="stroke">${firstCharacters(String(token.label), 8).toUpperCase()}</text>`
}

/** Counts whole characters: half an emoji would make the picture unreadable. */
function firstCharacters(text: string, count: number): string {
  return [...text].slice(0, count).join('')
}
