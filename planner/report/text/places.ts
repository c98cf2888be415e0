import type { Material, Point, Token, View } from './boards.ts'
import { direction, distance, dot, facing, nearDistance } from './geometry.ts'
import { countedNoun, indefiniteNoun, joinFilled, joinList } from './grammar.ts'
import { groupBy } from './group-by.ts'

/** Places in words. A place has at most two parts, a zone and a side, with ", " between them. */

export const LEFT = 'a la izquierda'
export const RIGHT = 'a la derecha'
export const CENTRE = 'en el centro'

export function placeWords(point: Point, view: View): string {
  return view === 'libre' ? placeByThirds(point) : placeByGoal(point)
}

function placeByGoal({ x, y }: Point): string {
  const across = Math.abs(x)
  if (y < -0.4) return 'detrás de la portería'
  if (y <= 1.4 && across < 1.2) return 'en el centro de la portería'
  if (y <= 1.4 && across <= 4.2) return `en la portería, junto al palo ${x < 0 ? 'izquierdo' : 'derecho'}`
  if (y <= 5.5 && across <= 9.16) return `en el área pequeña, ${sideWords(x)}`
  if (y <= 16.5) return `${across <= 20.16 ? 'dentro' : 'fuera'} del área, ${sideWords(x)}`
  if (y <= 26 && across <= 20.16) return `en la frontal del área, ${sideWords(x)}`
  return `lejos de la portería, ${sideWords(x)}`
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

/** The side of the reference on which the subject is; the caller appends the reference. */
function relativeWords(subject: Point, reference: Point, view: View): string {
  const dx = subject.x - reference.x
  const dy = subject.y - reference.y
  if (Math.abs(dx) >= 0.8 * Math.abs(dy)) return `${dx < 0 ? LEFT : RIGHT} de`
  if (view === 'libre') return dy < 0 ? 'por encima de' : 'por debajo de'
  return dy < 0 ? 'delante de' : 'detrás de'
}

/** As `relativeWords`, but "junto a" for a person who is near. */
export function neighbourWords(subject: Point, reference: Point, view: View): string {
  return distance(subject, reference) <= nearDistance ? 'junto a' : relativeWords(subject, reference, view)
}

/** "a la izquierda de un cono". */
export function besideMaterial(person: Point, material: Material, view: View): string {
  return `${relativeWords(person, material, view)} ${indefiniteNoun(material.words.singular)}`
}

/** Where a person stands among the materials next to them. */
export function materialsAround(person: Point, materials: readonly Material[], view: View): string {
  const phrases = groupBy(materials, material => material.kind).map(alike => {
    const [first, second] = alike
    if (alike.length > 2) return `rodeado de ${countedNoun(alike.length, first.words)}`
    const opposite = second && dot(direction(person, first), direction(person, second)) < -0.5
    if (opposite) return `entre dos ${first.words.plural}`
    return joinList(alike.map(material => besideMaterial(person, material, view)))
  })
  return joinList(phrases)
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

export function towardsPlace(place: string): string {
  return place.startsWith('lejos') ? place : `hacia ${place.replace(/^en /, '')}`
}

/** A movement as the person who makes it sees it; nothing for a very short one. */
export function directionWords(token: Token, move: Point): string {
  if (Math.hypot(move.x, move.y) < 0.6) return ''
  const ahead = facing(token.rot ?? (token.kind === 'gk' ? 90 : -90))
  const forward = dot(move, ahead)
  const side = dot(move, { x: -ahead.y, y: ahead.x })
  return joinFilled(
    [
      Math.abs(forward) > 0.6 * Math.abs(side) && (forward > 0 ? 'hacia delante' : 'hacia atrás'),
      Math.abs(side) > 0.6 * Math.abs(forward) && (side > 0 ? 'a su derecha' : 'a su izquierda'),
    ],
    ' y ',
  )
}
