import { beforeEach, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { markState } from '../../model/board.ts'
import { deepClone } from '../../model/records.ts'
import { board } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { isOutdated, mergeBoards } from './merge-boards.ts'

vi.useFakeTimers()
beforeEach(() => vi.setSystemTime('2026-03-01'))

type Library = Map<string, Board>

function keep(library: Library, ...boards: readonly Board[]): void {
  for (const board of boards) library.set(board.id, board)
}

/** What a coach has drawn is its title here. */
function draw(library: Library, id: string, title: string, more: Partial<Board> = {}): void {
  const drawn = { ...deepClone(library.get(id) ?? board(id, { updated: Date.now() })), ...more, title }
  vi.advanceTimersByTime(1000)
  markState(drawn)
  keep(library, drawn)
}

function restore(library: Library, file: Iterable<Board>, withOutdated = false): void {
  vi.advanceTimersByTime(1000)
  const boards = deepClone([...file]).filter(board => withOutdated || !isOutdated(board, library))
  keep(library, ...mergeBoards(library, boards))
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
    const drawingsOn = (library: Library) => titles(library).map(title => title.replace(' (copia)', ''))
    const goesOnFrom = (drawing: string | undefined, earlier: string): boolean =>
      drawing === earlier || (drawing !== undefined && goesOnFrom(drawings.get(drawing), earlier))

    for (let step = 0; step < 30; step++) {
      const device = pick(devices)
      const action = random()
      if (action < 0.5) {
        const place = Math.floor(random() * (device.size + 1))
        const name = `d${drawings.size}`
        drawings.set(name, drawingsOn(device)[place])
        draw(device, [...device.keys()][place] ?? name, name)
      } else if (action < 0.75 || !files.length) files.push([...device.values()])
      else {
        const file = pick(files)
        const withOutdated = random() < 0.3
        const before = [...drawingsOn(device), ...drawingsOn(new Map(file.map(board => [board.id, board])))]
        restore(device, file, withOutdated)
        const after = drawingsOn(device)
        const lost = before.filter(drawing => !after.some(later => goesOnFrom(later, drawing)))
        restore(device, file, withOutdated)
        expect([lost, after.length, drawingsOn(device)], `walk ${seed}`).toEqual([
          [],
          new Set(after).size,
          after,
        ])
      }
    }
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

test('an exercise whose phases were drawn on both sides is there twice, each whole', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, 'a', 'Inicio', { ex: 'e', exN: 1 })
  draw(laptop, 'b', 'Fase', { ex: 'e', exN: 2 })
  restore(phone, laptop.values())
  for (const library of [laptop, phone])
    for (const id of ['a', 'b']) draw(library, id, `${id} ${library === phone ? 'phone' : 'laptop'}`)
  restore(phone, laptop.values())
  const phases = [...phone.values()].map(({ ex, exN, title }) => [ex === 'e', exN, title])
  expect(phases).toEqual([
    [true, 1, 'a laptop'],
    [true, 2, 'b laptop'],
    [false, 1, 'a phone (copia)'],
    [false, 2, 'b phone (copia)'],
  ])
  expect(new Set([...phone.values()].map(({ ex }) => ex)).size).toBe(2)
})

test('two exercises that grew from one board keep their first phase', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, 'a', 'Inicio')
  restore(phone, laptop.values())
  for (const [library, ex] of [
    [laptop, 'l'],
    [phone, 'p'],
  ] as const) {
    Object.assign(library.get('a')!, { ex, exN: 1 })
    draw(library, `${ex}2`, 'Fase', { ex, exN: 2 })
  }
  restore(phone, laptop.values())
  const phases = [...phone.values()].map(({ ex, exN }) => `${ex}${exN}`)
  expect(phases.sort()).toEqual(['l1', 'l2', 'p1', 'p2'])
})
