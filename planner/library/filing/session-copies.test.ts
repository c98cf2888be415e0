import { beforeEach, expect, test, vi } from 'vitest'
import { DAY, type MemoryLibrary, memoryLibrary, TREE } from './memory-library.ts'
import { copySessionToFolder, moveSessions, placeIntoTeamFolders } from './session-copies.ts'

let library: MemoryLibrary

beforeEach(() => {
  library = memoryLibrary()
})

const place = (id: string, team: string, date: string) =>
  placeIntoTeamFolders(library.store, TREE, id, team, date)

test("a team's session is moved, not copied, to the day's folder when it gets its first day", async () => {
  library.session('Saques', 'Juvenil/2025-26')
  await library.enter()
  expect(await place('Saques', 'Juvenil', DAY.summer)).toBe('Saques')
  expect((await library.stored()).sessions).toEqual(['Juvenil/2025-26/Verano: Saques'])
})

test('another team gets one copy with all blocks, and the first team gets the original again', async () => {
  library.session('Saques', 'Juvenil/2025-26', { fav: true, mo: 3 }, { b1: {}, b2: {} })
  library.place('Saques', 'Juvenil', DAY.autumn)
  await library.enter()
  const copy = await place('Saques', 'Cadete', DAY.autumn)
  expect(await place('Saques', 'Cadete', DAY.winter)).toBe(copy)
  expect(await place(copy, 'Juvenil', DAY.autumn)).toBe('Saques')

  expect((await library.stored()).sessions).toEqual([
    'Cadete/2025-26: Saques - Cadete',
    'Juvenil/2025-26: Saques',
  ])
  expect(library.read(`saved/${copy}`)).toMatchObject({ tcopy: 'Saques', fav: false })
  expect(library.read(`saved/${copy}`)).not.toHaveProperty('mo')
  expect(library.read(`saved/${copy}/blocks/b2`)).toMatchObject({ name: 'Saques b2', ord: 1 })
})

test('a copy that was changed since is not used when its original is placed again', async () => {
  library.session('Saques', 'Juvenil/2025-26')
  await library.enter()
  const adapted = await place('Saques', 'Cadete', DAY.autumn)
  await library.client.uploaded()
  library.write(`saved/${adapted}/blocks/b1`, { name: 'Con lluvia' })
  const chosen = await place('Saques', 'Cadete', DAY.winter)
  await library.client.uploaded()
  expect(library.read(`saved/${chosen}/blocks/b1`)).toMatchObject({ name: 'Saques b1' })
  expect(library.read(`saved/${adapted}/blocks/b1`)).toMatchObject({ name: 'Con lluvia' })
})

test.each([
  ['Cadete', 'Cadete: Saques - Cadete (2)', 'Saques - JUVENIL (2)'],
  ['Plan', 'Plan: Saques', undefined],
])('a copy into "%s" has neither the date nor the old team', async (folder, line, tcopy) => {
  library.session('Saques - JUVENIL (2)', 'Juvenil', { team: 'Juvenil', date: DAY.autumn })
  library.session('Saques - Cadete')
  library.folder(folder)
  await library.enter()
  const id = await copySessionToFolder(library.store, TREE, 'Saques - JUVENIL (2)', folder)
  expect((await library.stored()).sessions).toContain(line)
  const summary = library.read(`saved/${id}`)!
  expect([summary.team, summary.date, summary.tcopy]).toEqual(['', '', tcopy])
})

test.each([
  ['Saques - Infantil', 'Saques - Cadete'],
  ['Saques - Juvenil', 'Saques - Cadete'],
  ['Blocajes - Infantil', 'Blocajes - Cadete'],
  ['Saques - con balón', 'Saques - con balón - Cadete'],
  ['Saques - 3x3 - Cadete', 'Saques - 3x3 - Cadete (2)'],
  ['Saques - 3x3 - Sub 12 - A (2)', 'Saques - 3x3 - Cadete'],
  ['Saques - Infantil (2012) (2)', 'Saques - Cadete'],
])('last season’s session "%s" is planned again as "%s"', async (name, copy) => {
  library.session('Saques')
  library.session(name, 'Cadete')
  library.place(name, 'Cadete', DAY.past)
  for (const former of ['infantil', 'sub 12 - a', 'infantil (2012)'])
    library.write(`opts/eqn_${former}`, { id: 'cadete' })
  await library.enter()
  await place(name, 'Cadete', DAY.autumn)
  expect((await library.stored()).sessions).toContain(`Cadete/2025-26: ${copy}`)
})

test("sessions on a team's day are copied, not moved, out of its folders or to another team", async () => {
  for (const name of ['A', 'B', 'C']) library.session(name, 'Juvenil')
  library.session('D', 'Mías')
  library.session('E')
  for (const name of ['Plan', 'Cadete']) library.folder(name)
  for (const name of ['A', 'B', 'D', 'E']) library.place(name, 'Juvenil', DAY.autumn)
  library.place('C', '', DAY.autumn)
  await library.enter()
  expect(await moveSessions(library.store, TREE, ['A', 'B', 'C', 'D', 'E'], 'Plan')).toMatchObject({
    fo: { name: 'Plan' },
    cab: '2 estaban en sesiones: se quedan allí y se han creado copias.',
  })
  expect((await library.stored()).sessions).toEqual([
    ...['Juvenil: A', 'Juvenil: B'],
    ...['Plan: A (2)', 'Plan: B (2)', 'Plan: C', 'Plan: D', 'Plan: E'],
  ])
  await moveSessions(library.store, TREE, ['D'], 'Cadete')
  await moveSessions(library.store, TREE, ['E'], 'Juvenil')
  const { sessions } = await library.stored()
  expect(sessions).toEqual(expect.arrayContaining(['Cadete: D - Cadete', 'Juvenil: E', 'Plan: D']))
})

test('if reading or writing fails while a session is copied, no copy is left behind', async () => {
  library.session('Saques', 'Juvenil')
  await library.enter()
  await expect(place('Borrado', 'Cadete', DAY.autumn)).rejects.toThrow('el entrenamiento ya no existe')

  const lift = library.server.rule({ path: `${TREE}/saved/Saques/blocks`, refuse: 'unavailable' })
  await expect(place('Saques', 'Cadete', DAY.autumn)).rejects.toThrow()
  lift()
  vi.spyOn(library.client, 'commit').mockImplementationOnce(() => {
    throw new Error('too large')
  })
  await expect(place('Saques', 'Cadete', DAY.autumn)).rejects.toThrow('too large')
  expect((await library.stored()).sessions).toEqual(['Juvenil: Saques'])
})
