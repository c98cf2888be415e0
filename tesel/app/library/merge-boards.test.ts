import { beforeEach, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { markState } from '../../model/board.ts'
import { deepClone } from '../../model/records.ts'
import { board } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { mergeBoards } from './merge-boards.ts'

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

function restore(library: Library, file: Iterable<Board>, withEarlier = false): void {
  vi.advanceTimersByTime(1000)
  const { merged, aside } = mergeBoards(library, deepClone([...file]))
  const copies = aside.filter(({ isEarlier }) => withEarlier || !isEarlier).map(({ copy }) => copy)
  keep(library, ...merged, ...copies)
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
        const withEarlier = random() < 0.3
        const before = [...drawingsOn(device), ...drawingsOn(new Map(file.map(board => [board.id, board])))]
        restore(device, file, withEarlier)
        const after = drawingsOn(device)
        const lost = before.filter(drawing => !after.some(later => goesOnFrom(later, drawing)))
        restore(device, file, withEarlier)
        expect([lost, after.length, drawingsOn(device)], `walk ${seed}`).toEqual([
          [],
          new Set(after).size,
          after,
        ])
      }
    }

    // All make their files before they restore the others'.
    for (let round = 0; round < 2; round++) {
      const all = devices.map(device => [...device.values()])
      for (const device of devices) for (const file of all) restore(device, file)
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

test('an exercise whose phases were drawn on both sides is there twice, each whole', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, 'a', 'Inicio', { ex: 'e', exN: 1 })
  draw(laptop, 'b', 'Fase', { ex: 'e', exN: 2 })
  restore(phone, laptop.values())
  draw(phone, 'a', 'a phone')
  for (const id of ['a', 'b']) draw(laptop, id, `${id} laptop`)
  draw(phone, 'b', 'b phone')
  for (let time = 0; time < 2; time++) {
    exchange(laptop, phone)
    for (const library of [laptop, phone])
      expect([...library.values()].map(({ ex, exN, title }) => `${ex} ${exN} ${title}`)).toEqual([
        'e 1 a phone',
        'e 2 b phone',
        expect.stringMatching(/^e-(\w+) 1 a laptop \(copia\)$/),
        expect.stringMatching(/^e-(\w+) 2 b laptop \(copia\)$/),
      ])
    expect(new Set([...laptop.values(), ...phone.values()].map(({ ex }) => ex)).size).toBe(2)
  }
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
  for (let time = 0; time < 2; time++) {
    exchange(laptop, phone)
    for (const library of [laptop, phone])
      expect([...library.values()].map(({ ex, exN }) => `${ex}${exN}`).sort()).toEqual([
        'l1',
        'l2',
        'p1',
        'p2',
      ])
  }
})

test('of boards that don’t know what they were made from, the file’s earlier one comes only if the coach wants it', () => {
  const [november, december] = [board('a', { updated: 11 }), board('a', { updated: 12, title: 'Diciembre' })]
  const goneOn = { ...december, prev: [12], updated: 13, title: 'Hoy' }
  for (const [own, file, kept] of [
    [december, november, []],
    [goneOn, november, []],
    [november, december, ['Diciembre']],
  ] as const) {
    const { merged, aside } = mergeBoards(new Map([['a', own]]), [file])
    expect(merged.map(({ title }) => title)).toEqual(kept)
    const isOwn = own === november
    expect(aside).toMatchObject([{ board: november, isOwn, isEarlier: !isOwn }])
  }
})
