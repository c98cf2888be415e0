import type { Point, Token, View } from './boards.ts'
import { distance, dot, facing } from './geometry.ts'
import { joinFilled } from './grammar.ts'

/** Places in words. A place has at most two parts, a zone and a side, with ", " between them. */

export const LEFT = 'a la izquierda'
export const RIGHT = 'a la derecha'
export const CENTRE = 'en el centro'
export const BEHIND_GOAL = 'detrás de la portería'

export function placeWords(point: Point, view: View): string {
  return view === 'libre' ? placeByThirds(point) : placeByGoal(point)
}

function placeByGoal({ x, y }: Point): string {
  const across = Math.abs(x)
  if (isCorner({ x, y })) return `en el córner, ${sideWords(x)}`
  if (y < -0.4 && across <= 4.2) return BEHIND_GOAL
  if (y < -0.4)
    return `${across < 2 * POST ? 'junto a la portería' : 'en la línea de fondo'}, ${sideWords(x)}`
  if (y <= 1.4 && across < POST / 2) return 'en el centro de la portería'
  if (y <= 1.4 && across <= 4.2) return `en la portería, junto al palo ${goalSide(x)}`
  if (y <= 5.5 && across <= 9.16) return `en el área pequeña, ${sideWords(x)}`
  if (y <= 16.5 && across <= 20.16) return `dentro del área, ${sideWords(x)}`
  if (y <= 16.5) return `fuera del área, ${sideWords(x)}`
  if (y <= 26 && across <= 20.16) return `en la frontal del área, ${sideWords(x)}`
  return `lejos de la portería, ${sideWords(x)}`
}

export function isCorner({ x, y }: Point): boolean {
  return y <= 3 && Math.abs(x) >= 30
}

/** Metres from the middle of a goal to its posts, and from a post to whoever waits beside the goal. */
export const POST = 3.66
export const BESIDE_POST = 2.6

function goalSide(x: number): string {
  return x < 0 ? 'izquierdo' : 'derecho'
}

/** Where a goalkeeper stands: the place, or half-way to a post, or beside it. */
export function keeperPlace({ x, y }: Point): string {
  const across = Math.abs(x)
  if (across > POST && across <= POST + BESIDE_POST && y >= -1.5 && y <= 2.6)
    return `junto al palo ${goalSide(x)}, por fuera`
  const isHalfway = across >= 1.3 && across < 2.4 && y >= -0.4 && y <= 2.6
  return isHalfway ? `en la portería, ${x < 0 ? LEFT : RIGHT}` : placeByGoal({ x, y })
}

function sideWords(x: number): string {
  if (Math.abs(x) < 2.5) return CENTRE
  return x < 0 ? LEFT : RIGHT
}

const FREE_FIELD = { left: -33.8, top: -10.45, width: 67.6, height: 42.9 }

function placeByThirds({ x, y }: Point): string {
  const { left, top, width, height } = FREE_FIELD
  const vertical = outerThird((y - top) / height, 'en la parte de arriba', 'en la parte de abajo')
  return joinFilled([vertical, outerThird((x - left) / width, LEFT, RIGHT)], ', ') || CENTRE
}

function outerThird(fraction: number, first: string, last: string): string {
  if (fraction < 1 / 3) return first
  return fraction > 2 / 3 ? last : ''
}

/** A place and a relation, without saying the same side twice in a row. */
export function combinePlaces(place: string, relation: string): string {
  const side = [LEFT, RIGHT].find(side => relation.startsWith(`${side} de `))
  return joinFilled([side ? withoutSide(place, side) : place, relation], ', ')
}

export function withoutSide(place: string, side: string): string {
  return joinFilled(
    place.split(', ').filter(part => part !== side),
    ', ',
  )
}

/** Metres from the goal line to the halfway line. */
const HALFWAY = 52.5

/** A spot to which a ball or a player goes, as a noun: "el lado derecho del área". */
export function spotWords(point: Point, view: View): string {
  if (view === 'libre') return placeByThirds(point).replace(/^(?:en|a) /, '')
  const { x, y } = point
  const across = Math.abs(x)
  const side = x < 0 ? 'izquierdo' : 'derecho'
  if (y <= 1.4 && across <= 4.2) return 'la portería'
  if (y < -0.4) return 'la línea de fondo'
  if (across > 20.16) return `la banda ${x < 0 ? 'izquierda' : 'derecha'}`
  const { name: zone, middle } = ZONES.find(({ depth, width }) => y <= depth && across <= width)!
  if (across >= middle) return `el lado ${side} de ${zone}`
  return zone === 'el área' ? 'el centro de el área' : zone
}

/** `middle` are the metres to either side that have no side. */
const ZONES = [
  { depth: 5.5, width: 9.16, middle: 2.5, name: 'el área pequeña' },
  { depth: 16.5, width: 20.16, middle: POST, name: 'el área' },
  { depth: 26, width: 20.16, middle: POST, name: 'la frontal' },
  { depth: HALFWAY, width: Infinity, middle: POST, name: 'el medio campo' },
  { depth: Infinity, width: Infinity, middle: POST, name: 'el campo contrario' },
]

