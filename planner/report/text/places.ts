import type { Line, Point, View } from './boards.ts'
import { dot } from './geometry.ts'
import { joinFilled } from './grammar.ts'

/** Places in words. A place has at most two parts, a zone and a side, with ", " between them. */

export const LEFT = 'a la izquierda'
export const RIGHT = 'a la derecha'
export const CENTRE = 'en el centro'

export function placeWords(point: Point, view: View): string {
  return view === 'libre' ? placeByThirds(point) : placeByGoal(point)
}

/** The limits are those of the goal, the goal area and the penalty area, in metres. */
function placeByGoal({ x, y }: Point): string {
  const across = Math.abs(x)
  if (y < -0.4) return across < 7.3 ? 'detrás de la portería' : `en la línea de fondo, ${sideWords(x)}`
  if (y <= 1.4 && across <= 4.2)
    return across < 1.2
      ? 'en el centro de la portería'
      : `en la portería, junto al palo ${x < 0 ? 'izquierdo' : 'derecho'}`
  if (y <= 5.5 && across <= 9.16) return `en el área pequeña, ${sideWords(x)}`
  if (y <= 16.5) return `${across <= 20.16 ? 'dentro' : 'fuera'} del área, ${sideWords(x)}`
  if (y <= 26 && across <= 20.16) return `en la frontal del área, ${sideWords(x)}`
  return `lejos de la portería, ${sideWords(x)}`
}

function sideWords(x: number): string {
  if (Math.abs(x) < 2.5) return CENTRE
  return x < 0 ? LEFT : RIGHT
}

/** The board app's field "libre", in metres. */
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

/** Joins a place and a relation, such as "a la izquierda de P1", without naming the same side twice in a row. */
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

/** "hacia el área pequeña, en el centro". In the view "libre", it omits what also holds for the line's beginning. */
export function towardsPlace({ from, to }: Line, view: View, preposition = 'hacia'): string {
  const end = placeWords(to, view)
  const place = view === 'libre' ? placeWords(from, view).split(', ').reduce(withoutSide, end) : end
  if (!place || place.startsWith('lejos')) return place
  return `${preposition} ${place.replace(/^(?:en|a) (?=el |la )/, '')}`
}

/** Which way somebody goes who looks `ahead`: "hacia delante y a su izquierda"; nothing for a very short way. */
export function directionWords(ahead: Point, move: Point): string {
  const forward = dot(move, ahead)
  const side = dot(move, { x: -ahead.y, y: ahead.x })
  if (Math.hypot(forward, side) < 0.6) return ''
  const along = Math.abs(forward) > 0.6 * Math.abs(side) && `hacia ${forward > 0 ? 'delante' : 'atrás'}`
  const aside = Math.abs(side) > 0.6 * Math.abs(forward) && `a su ${side > 0 ? 'derecha' : 'izquierda'}`
  return joinFilled([along, aside], ' y ')
}
