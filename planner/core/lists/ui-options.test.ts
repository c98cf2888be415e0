import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { getSessionStore, restoreSort, setListSort } from '../sessions/session-store.ts'
import {
  bindUiOptions,
  countMaterialUse,
  getUiOptions,
  patchUiOptions,
  resetUiOptions,
  saveUiOptions,
  usualMaterials,
} from './ui-options.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_p2'

let server: MemoryServer

beforeEach(() => {
  vi.useFakeTimers()
  server = new MemoryServer()
})
afterEach(() => {
  resetUiOptions()
  vi.useRealTimers()
})

const writes = () => server.log.filter(({ kind }) => kind === 'write').length

test('changes are written together, 1.5 s after the last one; what changes nothing is not written', async () => {
  const { store } = server.device()
  patchUiOptions({ mr: ['Conos'] })
  expect(getUiOptions()).toEqual({})
  await bindUiOptions(store, ANA)
  patchUiOptions({ mr: ['Conos'] })
  await vi.advanceTimersByTimeAsync(1400)
  patchUiOptions({ mr: ['Aros'] })
  await vi.advanceTimersByTimeAsync(1499)
  expect(writes()).toBe(0)
  await vi.advanceTimersByTimeAsync(1)
  expect(server.read(`${ANA}/opts/ui`)).toEqual({ mr: ['Aros'] })
  patchUiOptions({ mr: ['Aros'] })
  await vi.advanceTimersByTimeAsync(5000)
  expect(writes()).toBe(1)
})

test('options chosen just before leaving a profile are there when it is entered again at once', async () => {
  server.rule({ delay: 50 })
  const { store } = server.device()
  const bind = async (tree: string) => {
    const binding = bindUiOptions(store, tree)
    await vi.advanceTimersByTimeAsync(1000)
    return binding
  }
  await bind(ANA)
  patchUiOptions({ mr: ['Conos'] })
  void bindUiOptions(store, LUIS)
  expect(await bind(ANA)).toEqual({ mr: ['Conos'] })
  patchUiOptions({ mr: ['Aros'] })
  expect(await bind(ANA)).toEqual({ mr: ['Aros'] })
})

test('each profile keeps its own sort order when another one is entered', async () => {
  server.write(`${LUIS}/opts/ui`, { sort: { tr: { k: 'total', d: 'desc' } }, mu: { Conos: 3 } })
  const { store } = server.device()
  restoreSort((await bindUiOptions(store, ANA)).sort)
  setListSort('tr', { k: 'name', d: 'asc' })

  // Enters the other profile before the change is saved.
  restoreSort((await bindUiOptions(store, LUIS)).sort)
  expect(getSessionStore().sort.tr).toMatchObject({ k: 'total', d: 'desc' })
  await vi.advanceTimersByTimeAsync(5000)
  expect(server.read(`${ANA}/opts/ui`)).toMatchObject({ sort: { tr: { k: 'name' } } })
  expect(server.read(`${LUIS}/opts/ui`)).toMatchObject({ sort: { tr: { k: 'total' } }, mu: { Conos: 3 } })
  expect(writes()).toBe(1)

  restoreSort((await bindUiOptions(store, ANA)).sort)
  expect(getSessionStore().sort.tr.k).toBe('name')
})

test('changes made while the options could not be read are added to the stored ones', async () => {
  server.write(`${ANA}/opts/ui`, { mu: { Conos: 41, constructor: 2 }, mr: ['Conos'], sl: { club: {} } })
  const { store } = server.device()
  const lift = server.rule({ refuse: 'unavailable' })
  expect(await bindUiOptions(store, ANA)).toEqual({})
  countMaterialUse('constructor')
  await vi.advanceTimersByTimeAsync(5000)
  expect(writes()).toBe(0)
  lift()
  countMaterialUse('Conos')
  await saveUiOptions()
  await store.flush()
  expect(server.read(`${ANA}/opts/ui`)).toEqual({
    mu: { Conos: 42, constructor: 3 },
    mr: ['Conos', 'constructor'],
    sl: { club: {} },
  })
})

test('signing out drops unsaved options, even when their save has begun', async () => {
  const { store } = server.device()
  await bindUiOptions(store, ANA)
  patchUiOptions({ mr: ['Conos'] })
  server.rule({ only: 'read', delay: 500 })
  void saveUiOptions()
  resetUiOptions()
  await vi.advanceTimersByTimeAsync(5000)
  expect(server.documents.size).toBe(0)
})

test('the usual materials are the six used most; of those used equally often, the latest', async () => {
  const { store } = server.device()
  await bindUiOptions(store, ANA)
  const used = ['Aros', 'Conos', 'Conos', 'Picas', 'Vallas', 'Balones', 'Petos', 'Escalera']
  used.forEach(countMaterialUse)
  expect(usualMaterials(used)).toEqual(['Conos', 'Escalera', 'Petos', 'Balones', 'Vallas', 'Picas'])
  // "Aros" is only the seventh of all, but the first of a catalogue that lacks the others.
  expect(usualMaterials(['Aros', 'Banco'])).toEqual(['Aros'])
  patchUiOptions({ mr: ['Vallas', 'Aros'] })
  expect(usualMaterials(['Aros', 'Picas', 'Vallas'])).toEqual(['Picas', 'Vallas', 'Aros'])
})
