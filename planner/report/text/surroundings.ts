import { groupsOf } from '../../core/base/group-by.ts'
import type { Material, Point, Token, View } from './boards.ts'
import { direction, dot } from './geometry.ts'
import { countedNoun, joinList } from './grammar.ts'
import { LEFT, RIGHT } from './places.ts'

/** On which side of `reference` the subject is. The caller adds the name of the reference. */
export function relativeWords(subject: Point, reference: Token | Material, view: View): string {
  const [dx, dy] = [subject.x - reference.x, subject.y - reference.y]
  if (Math.hypot(dx, dy) < 0.5) return 'junto a'
  if (Math.abs(dx) >= 0.8 * Math.abs(dy)) return `${dx < 0 ? LEFT : RIGHT} de`
  if (view === 'libre') return dy < 0 ? 'más arriba que' : 'más abajo que'
  // Goalkeepers look out of the goal, others at it.
  return dy < 0 === (reference.kind !== 'gk') ? 'delante de' : 'detrás de'
}

/** Where somebody is among the materials next to him. */
export function materialsAround(person: Point, materials: readonly Material[], view: View): string {
  const phrases = groupsOf(materials, ({ kind }) => kind).flatMap(alike => {
    const [{ words }, second, third] = alike
    const counted = countedNoun(alike.length, words)
    const ways = alike.map(material => direction(person, material))
    const [relation, ...others] = new Set(alike.map(material => relativeWords(person, material, view)))
    if (others.length === 0) return `${relation} ${counted}`
    if (third) return `${isSurrounded(ways) ? 'rodeado de' : 'junto a'} ${counted}`
    if (second && dot(ways[0]!, ways[1]!) < -0.5) return `entre ${counted}`
    return [relation, ...others].map(side => `${side} ${countedNoun(1, words)}`)
  })
  return joinList(phrases)
}

/** Whether the ways lead all around, with no gap of half a turn between them. */
function isSurrounded(ways: readonly Point[]): boolean {
  const angles = ways.map(({ x, y }) => Math.atan2(y, x)).sort((a, b) => a - b)
  if (angles.length < 3) return false
  return angles.every((angle, at) => (angles[at + 1] ?? angles[0]! + 2 * Math.PI) - angle < Math.PI)
}