/** What tells two or three apart that stand side by side; nothing where they don't. */
export function sideNames<T extends Point>(items: readonly T[]): ReadonlyMap<T, string> | undefined {
  const inOrder = items.toSorted((a, b) => a.x - b.x)
  const names = SIDE_NAMES[items.length]
  const areApart = inOrder.every((item, at) => at === 0 || item.x - inOrder[at - 1]!.x > 1)
  return names && areApart ? new Map(inOrder.map((item, at) => [item, names[at]!])) : undefined
}

const SIDE_NAMES: Readonly<Record<number, readonly string[]>> = {
  2: ['de la izquierda', 'de la derecha'],
  3: ['de la izquierda', 'del centro', 'de la derecha'],
}

const GOAL: Point = { x: 0, y: 0 }

/** How many metres nearer to a spot each one of a way has to lead that goes towards it. */
const TOWARDS = 0.86

export function isTowards(from: Point, to: Point, spot = GOAL): boolean {
  return distance(from, spot) - distance(to, spot) > TOWARDS * distance(from, to)
}

/** Where a player goes: to another zone or, within one, which way as the board is seen. */
export function wayWords(from: Point, to: Point, view: View): string {
  const [home, spot] = [from, to].map(point => spotWords(point, view)) as [string, string]
  const zoneOf = (words: string) => words.replace(/^el (?:lado \w+|centro) de /, '')
  if (zoneOf(spot) !== zoneOf(home)) return `hasta ${spot}`
  const heading = headingWords(from, to)
  if (view === 'libre') return heading
  if (isTowards(from, to)) return 'hacia la portería'
  if (heading.startsWith('hacia la')) return Math.abs(to.x) < 2.5 ? 'hacia el centro' : heading
  // Forwards for whoever builds up, and backwards for whoever attacks this goal.
  if (to.y < from.y) return 'hacia la línea de fondo'
  return to.y < HALFWAY ? 'hacia el medio campo' : 'hacia la portería contraria'
}

/** A direction as the board is seen. */
export function headingWords(from: Point, to: Point): string {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  if (Math.abs(dx) > Math.abs(dy)) return `hacia la ${dx < 0 ? 'izquierda' : 'derecha'}`
  return dy < 0 ? 'hacia arriba' : 'hacia abajo'
}

/** Metres that a goalkeeper goes and is still there to save what comes: no place is told for so short a way. */
export const SHORT_WAY = 3.5

/** Where a goalkeeper goes who leaves the middle or comes from a side, as places are told; nothing for a short way. */
export function keeperWay(from: Point, to: Point): string {
  if (!isAside(from) && (!isAside(to) || distance(from, to) < SHORT_WAY)) return ''
  if (!isAside(to)) return 'hacia el centro'
  const [home, spot] = [from, to].map(point => spotWords(point, 'goal')) as [string, string]
  const isStraight = 2 * Math.abs(to.x - from.x) < Math.abs(to.y - from.y)
  if (isAside(from) && isStraight) return to.y > from.y ? 'hacia delante' : 'hacia la portería'
  if (home !== spot || !isAside(from))
    return `hasta ${spot === 'la portería' ? `el palo ${goalSide(to.x)}` : spot}`
  if (from.x * to.x < 0) return 'hasta el otro palo'
  if (Math.abs(to.x - from.x) < Math.abs(to.y - from.y)) return ''
  return Math.abs(to.x) < Math.abs(from.x) ? 'hacia el centro' : 'hacia fuera'
}

/** Whether somebody has left the middle. */
export function isAside({ x, y }: Point): boolean {
  return y < -0.4 || Math.abs(x) >= (y <= 1.4 ? POST / 2 : 2.5)
}

/** Where somebody stands who is still in the same place, but not at the same spot. */
export function shiftWords(from: Point, to: Point, view: View): string {
  const [dx, dy] = [to.x - from.x, to.y - from.y]
  if (Math.abs(dx) > Math.abs(dy)) return `más ${dx < 0 ? LEFT : RIGHT}`
  if (view === 'libre') return dy < 0 ? 'más arriba' : 'más abajo'
  return dy < 0 ? 'más cerca de la portería' : 'más lejos de la portería'
}

export interface Direction {
  /** "hacia delante" or "hacia atrás", "a su derecha" or "a su izquierda"; empty where the movement has none of it. */
  readonly along: string
  readonly aside: string
}

/** A movement as the person who makes it sees it; nothing for a very short one. */
export function directionOf(token: Token, move: Point): Direction {
  const ahead = facing(token.rot)
  const forward = dot(move, ahead)
  const side = dot(move, { x: -ahead.y, y: ahead.x })
  const isShort = Math.hypot(forward, side) < 0.6
  const prevails = (one: number, other: number) => !isShort && Math.abs(one) > 0.6 * Math.abs(other)
  return {
    along: prevails(forward, side) ? (forward > 0 ? 'hacia delante' : 'hacia atrás') : '',
    aside: prevails(side, forward) ? (side > 0 ? 'a su derecha' : 'a su izquierda') : '',
  }
}
