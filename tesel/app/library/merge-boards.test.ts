import { beforeEach, expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { markState } from '../../model/board.ts'
import { deepClone } from '../../model/records.ts'
import { board, token } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { mergeBoards } from './merge-boards.ts'
import { groupByExercise } from './phases.ts'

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

/** Answers how much it changes, and of what the coach is asked whether it stays. */
function restore(library: Library, file: Iterable<Board>, wantsBoth = false) {
  vi.advanceTimersByTime(1000)
  const { changed, moved, earlier } = mergeBoards(library, deepClone([...file]), () => wantsBoth)
  keep(library, ...changed)
  for (const { id } of moved) library.delete(id)
  return {
    changes: changed.length + moved.length,
    asked: earlier.filter(({ isOwn }) => isOwn).map(({ title }) => title),
  }
}

/** Both make their file before they restore the other's. */
function exchange(one: Library, other: Library): void {
  const files = [[...one.values()], [...other.values()]] as const
  restore(one, files[1])
  restore(other, files[0])
}

/** The titles of each exercise's phases, in order. */
function exercises(boards: Iterable<Board>): string[] {
  const phases = groupByExercise(boards, ({ id, ex }) => ex ?? id)
  return [...phases.values()].map(boards => boards.map(({ title }) => title).join(' · ')).sort()
}

const withoutCopy = (titles: string) => titles.replace(/ \(copia[ \d]*\)/g, '')

test('exercises go between three devices in whatever order: none is lost unasked, torn apart or there twice', () => {
  for (let seed = 1; seed <= 150; seed++) {
    const random = randomNumbers(seed)
    const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
    const devices: Library[] = [new Map(), new Map(), new Map()]
    const files: Board[][] = []
    /** Every exercise as it was on some device. */
    const drawn = new Set<string>()
    const drawings = (boards: Iterable<Board>) => exercises(boards).map(withoutCopy).sort()
    const isPartOf = (titles: string, whole: string) =>
      titles.split(' · ').every(title => whole.split(' · ').includes(title))
    let count = 0

    for (let step = 0; step < 40; step++) {
      const device = pick(devices)
      const own = pick([...device.values()])
      const action = random()
      if (action < 0.1 || !own) draw(device, `d${++count}`, `d${count}`)
      else if (action < 0.35) draw(device, own.id, `d${++count}`)
      else if (action < 0.45) {
        Object.assign(own, { ex: own.ex ?? own.id, exN: own.exN ?? 1 })
        draw(device, `d${++count}`, `d${count}`, { ex: own.ex, exN: count + 1 })
      } else if (action < 0.5) {
        if (own.exN! > 1) device.delete(own.id)
      } else if (action < 0.75 || !files.length) files.push([...device.values()])
      else {
        const file = pick(files)
        const wantsBoth = random() < 0.5
        const before = [...drawings(device.values()), ...(wantsBoth ? drawings(file) : [])]
        const { asked } = restore(device, file, wantsBoth)
        const after = drawings(device.values())
        const lost = before.filter(titles => !after.some(whole => isPartOf(titles, whole)))
        const unasked = lost.filter(titles => !asked.some(title => isPartOf(withoutCopy(title), titles)))
        const torn = after.filter(titles => !drawn.has(titles))
        const { changes } = restore(device, file, wantsBoth)
        expect([unasked, torn, after.length, changes], `walk ${seed}`).toEqual([
          [],
          [],
          new Set(after).size,
          0,
        ])
      }
      for (const titles of drawings(device.values())) drawn.add(titles)
    }

    // All make their files before they restore the others': after that there is nothing new for anybody.
    for (const isSettled of [false, false, true]) {
      const all = devices.map(device => [...device.values()])
      for (const device of devices)
        for (const file of all) {
          const { changes, asked } = restore(device, file)
          if (isSettled) expect([changes, asked], `walk ${seed}`).toEqual([0, []])
        }
    }
    const [one, ...others] = devices.map(device => drawings(device.values()))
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
    expect(exercises(to.values())).toEqual([title])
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
  for (const library of [phone, laptop]) expect(exercises(library.values())).toEqual(['Blocaje'])
})

test('of an exercise that was drawn on apart, both are whole on both devices', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  const addPhase = (library: Library, exN: number, title: string) => {
    Object.assign(library.get('a')!, { ex: 'a', exN: 1 })
    draw(library, title, title, { ex: 'a', exN })
  }
  draw(laptop, 'a', 'Falta')
  restore(phone, laptop.values())
  addPhase(laptop, 2, 'Salta')
  addPhase(laptop, 3, 'Cae')
  addPhase(phone, 2, 'Despeja')
  exchange(laptop, phone)
  for (const library of [laptop, phone])
    expect(exercises(library.values())).toEqual(['Falta (copia) · Salta · Cae', 'Falta · Despeja'])

  // Used again for another drill, with a phase less.
  draw(laptop, 'a', 'Córner', { items: [] })
  laptop.delete('Despeja')
  exchange(laptop, phone)
  for (const library of [laptop, phone])
    expect(exercises(library.values())).toEqual(['Córner', 'Falta (copia) · Salta · Cae', 'Falta · Despeja'])
})

test('who is asked about a drawing reads its name of this device, wherever it lay on the other', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, 'a', 'Caídas')
  restore(phone, laptop.values())
  draw(laptop, 'a', 'Caídas', { legend: false })
  draw(phone, 'a', 'Caídas')
  restore(phone, laptop.values())
  const beside = [...phone.values()].find(({ title }) => title === 'Caídas (copia)')!
  draw(phone, beside.id, 'Penaltis', { items: [] })
  expect(restore(laptop, phone.values()).asked).toEqual(['Caídas'])
})

test('a board that has become part of an exercise elsewhere, whatever that is called, is still the same', () => {
  const library: Library = new Map()
  draw(library, 'a', 'Falta')
  const phases = [...library.values(), board('b')].map((board, i) => ({ ...board, ex: 'x', exN: i + 1 }))
  draw(library, 'a', 'Falta lateral')
  restore(library, phases)
  expect(exercises(library.values())).toEqual(['Falta · b', 'Falta lateral'].sort())
})
