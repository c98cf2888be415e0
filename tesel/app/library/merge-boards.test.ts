import { expect, test, vi } from 'vitest'
import { randomNumbers } from '../../../common/random-numbers.ts'
import { markVersion } from '../../model/board.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { boardStore } from '../../model/store.ts'
import { board, token } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { deleteBoards } from './board-commands.ts'
import { duplicateOf } from './copy-board.ts'
import { compareBoards, mergeBoards } from './merge-boards.ts'
import { addPhase, groupByExercise } from './phases.ts'

vi.useFakeTimers({ toFake: ['Date'], now: new Date('2026-03-01') })

vi.spyOn(boardStore, 'put').mockResolvedValue(true)

type Library = Map<string, Board>

let drawings = 0

/** Saves the board with a new drawing, which stands for whatever was on it. */
function draw(library: Library, drawn: Board, more: Partial<Board> = {}): void {
  vi.advanceTimersByTime(1000)
  const next = { ...deepClone(drawn), ...more, items: [token(`${++drawings}`)] }
  markVersion(next)
  library.set(next.id, next)
}

/** Each exercise by the drawings of its phases. */
function exercises(boards: Iterable<Board>): string[] {
  const phases = groupByExercise(boards, ({ id, ex }) => ex ?? id)
  return [...phases.values()].map(drawingsOf).sort()
}

function drawingsOf(phases: readonly Board[]): string {
  return phases.map(({ items }) => items[0]!.id).join(' ')
}

/** Answers how much it changes, and which exercises the coach reads of. */
function restore(library: Library, file: readonly Board[], keepsBoth: boolean) {
  const own = [...library.values()]
  const { oldHere, oldThere } = compareBoards(own, file)
  const { changed, removed } = mergeBoards(own, file, keepsBoth)
  for (const board of changed) library.set(board.id, board)
  for (const { id } of removed) library.delete(id)
  return {
    changes: changed.length + removed.length,
    asked: [oldHere, oldThere].map(list => list.map(({ old }) => drawingsOf(old.boards)).sort()),
  }
}

test('boards go between three devices in whatever order: none is lost unasked, torn apart or there twice', async () => {
  for (let seed = 1; seed <= 150; seed++) {
    const random = randomNumbers(seed)
    const pick = <T>(list: readonly T[]) => list[Math.floor(random() * list.length)]!
    const devices: Library[] = [new Map(), new Map(), new Map()]
    const files: Board[][] = []
    /** What each exercise was before it was changed. */
    const before = new Map<string, string>()
    const comesFrom = (later: string, earlier: string): boolean => {
      const last = before.get(later)
      return last !== undefined && (last === earlier || comesFrom(last, earlier))
    }

    /** Changes an exercise, and keeps in mind what it was. */
    const change = async (device: Library, own: Board, how: () => Promise<unknown> | unknown) => {
      const phasesOf = ({ id, ex }: Board) =>
        groupByExercise(device.values(), other => other.ex ?? other.id).get(device.get(id)?.ex ?? ex ?? id)!
      const was = drawingsOf(phasesOf(own))
      await how()
      before.set(drawingsOf(phasesOf(own)), was)
    }

    for (let step = 0; step < 50; step++) {
      vi.advanceTimersByTime(1000)
      const device = pick(devices)
      session.saved = device
      const own = pick([...device.values()])
      const others = own && [...device.values()].filter(({ id, ex }) => ex && ex === own.ex && id !== own.id)
      const title = pick(['Salidas', 'Caídas'])
      const action = random()
      if (action < 0.1 || !own) draw(device, board(`${seed}-${step}`, { title, updated: Date.now() }))
      else if (action < 0.15) draw(device, duplicateOf(own))
      else if (action < 0.35)
        await change(device, own, () => draw(device, own, random() < 0.3 ? { title } : {}))
      else if (action < 0.45) await change(device, own, async () => draw(device, (await addPhase(own))!))
      else if (action < 0.5 && others?.length)
        await change(device, others[0]!, async () => {
          await deleteBoards([own])
          draw(device, pick(others))
        })
      else if (action < 0.53) await deleteBoards([own, ...others!])
      else if (action < 0.75 || !files.length) files.push(deepClone([...device.values()]))
      else {
        const file = pick(files)
        const keepsBoth = random() < 0.4
        const [here, there] = [exercises(device.values()), exercises(file)]
        const { asked } = restore(device, file, keepsBoth)
        const after = exercises(device.values())

        const all = [...new Set([...here, ...there])]
        const isLater = (list: readonly string[], one: string) => list.some(other => comesFrom(other, one))
        const isOld = (list: readonly string[], others: readonly string[]) =>
          list.filter(one => !others.includes(one) && isLater(others, one))
        const old = [isOld(here, there).filter(one => !isLater(here, one)), isOld(there, here)]
        expect(asked, `walk ${seed}`).toEqual(old)
        const left = keepsBoth ? all : all.filter(one => !old.flat().includes(one))
        expect(after, `walk ${seed}`).toEqual(left.sort())
        expect(restore(device, file, keepsBoth).changes, `walk ${seed}`).toBe(0)
      }
    }

    // All make their files before they restore the others': after that there is nothing new for anybody.
    for (const isSettled of [false, false, true]) {
      const all = devices.map(device => deepClone([...device.values()]))
      for (const device of devices)
        for (const file of all) {
          const { changes, asked } = restore(device, file, true)
          if (isSettled) expect([changes, asked], `walk ${seed}`).toEqual([0, [[], []]])
        }
    }
    const [one, ...others] = devices.map(device => exercises(device.values()))
    for (const other of others) expect(other, `walk ${seed}`).toEqual(one)
  }
})

