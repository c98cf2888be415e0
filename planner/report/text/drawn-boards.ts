import type { StoredRecord } from '../../core/base/stored.ts'
import { nearest } from './geometry.ts'
import { attached, line, material, token } from './test-boards.ts'

type Drawn = ReturnType<typeof token>

/** Metres from an item within which an arrow's end is tied to it. */
const TIED = 1

/**
 * Makes a board from a few words. Each of the `items` has a name and one or more positions in metres:
 *
 *     'P1 0,1'  'L1 0,13'  'r9 4,18 ball'  'cone -2,5 0,5 2,5'  'zone A -5,3'
 *
 * - P1 is a goalkeeper, PE1 a waiting one, RIV1 a rival one, AUX1 a helping one. L1 is a "lanzador"; E and EP are coaches.
 * - c7 is a teammate and r9 a rival, with their shirt numbers. "ca" and "cb" are teammates without a number, "c9a" and "c9b"
 *   two with the same one.
 *
 * A person with several positions moves from one to the next; arrows call the second one "P1.2". The last position may be
 * followed by what a goalkeeper does there: 'P1 0,1 catch'.
 *
 * Each of the `arrows` leads from an item to another one, or to a position. It may say how a goalkeeper's movement ends:
 *
 *     'L1 shot 2.6,0.2'  'P1 gk P1.2 dive'
 *
 * If there is an item at an arrow's end, the arrow is tied to it, as in the board app.
 */
export function drawnBoard(
  view: string,
  items: readonly string[],
  arrows: readonly string[],
  firstNumber = 1,
) {
  const all = items.flatMap(drawnItems)
  const end = (at: string) => {
    const item = all.find(item => item.id === at)
    if (!item && !at.includes(',')) throw new Error(`There is no ${at} on the board.`)
    if (item) return item as Drawn
    const [x, y] = spotOf(at)
    const anchors = all.filter((item): item is Drawn => item.t !== 'zone')
    return nearest(anchors, { x, y }, TIED) ?? ([x, y] as const)
  }
  const lines = arrows.map((arrow, at) => {
    const [from, kind, to, fin] = arrow.split(' ')
    return line(kind!, end(from!), end(to!), { n: kind === 'dim' ? undefined : firstNumber + at, fin })
  })
  return attached([...all, ...lines], view)
}

const GOALKEEPERS: Readonly<Record<string, StoredRecord>> = {
  P: { color: '#F2C230', rot: 90 },
  PE: { color: '#9AA3AD', rot: 90 },
  RIV: { color: '#D8443A', rot: -90 },
  AUX: { color: '#4FC3F0', rot: -90 },
}

function drawnItems(words: string): StoredRecord[] {
  const [name = '', ...rest] = words.split(' ')
  if (name === 'zone') {
    const [x, y] = spotOf(rest[1]!)
    return [{ t: 'zone', name: rest[0], x, y, w: 4, h: 4 }]
  }
  const spots = rest.filter(word => word.includes(',')).map(spotOf)
  const act = rest.find(word => !word.includes(',') && word !== 'ball')
  const idAt = (at: number) => (at ? `${name}.${at + 1}` : name)
  const person = personOf(name)
  if (!person) return spots.map(([x, y], at) => ({ ...material(name, x, y), id: idAt(at) }))
  return spots.map(([x, y], at) => ({
    ...person,
    id: idAt(at),
    x,
    y,
    ...(spots.length > 1 && { pg: name, ps: at + 1 }),
    ...(at === spots.length - 1 && { act }),
    ...(rest.includes('ball') && { ball: true }),
  }))
}

function personOf(name: string): StoredRecord | undefined {
  const [, letters = '', num = ''] = /^([A-Z]+|[cr](?=\d|[a-z]?$))(\d*)/.exec(name) ?? []
  if (letters in GOALKEEPERS) return token('gk', name, 0, 0, { num, ...GOALKEEPERS[letters] })
  if (letters === 'L') return token('aux', name, 0, 0, { color: '#3FCB8E', rot: -90, ball: true })
  if (letters === 'c') return token('pl', '', 0, 0, { num, color: '#FFFFFF', rot: -90 })
  if (letters === 'r') return token('rv', '', 0, 0, { num, color: '#D8443A', rot: -90 })
  if (letters) return token('co', '', 0, 0, { num: letters, color: '#1E2A22', rot: -90 })
  return undefined
}

function spotOf(words: string): readonly [x: number, y: number] {
  const [x = 0, y = 0] = words.split(',').map(Number)
  return [x, y]
}
