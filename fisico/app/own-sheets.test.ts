import 'fake-indexeddb/auto'
import { IDBFactory, IDBObjectStore } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { blank } from '../engine/sheet.ts'

const EARLIER = 'velmar-fisico-lib'
const local = new Map<string, string>()

beforeEach(() => {
  local.clear()
  vi.stubGlobal('indexedDB', new IDBFactory())
  vi.stubGlobal('localStorage', { getItem: (key: string) => local.get(key) ?? null })
})
afterEach(() => vi.restoreAllMocks())

/** Loads the module anew, as another window of the app on the same device would. */
async function openWindow(changed = () => {}) {
  vi.resetModules()
  const own = await import('./own-sheets.ts')
  await own.openOwnSheets(changed)
  return {
    ...own,
    names: () => own.lib().map(entry => (entry as { nombre?: string } | null)?.nombre),
  }
}

const sheet = (nombre: string) => ({ ...blank(), nombre })
const earlierVersionStores = (...entries: unknown[]) => local.set(EARLIER, JSON.stringify(entries))

test('the latest sheet comes first, and one that is saved again keeps its place', async () => {
  const { putOwnSheet, names, ownSheet } = await openWindow()
  const [plank, squat] = [sheet('Plancha'), sheet('Sentadilla')]
  await putOwnSheet(plank)
  await putOwnSheet(squat)
  await putOwnSheet({
    ...plank,
    nombre: 'Plancha alta',
    vcache: { lado: { frames: plank.frames, dir: 1, places: {}, held: [], conv: '' } },
  })
  expect(names()).toEqual(['Sentadilla', 'Plancha alta'])
  expect(ownSheet(plank.id)).toMatchObject({ nombre: 'Plancha alta' })
  const next = await openWindow()
  expect(next.names()).toEqual(['Sentadilla', 'Plancha alta'])
  // What a sheet remembers of its other views is not stored.
  expect(next.lib()[1]).not.toHaveProperty('vcache')
})

test('a copy gets a name and an id of its own, and stays when the original is deleted', async () => {
  const { putOwnSheet, duplicateOwnSheet, deleteOwnSheet, names, lib } = await openWindow()
  const plank = { ...sheet('Plancha'), fecha: '5/3/2025' }
  await putOwnSheet(plank)
  await duplicateOwnSheet(plank)
  expect(names()).toEqual(['Plancha (copia)', 'Plancha'])
  const [copy] = lib() as (typeof plank)[]
  expect(copy!.id).not.toBe(plank.id)
  expect(copy!.fecha).toBe('5/3/2025')
  await deleteOwnSheet(plank.id)
  expect(names()).toEqual(['Plancha (copia)'])
})

test('if two windows save at once, both sheets are kept, and a window also shows the other’s', async () => {
  const changed = vi.fn()
  const [one, other] = [await openWindow(changed), await openWindow()]
  await Promise.all([one.putOwnSheet(sheet('Una')), other.putOwnSheet(sheet('Otra'))])
  await vi.waitFor(() => expect([...one.names()].sort()).toEqual(['Otra', 'Una']))
  expect(changed).toHaveBeenCalledTimes(2)
  expect((await openWindow()).names()).toHaveLength(2)
})

test('sheets of an earlier version are taken over once, and so are those that it saves later in another tab', async () => {
  const [plank, squat] = [sheet('Plancha'), sheet('Sentadilla')]
  // Damaged entries are taken over, too.
  earlierVersionStores(plank, null, 'texto', { id: 'x' }, squat)
  const first = await openWindow()
  expect(first.names()).toEqual(['Plancha', undefined, undefined, undefined, 'Sentadilla'])
  expect(first.ownSheet('x')).toBeNull()
  await first.deleteOwnSheet('x')
  await first.putOwnSheet({ ...plank, nombre: 'Plancha alta' })

  const names = ['Plancha alta', undefined, undefined, 'Sentadilla']
  expect((await openWindow()).names()).toEqual(names)

  // The earlier version is still open in another tab, and stores changes.
  earlierVersionStores(
    sheet('Nueva'),
    { ...plank, nombre: 'Plancha lateral' },
    null,
    'texto',
    { id: 'x' },
    squat,
  )
  const all = ['Nueva', 'Plancha lateral (copia)', ...names]
  expect((await openWindow()).names()).toEqual(all)
  local.clear()
  expect((await openWindow()).names()).toEqual(all)
})

test('on a full device every change says that it failed, and the stored sheets stay', async () => {
  earlierVersionStores(sheet('Plancha'))
  const put = vi.spyOn(IDBObjectStore.prototype, 'put').mockImplementation(() => {
    throw new DOMException('full', 'QuotaExceededError')
  })
  const { putOwnSheet, duplicateOwnSheet, deleteOwnSheet, lib, names } = await openWindow()
  expect([
    await putOwnSheet(sheet('Otra')),
    await duplicateOwnSheet(sheet('Otra')),
    await deleteOwnSheet((lib()[0] as { id: string }).id),
  ]).toEqual([false, false, false])
  expect(names()).toEqual(['Plancha'])
  put.mockRestore()
  expect(await putOwnSheet(sheet('Otra'))).toBe(true)
  expect((await openWindow()).names()).toEqual(['Otra', 'Plancha'])
})

test('without a database the sheets of an earlier version still show', async () => {
  earlierVersionStores(sheet('Plancha'))
  vi.stubGlobal('indexedDB', undefined)
  const { putOwnSheet, names } = await openWindow()
  expect(await putOwnSheet(sheet('Otra'))).toBe(false)
  expect(names()).toEqual(['Plancha'])
})

test('days are written without leading zeros', async () => {
  const { dayText } = await openWindow()
  expect(dayText(new Date(2025, 2, 5))).toBe('5/3/2025')
})
