import { beforeEach, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { markState } from '../../model/board.ts'
import { deepClone } from '../../model/records.ts'
import { board, token } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { mergeBoards } from './merge-boards.ts'

vi.useFakeTimers()
beforeEach(() => vi.setSystemTime('2026-03-01'))

type Library = Map<string, Board>

function keep(library: Library, ...boards: readonly Board[]): void {
  for (const board of boards) library.set(board.id, board)
}

/** What a coach has drawn is its title here, and one thing more on the board. */
function draw(library: Library, id: string, title: string, more: Partial<Board> = {}): void {
  const drawn = { ...deepClone(library.get(id) ?? board(id, { updated: Date.now() })), ...more, title }
  drawn.items = [...drawn.items, token(title)]
  vi.advanceTimersByTime(1000)
  markState(drawn)
  keep(library, drawn)
}

/** Answers what it changes. */
function restore(library: Library, file: Iterable<Board>, withOutdated = false): Board[] {
  vi.advanceTimersByTime(1000)
  const { merged, outdated } = mergeBoards(library, deepClone([...file]))
  const changes = withOutdated ? [...merged, ...outdated] : merged
  keep(library, ...changes)
  return changes
}

/** Both make their file before they restore the other's. */
function exchange(one: Library, other: Library): void {
  const files = [[...one.values()], [...other.values()]] as const
  restore(one, files[1])
  restore(other, files[0])
}

const titles = (library: Library) => [...library.values()].map(({ title }) => title)

test('boards go between three devices in whatever order: no drawing is lost, or comes twice', () => {
  for (let seed = 1; seed <= 300; seed++) {
    const random = randomNumbers(seed)
    const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
    const devices: Library[] = [new Map(), new Map(), new Map()]
    const files: Board[][] = []
    /** Each drawing, and what it was made from. */
    const drawings = new Map<string, string | undefined>()
    const drawingsOn = (boards: Iterable<Board>) =>
      [...boards].map(({ title }) => title.replace(' (copia)', ''))
    const goesOnFrom = (drawing: string | undefined, earlier: string): boolean =>
      drawing === earlier || (drawing !== undefined && goesOnFrom(drawings.get(drawing), earlier))

    for (let step = 0; step < 30; step++) {
      const device = pick(devices)
      const action = random()
      if (action < 0.5) {
        const name = `d${drawings.size}`
        const own = action < 0.1 ? undefined : pick([...device.values()])
        // A thing or two of the old drawing may stay.
        const isReused = action > 0.42
        const { items = [] } = own ?? {}
        const few = items.slice(pick([items.length, Math.floor(items.length / 2) + 1]))
        drawings.set(name, own && !isReused ? drawingsOn([own])[0] : undefined)
        draw(device, own?.id ?? name, name, isReused ? { items: few } : {})
      } else if (action < 0.75 || !files.length) files.push([...device.values()])
      else {
        const file = pick(files)
        const withOutdated = random() < 0.3
        const before = drawingsOn([...device.values(), ...file])
        restore(device, file, withOutdated)
        const after = drawingsOn(device.values())
        const lost = before.filter(drawing => !after.some(later => goesOnFrom(later, drawing)))
        const again = restore(device, file, withOutdated)
        expect([lost, after.length, again], `walk ${seed}`).toEqual([[], new Set(after).size, []])
      }
    }

    // All make their files before they restore the others': after that there is nothing new for anybody.
    for (const isSettled of [false, false, true]) {
      const all = devices.map(device => [...device.values()])
      for (const device of devices)
        for (const file of all) {
          const changes = restore(device, file)
          if (isSettled) expect(changes, `walk ${seed}`).toEqual([])
        }
    }
    const [one, ...others] = devices.map(device =>
      [...device].map(([id, { title }]) => `${id} ${title}`).sort(),
    )
    for (const other of others) expect(other, `walk ${seed}`).toEqual(one)
  }
})

test('what one side has drawn on goes to the other, wherever it was filed there', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, 'a', 'Salidas')
  restore(phone, laptop.values())
  phone.get('a')!.folder = 'cadete'
  for (const [from, to, title] of [
    [laptop, phone, 'Salidas por alto'],
    [phone, laptop, 'Salidas por bajo'],
  ] as const) {
    draw(from, 'a', title)
    restore(to, from.values())
    expect(titles(to)).toEqual([title])
  }
  expect([phone.get('a')!.folder, laptop.get('a')!.folder]).toEqual(['cadete', 'cadete'])
})

test('an example that nobody has touched gives way, and takes no place', () => {
  const example = () => board('ej-blocaje', { example: true, updated: Date.now() })
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  keep(laptop, example())
  vi.advanceTimersByTime(1000)
  keep(phone, example())
  draw(phone, 'ej-blocaje', 'Blocaje', { example: false })
  restore(phone, laptop.values())
  restore(laptop, phone.values())
  expect([titles(phone), titles(laptop)]).toEqual([['Blocaje'], ['Blocaje']])
})

test('an exercise keeps its phases together, whoever drew which', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  const exercises = (library: Library) =>
    [...library.values()].map(({ ex, exN, title }) => `${ex} ${exN} ${title}`).sort()
  draw(laptop, 'a', 'Inicio')
  restore(phone, laptop.values())
  // The phone adds a phase, the laptop draws on the first.
  Object.assign(phone.get('a')!, { ex: 'a', exN: 1 })
  draw(phone, 'b', 'Fase', { ex: 'a', exN: 2 })
  draw(laptop, 'a', 'Inicio 2')
  exchange(laptop, phone)
  for (const library of [laptop, phone]) expect(exercises(library)).toEqual(['a 1 Inicio 2', 'a 2 Fase'])

  // Both draw on all.
  for (const [library, title] of [
    [phone, 'Tiro'],
    [laptop, 'Tiro'],
  ] as const)
    for (const id of ['a', 'b']) draw(library, id, title, { legend: library === phone })
  exchange(laptop, phone)
  for (const library of [laptop, phone])
    expect(exercises(library)).toEqual([
      'a 1 Tiro',
      'a 2 Tiro',
      'a-copia 1 Tiro (copia)',
      'a-copia 2 Tiro (copia)',
    ])
})

test('an old backup brings back what was drawn on since only if the coach wants it', () => {
  const library: Library = new Map()
  draw(library, 'a', 'Noviembre')
  const backup = [...library.values()]
  draw(library, 'a', 'Diciembre')
  expect(restore(library, backup)).toEqual([])
  for (const titles of [['Noviembre'], []])
    expect(restore(library, backup, true).map(({ title }) => title)).toEqual(titles)
})

test('who uses a board again for another drill takes nobody’s drawing, and a copy is called one once', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, 'a', 'Centros (copia)')
  restore(phone, laptop.values())
  draw(phone, 'a', 'Juego de pies', { items: [] })
  draw(phone, 'a', 'Juego de pies con rival')
  restore(laptop, phone.values())
  expect(titles(laptop)).toEqual(['Juego de pies con rival', 'Centros (copia)'])
})
