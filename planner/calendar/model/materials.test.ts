import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { patchSession } from '../../core/sessions/session-store.ts'
import { showTree } from '../../core/shown-tree.ts'
import { type MemoryLibrary, TREE } from '../../library/filing/memory-library.ts'
import { calendarSessions, currentCalendar } from './calendar.ts'
import { materialTotals } from './materials.ts'
import { MONDAY, testCalendar } from './test-calendar.ts'

let library: MemoryLibrary
const kept = new Map<string, string>()

beforeEach(() => {
  library = testCalendar()
  kept.clear()
  vi.stubGlobal('localStorage', {
    getItem: (key: string) => kept.get(key) ?? null,
    setItem: kept.set.bind(kept),
  })
})

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

function placed(id: string, fields: object, ...mats: unknown[][]) {
  library.session(id, '', fields, Object.fromEntries(mats.map((mats, at) => [`b${at}`, { mats }])))
  library.place(id, 'Juvenil', MONDAY)
}

const totals = () => materialTotals(library.store, calendarSessions())
const blockReads = () => library.server.log.filter(({ path }) => path.endsWith('/blocks')).length

async function counted() {
  await vi.waitFor(() => expect(totals().pending).toBe(false), { timeout: 20_000 })
  return Object.fromEntries(totals().totals)
}

test('the total is the most that any session needs; blocks are read only where a summary lacks the material', async () => {
  // Every object has a property `constructor`, but a coach may give a material this name.
  placed('new', { matl: { Conos: 5, constructor: 2 } }, [{ name: 'Conos', n: 99 }])
  placed('old', {}, [{ name: 'Conos', n: 4 }, 'Petos'], [{ name: 'Conos', n: 6 }])
  await library.enter()
  const calendar = currentCalendar()
  expect(totals().pending).toBe(true)
  expect(await counted()).toEqual({ Conos: 6, constructor: 2, Petos: 1 })
  expect(blockReads()).toBe(1)
  expect(currentCalendar()).toBe(calendar)
})

test('a count is kept on the device, and holds until the session is saved again', async () => {
  // `s` is the time at which the session was saved, `m` its material.
  kept.set('velmar_wkm', JSON.stringify({ edited: { s: 1, m: { Vallas: 3 } } }))
  placed('edited', { savedAt: 1 }, ['Picas'])
  await library.enter()
  expect(await counted()).toEqual({ Vallas: 3 })

  await patchSession(library.store, TREE, 'edited', { savedAt: 2 })
  expect(await counted()).toEqual({ Picas: 1 })
  expect(JSON.parse(kept.get('velmar_wkm')!)).toEqual({ edited: { s: 2, m: { Picas: 1 } } })
})

test('blocks are read for two sessions at a time, from the tree that was open when they were asked for', async () => {
  for (const id of ['a', 'b', 'c']) placed(id, {}, ['Conos'])
  await library.enter()
  vi.useFakeTimers()
  library.server.rule({ path: `${TREE}/saved`, delay: 100 })
  totals()
  await vi.advanceTimersByTimeAsync(50)
  expect(blockReads()).toBe(2)

  showTree('data/users/u1/other')
  await vi.advanceTimersByTimeAsync(500)
  expect(library.server.reads(`${TREE}/saved/c/blocks`)).toBe(1)
  expect(kept.has('velmar_wkm')).toBe(false)
})

test('blocks that cannot be read count as no material', async () => {
  placed('refused', {}, ['Conos'])
  await library.enter()
  library.server.rule({ path: `${TREE}/saved/refused/blocks`, refuse: 'permission-denied' })
  expect(await counted()).toEqual({})
})