test('of two versions that lie beside each other, each goes on under its name on this device', () => {
  const [laptop, phone]: [Library, Library] = [new Map(), new Map()]
  draw(laptop, board('a', { title: 'Salidas', folder: 'cadete' }))
  restore(phone, [...laptop.values()], false)
  for (const library of [laptop, phone]) draw(library, library.get('a')!)
  const files = [[...phone.values()], [...laptop.values()]] as const
  restore(laptop, files[0], false)
  restore(phone, files[1], false)

  const copy = [...laptop.values()][1]!
  draw(laptop, copy, { folder: 'juvenil' })
  expect(restore(phone, [...laptop.values()], false).asked.flat()).toHaveLength(1)
  const seen = [...phone.values()].map(({ title, folder }) => [title, folder])
  expect(seen.sort()).toEqual([
    ['Salidas (copia)', 'cadete'],
    ['Salidas', 'cadete'],
  ])
})

test('what an older app has saved, which knows of no versions, is left out only where it is the earlier one', () => {
  const library: Library = new Map([['a', board('a', { updated: 5 })]])
  const older = board('a', { updated: 4, items: [token('b')] })
  expect(restore(library, [older], false)).toEqual({ changes: 0, asked: [[], ['b']] })
  const newer = { ...older, updated: 6 }
  expect(restore(library, [newer], false)).toEqual({ changes: 1, asked: [[], []] })
  expect(library.size).toBe(2)
  // Every device has the examples: an earlier drawing over one is another drawing.
  const drawn: Library = new Map([['ej-a', board('ej-a', { updated: 5 })]])
  expect(restore(drawn, [{ ...older, id: 'ej-a' }], false)).toEqual({ changes: 1, asked: [[], []] })
})

test('a version from before those that a board remembers lies beside it; one that it remembers is asked about', () => {
  const library: Library = new Map()
  const files = Array.from({ length: 300 }, () => {
    draw(library, library.get('a') ?? board('a'))
    return deepClone([...library.values()])
  })
  expect(library.get('a')!.versions).toHaveLength(100)
  expect(restore(library, files[250]!, false)).toEqual({ changes: 0, asked: [[], [expect.any(String)]] })
  expect(restore(library, files[150]!, false)).toEqual({ changes: 1, asked: [[], []] })
  expect([...library.values()].map(({ title }) => title)).toEqual(['a', 'a (copia)'])
})
