import { groupsOf } from '../../core/base/group-by.ts'
import type { Material, Point, Token, View } from './boards.ts'
import { direction, distance, dot, facing, nearDistance } from './geometry.ts'
import { IN_FIELD } from './goals.ts'
import { another, countedNoun, joinList } from './grammar.ts'
import { isAuxKeeper } from './people.ts'
import { LEFT, RIGHT } from './places.ts'

/** The side of another person on which somebody stands; the caller names that one. */
export function neighbourWords(subject: Point, reference: Point, view: View): string {
  if (distance(subject, reference) <= nearDistance) return 'junto a'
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

/** What somebody stands on whose token lies on it, by the metres between the two. */
const STOOD_ON = ['bosu', 'plato', 'steps', 'fitball', 'mat']
const ON_IT = 1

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
      return `con ${counted}${isOnSpot ? ' en el punto de penalti' : ''}`
    }
    const isOnIt = !second && STOOD_ON.includes(first.kind) && distance(person, first) < ON_IT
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
  const sides = sidesOf(person, view, distance(person, alike[0]) <= nearDistance)
  const common = sideOf(sides, ways)
  const counted = countedNoun(alike.length, words)
  if (ways.length === 1 || ways.every(way => dot(way, common.way) > ON_SIDE)) return common.tell(counted)
  if (isSurrounded(ways)) return `rodeado de ${counted}`

  const groups = groupsOf(ways, way => sideOf(sides, [way]))
  const [one, other] = groups.map(([way]) => sideOf(sides, [way]).way)
  if (groups.length === 2 && dot(one!, other!) < -0.5) return `entre ${counted}`
  const told = groups.map((group, at) => {
    const count = group.length
    return sideOf(sides, [group[0]]).tell(at > 0 ? another(count, words) : countedNoun(count, words))
  })
  return joinPhrases(told)
}

/** Clockwise from ahead, as the field is seen; on one with a goal, goalkeepers have all of it as they see it. */
function sidesOf({ kind, rot = 90, x: across }: Token, view: View, isNear: boolean): Side[] {
  const isKeeper = kind === 'gk'
  const { x, y } = facing(isKeeper ? rot : 90)
  const by = view === 'libre' && (isNear ? 'junto a' : 'cerca de')
  // The place of a goalkeeper keeps the side that it has.
  const hasSide = isKeeper && view === 'goal' && Math.abs(across) >= 2.5
  const aside = (way: Point, own: string): Side => {
    if (hasSide || Math.abs(way.x) < 0.7) return { way, tell: what => `con ${what} al lado` }
    if (isKeeper && view === 'goal') return { way, tell: what => `con ${what} a su ${own}` }
    return { way, tell: what => `${way.x < 0 ? RIGHT : LEFT} de ${what}` }
  }
  return [
    { way: { x, y }, tell: what => (isKeeper ? `con ${what} delante` : `${by || 'delante de'} ${what}`) },
    aside({ x: -y, y: x }, 'derecha'),
    {
      way: { x: -x, y: -y },
      tell: what => (isKeeper ? `con ${what} detrás` : `${by || 'detrás de'} ${what}`),
    },
    aside({ x: y, y: -x }, 'izquierda'),
  ]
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
  return angles.every((angle, at) => (angles[at + 1] ?? angles[0]! + 2 * Math.PI) - angle < 0.95 * Math.PI)
}

/** "con un cono delante y otro detrás, y un balón a su derecha". */
function joinPhrases(phrases: readonly string[]): string {
  // Beside what he has before him, left and right would be taken for his own.
  const isSeen = phrases.some(phrase => /^con .* (?:delante|detrás)\b/.test(phrase))
  const told = phrases.map(phrase =>
    isSeen ? phrase.replace(/^a la (?:izquierda|derecha) de (.*)/, 'con $1 al lado') : phrase,
  )
  const parts = told.map((phrase, at) => {
    const [preposition = ''] = /^(?:con|entre) /.exec(phrase) ?? []
    return told[at - 1]?.startsWith(preposition) ? phrase.slice(preposition.length) : phrase
  })
  const hasLists = parts.length > 1 && parts.some(part => part.includes(' y '))
  return hasLists ? `${parts.slice(0, -1).join(', ')}, y ${parts.at(-1)}` : joinList(parts)
}
