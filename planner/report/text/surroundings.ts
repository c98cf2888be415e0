import { groupsOf } from '../../core/base/group-by.ts'
import type { Material, Point, Token, View } from './boards.ts'
import { atSpotDistance, direction, distance, dot, facing, nearDistance } from './geometry.ts'
import { IN_FIELD } from './goals.ts'
import { another, countedNoun, joinList } from './grammar.ts'
import { isAuxKeeper } from './people.ts'
import { LEFT, RIGHT } from './places.ts'

/** Metres on a free field within which somebody is near another, if not next to him. */
const CLOSE = 10

/** The side of another person on which somebody stands, if that tells where; the caller names that one. */
export function neighbourWords(subject: Point, reference: Point, view: View): string {
  const away = distance(subject, reference)
  if (away <= nearDistance) return 'junto a'
  if (view === 'libre' && away > CLOSE) return ''
  const [dx, dy] = [subject.x - reference.x, subject.y - reference.y]
  if (Math.abs(dx) >= 0.8 * Math.abs(dy)) return `${dx < 0 ? LEFT : RIGHT} de`
  if (view === 'libre') return 'cerca de'
  return dy < 0 ? 'delante de' : 'detrás de'
}

/** Balls are there to be played and bands to be worn, wherever exactly they lie. */
const WORN = ['banda', 'miniband', 'paracaidas']
const PLAYED = ['ball', 'medball', 'tenis', 'reac']

/** Metres from a goalkeeper within which a ball is his; he has to dive for one farther away. */
const AT_FEET = 1.35

/** What somebody stands on whose token lies on it. */
const STOOD_ON = ['bosu', 'plato', 'steps', 'fitball', 'mat']

const PENALTY_SPOT = { x: 0, y: 11 }

/** Whether somebody has a material, which then tells nothing of where they stand. */
export function isHeld(person: Token, material: Material, view: View): boolean {
  if ([...WORN, 'balls'].includes(material.kind)) return true
  const serves = person.kind !== 'gk' || isAuxKeeper(person) || (view === 'goal' && person.y > IN_FIELD)
  return PLAYED.includes(material.kind) && (serves || distance(person, material) <= AT_FEET)
}

/** Where a person stands among the materials next to them. */
export function materialsAround(person: Token, materials: readonly Material[], view: View): string {
  const phrases = groupsOf(materials, ({ kind }) => kind).map(alike => {
    const [first, second] = alike
    const counted = countedNoun(alike.length, first.words)
    if (alike.some(material => isHeld(person, material, view))) {
      const isOnSpot = view === 'goal' && !second && distance(first, PENALTY_SPOT) < 0.6
      // Whether the one that he is drawn with is among them, nobody knows.
      if (second && first.kind === 'ball' && person.ball) return `con varios ${first.words.plural}`
      return `con ${counted}${isOnSpot ? ' en el punto de penalti' : ''}`
    }
    const isOnIt = !second && STOOD_ON.includes(first.kind) && distance(person, first) <= atSpotDistance
    return isOnIt ? `sobre ${counted}` : amongAlike(person, alike, view)
  })
  return joinPhrases(phrases)
}

/** One of the four sides of somebody. */
interface Side {
  readonly way: Point
  /** Places the person by what lies there. */
  readonly tell: (what: string) => string
}

/** How much of a way has to lead to a side for what lies there to be on it. */
const ON_SIDE = 0.45

/** "entre dos conos", "rodeado de cuatro conos", "con un cono delante y otro a su izquierda". */
function amongAlike(person: Token, alike: readonly [Material, ...Material[]], view: View): string {
  const { words } = alike[0]
  const ways = alike.map(material => direction(person, material))
  const sides = sidesOf(person, view)
  const common = sideOf(sides, ways)
  const counted = countedNoun(alike.length, words)
  // On a free field nobody knows which way a goalkeeper looks before there is a ball.
  const near = person.kind === 'gk' && view === 'libre' && `con ${counted} al lado`
  if (ways.every(way => dot(way, common.way) > ON_SIDE)) return near || common.tell(counted)
  if (isSurrounded(ways)) return `rodeado de ${counted}`

  const groups = groupsOf(ways, way => sideOf(sides, [way]))
  const [one, other] = groups.map(([way]) => sideOf(sides, [way]).way)
  if (groups.length === 2 && dot(one!, other!) < -0.5) return `entre ${counted}`
  if (near) return near
  const told = groups.map((group, at) => {
    const count = group.length
    return sideOf(sides, [group[0]]).tell(at > 0 ? another(count, words) : countedNoun(count, words))
  })
  return joinPhrases(told)
}

/** Clockwise from ahead: goalkeepers have them as they see it, others as the field is seen. */
function sidesOf({ kind, rot }: Token, view: View): Side[] {
  const isKeeper = kind === 'gk'
  const { x, y } = facing(isKeeper ? rot : 90)
  const along = view === 'libre' ? ['junto a', 'junto a'] : ['delante de', 'detrás de']
  const sides = [
    { way: { x, y }, own: 'delante', seen: along[0] },
    { way: { x: -y, y: x }, own: 'a su derecha', seen: `${RIGHT} de` },
    { way: { x: -x, y: -y }, own: 'detrás', seen: along[1] },
    { way: { x: y, y: -x }, own: 'a su izquierda', seen: `${LEFT} de` },
  ]
  return sides.map(({ way, own, seen }) => ({
    way,
    tell: what => (isKeeper ? `con ${what} ${own}` : `${seen} ${what}`),
  }))
}

/** The side to which all the ways lead, as far as there is one; in doubt it is left or right. */
function sideOf(sides: readonly Side[], ways: readonly Point[]): Side {
  const leaning = (side: Side, at: number) =>
    Math.min(...ways.map(way => dot(way, side.way))) * (at % 2 ? 1.25 : 1)
  const least = sides.map(leaning)
  return sides[least.indexOf(Math.max(...least))]!
}

/** Whether no half of the way round is free. */
export function isSurrounded(ways: readonly Point[]): boolean {
  const angles = ways.map(({ x, y }) => Math.atan2(y, x)).sort((a, b) => a - b)
  if (angles.length < 3) return false
  return angles.every((angle, at) => (angles[at + 1] ?? angles[0]! + 2 * Math.PI) - angle < 0.95 * Math.PI)
}

/** "con un cono delante y otro detrás, y un balón a su derecha". */
function joinPhrases(phrases: readonly string[]): string {
  const parts = phrases.map((phrase, at) => {
    const [preposition = ''] = /^(?:con|entre) /.exec(phrase) ?? []
    return phrases[at - 1]?.startsWith(preposition) ? phrase.slice(preposition.length) : phrase
  })
  const hasLists = parts.length > 1 && parts.some(part => part.includes(' y '))
  return hasLists ? `${parts.slice(0, -1).join(', ')}, y ${parts.at(-1)}` : joinList(parts)
}
