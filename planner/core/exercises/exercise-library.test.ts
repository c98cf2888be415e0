import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { sleep } from '../base/pace.ts'
import { type Block, newBlock, serializeBlock } from '../blocks/block.ts'
import { MemoryServer } from '../cloud/memory-client.ts'
import type { CloudStore } from '../cloud/store.ts'
import { getSessionStore, loadSessions, patchSession, setListSort } from '../sessions/session-store.ts'
import { showTree } from '../shown-tree.ts'
import {
  changeExercise,
  findExerciseUses,
  loadExerciseBody,
  pushExerciseEdits,
  refreshThumbnails,
  saveBlockAsExercise,
  saveExerciseChange,
} from './exercise-library.ts'
import { getExerciseStore, loadExercises, patchExercise } from './exercise-store.ts'

const ANA = 'data/users/u1/a_u1_plan'
const DAY = 86_400_000

let server: MemoryServer
let store: CloudStore

beforeEach(() => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  server = new MemoryServer()
  store = server.device().store
  showTree('')
  showTree(ANA)
})
afterEach(() => vi.useRealTimers())

const block = (fields: Partial<Block>): Block => ({ ...newBlock('principal', 20), ...fields })

function writeExercise(id: string, fields: object = {}): void {
  server.write(`${ANA}/ex/${id}`, { name: id, type: 'principal', savedAt: 1, thv: 3, cx: false, ...fields })
  server.write(`${ANA}/exb/${id}`, serializeBlock(block({ name: id }), 0))
}

function writeSession(id: string, fields: object, blocks: [id: string, fields: Partial<Block>][]): void {
  server.write(`${ANA}/saved/${id}`, { name: id, savedAt: 1, count: blocks.length, ...fields })
  for (const [i, [blockId, content]] of blocks.entries())
    server.write(`${ANA}/saved/${id}/blocks/${blockId}`, serializeBlock(block(content), i))
}

test('saving an exercise keeps its marks, even before the library has been read; a new exercise has none', async () => {
  writeExercise('x1', { fav: true, ccol: '#C62828', mo: 4, src: 't9', other: 'kept elsewhere' })
  const edited = block({ name: 'Blocajes', mats: [{ name: 'Conos', e: '', n: 2 }] })
  await saveExerciseChange(store, ANA, 'x1', block({}), edited)
  await loadExercises(store, ANA)
  const copy = await saveBlockAsExercise(store, ANA, edited)

  const [first, second] = getExerciseStore().exs
  expect([first!.id, second!.id].sort()).toEqual(['x1', copy].sort())
  await store.flush()
  expect(server.read(`${ANA}/ex/x1`)).toMatchObject({
    name: 'Blocajes',
    dur: 20,
    mats: ['Conos'],
    savedAt: Date.now(),
    fav: true,
    ccol: '#C62828',
    mo: 4,
    src: 't9',
  })
  expect(server.read(`${ANA}/ex/${copy}`)).toMatchObject({ fav: false, ccol: '' })
  expect(server.read(`${ANA}/ex/${copy}`)).not.toHaveProperty('mo')
})

test('an exercise that is marked as a favourite while it is being saved stays a favourite', async () => {
  class SlowImage {
    onerror = () => {}
    set src(_: string) {
      setTimeout(() => this.onerror(), 300)
    }
  }
  vi.stubGlobal('Image', SlowImage)
  writeExercise('x1')
  await loadExercises(store, ANA)
  const edited = block({ name: 'Blocajes', img: 'data:image/png;base64,AA' })
  const saving = saveExerciseChange(store, ANA, 'x1', block({}), edited)
  await patchExercise(store, ANA, 'x1', { fav: true })
  await vi.advanceTimersByTimeAsync(300)
  await saving
  await store.flush()
  expect(server.read(`${ANA}/ex/x1`)).toMatchObject({ name: 'Blocajes', fav: true })
  vi.unstubAllGlobals()
})

test('a block is saved as the library exercise that it is linked to, without the link itself', async () => {
  const id = await saveBlockAsExercise(store, ANA, block({ name: 'Rondo', xid: 'x7' }), 't1')
  expect(id).toBe('x7')
  const body = await loadExerciseBody(store, ANA, 'x7')
  expect(body).toMatchObject({ name: 'Rondo', dur: 20 })
  expect(body).not.toHaveProperty('xid')
  vi.advanceTimersByTime(1)
  expect((await loadExerciseBody(store, ANA, 'x7')).id).not.toBe(body.id)
  await expect(loadExerciseBody(store, ANA, 'x8')).rejects.toThrow('sin ejercicio')
  await store.flush()
  expect(server.read(`${ANA}/ex/x7`)).toMatchObject({ src: 't1' })
})

test('saving new exercises reads nothing, however large the library is', async () => {
  for (let i = 0; i < 300; i++) writeExercise(`x${i}`)
  await loadExercises(store, ANA)
  server.log.length = 0
  for (let i = 0; i < 10; i++) {
    // Two ids made in the same millisecond may be equal.
    vi.advanceTimersByTime(1)
    await saveBlockAsExercise(store, ANA, block({ name: `Nuevo ${i}` }))
  }
  expect(getExerciseStore().exs).toHaveLength(310)
  expect(server.log.filter(({ kind }) => kind !== 'write')).toEqual([])
})

test('exercises are deleted for good after 30 days in the trash', async () => {
  writeExercise('live')
  writeExercise('kept', { delAt: Date.now() - 29 * DAY })
  writeExercise('old', { delAt: Date.now() - 31 * DAY })
  await loadExercises(store, ANA)
  expect(getExerciseStore().exs.map(({ id }) => id)).toEqual(['live'])
  expect(getExerciseStore().trash.map(({ id }) => id)).toEqual(['kept'])
  await vi.advanceTimersByTimeAsync(0)
  expect(server.read(`${ANA}/ex/old`)).toBeUndefined()
  expect(server.read(`${ANA}/exb/old`)).toBeUndefined()
})

test("an exercise's part is changed both in its entry and in its body", async () => {
  writeExercise('x1')
  await loadExercises(store, ANA)
  await changeExercise(store, ANA, 'x1', { type: 'calma' })
  await store.flush()
  expect(server.read(`${ANA}/ex/x1`)).toMatchObject({ type: 'calma', name: 'x1' })
  expect(server.read(`${ANA}/exb/x1`)).toMatchObject({ type: 'calma', name: 'x1' })
})

test('the stores of sessions and exercises have the same sort settings', () => {
  setListSort('ex', { k: 'name', d: 'desc' })
  setListSort('ex', { k: 'mod' })
  expect(getExerciseStore().sort).toBe(getSessionStore().sort)
  expect(getExerciseStore().sort.ex).toEqual({ k: 'mod', d: 'desc', f: true })
})

test('the search for uses of exercises finds each linked block outside the trash, with one query', async () => {
  writeSession('t1', { name: 'Lunes' }, [
    ['b1', { xid: 'x1' }],
    ['b2', {}],
    ['b3', { xid: 'x1' }],
  ])
  writeSession('t2', { name: '' }, [['b4', { xid: 'constructor' }]])
  writeSession('open', {}, [['b5', { xid: 'x1' }]])
  writeSession('trashed', { delAt: 5 }, [['b6', { xid: 'x1' }]])
  const uses = await findExerciseUses(store, ANA, ['x1', 'constructor', 'x3'], 'open')
  expect(uses).toMatchObject([
    { xid: 'x1', tid: 't1', tname: 'Lunes', bid: 'b1' },
    { xid: 'x1', tid: 't1', tname: 'Lunes', bid: 'b3' },
    { xid: 'constructor', tid: 't2', tname: 'Entrenamiento', bid: 'b4' },
  ])
  // Blocks that aren't linked to these exercises aren't read: their pictures are large.
  const read = () =>
    server.log
      .splice(0)
      .filter(({ path }) => path.includes('/blocks'))
      .map(({ kind, path }) => `${kind} ${path.split('/').at(-1)}`)
  expect(read()).toEqual(['query blocks', 'doc b1', 'doc b3', 'doc b4'])

  vi.advanceTimersByTime(1)
  server.write(`${ANA}/saved/t1/blocks/b3`, serializeBlock(block({ xid: 'x1', text: 'De otro' }), 2))
  const usesAfterChange = await findExerciseUses(store, ANA, ['x1'], 'open')
  expect(usesAfterChange.map(use => use.block.text)).toEqual(['', 'De otro'])
  expect(read()).toEqual(['query blocks', 'doc b3'])

  // With 300 sessions, a new device takes less than a fifth of the time that one read after the other would take.
  for (let i = 0; i < 296; i++) writeSession(`n${i}`, {}, [['b', {}]])
  server.rule({ only: 'read', delay: 50 })
  const start = Date.now()
  const searching = findExerciseUses(server.device().store, ANA, ['x1']).then(() => Date.now() - start)
  await vi.advanceTimersByTimeAsync(20_000)
  expect(await searching).toBeLessThan((300 * 50) / 5)
})

test('the search for uses also finds a block that is not uploaded yet', async () => {
  writeSession('t1', {}, [['b1', {}]])
  server.rule({ only: 'write', silent: true })
  const [session, added] = [`${ANA}/saved/t1`, serializeBlock(block({ xid: 'x1' }), 0)]
  await store.writeDocs([
    [`${session}/blocks/b1`, added],
    [session, { name: 't1', count: 1 }],
  ])
  expect(await findExerciseUses(store, ANA, ['x1'])).toMatchObject([{ tid: 't1', bid: 'b1' }])
})

test.each([
  ['a silent connection', 'finds the uses in what the device has', { silent: true }, true, 2001, ['b1']],
  [
    'a silent connection',
    'fails if the device lacks a session',
    { silent: true },
    false,
    6001,
    'velmar/offline-no-data',
  ],
  ['a slow connection', 'finds them where it lacks a session, too', { delay: 2500 }, false, 8000, ['b1']],
] as const)('on %s, the search for uses answers soon: it %s', async (_, __, rule, isKnown, time, found) => {
  writeExercise('x1')
  writeSession('t1', { name: 'Lunes' }, [['b1', { xid: 'x1' }]])
  await store.doc(ANA).collection('saved').get()
  if (isKnown) await findExerciseUses(store, ANA, ['x1'])
  server.rule(rule)
  const search = findExerciseUses(store, ANA, ['x1']).then(
    uses => uses.map(({ bid }) => bid),
    error => error.code,
  )
  const answer = Promise.race([search, sleep(time).then(() => 'late')])
  await vi.advanceTimersByTimeAsync(time)
  expect(await answer).toEqual(found)
})

const useOf = (tid: string, bid: string) => ({ tid, bid, tname: tid, xid: 'x1', block: block({}) })

test('sessions take over a changed exercise, but not its minutes; changed and deleted blocks are left alone', async () => {
  writeSession(
    't1',
    { name: 'Entrenamiento 01/03/2026', title: '', fav: true, tcopy: 't0', hand: 1, total: 1 },
    [
      ['b1', { xid: 'x1', dur: 12, vars: '3 × 4' }],
      ['b2', { dur: 8, text: 'Del jueves' }],
    ],
  )
  writeSession('trashed', { delAt: Date.now(), total: 1 }, [['b1', { xid: 'x1', dur: 12 }]])
  const leftover = `${ANA}/saved/deleted/blocks/b1`
  server.write(leftover, { xid: 'x1' })
  await loadSessions(store, ANA)
  const exercise = block({ name: 'Blocajes', text: 'nuevo', gk: 3, vars: 'library' })
  const changed = useOf('t1', 'b2')
  const targets = [
    useOf('t1', 'b1'),
    changed,
    useOf('t1', 'deleted'),
    useOf('trashed', 'b1'),
    useOf('deleted', 'b1'),
  ]
  expect(await pushExerciseEdits(store, ANA, [{ b: exercise, xid: 'x1', targets }])).toEqual([changed])
  await store.flush()
  expect(server.read(`${ANA}/saved/t1/blocks/b2`)).toMatchObject({ text: 'Del jueves' })
  expect(server.read(`${ANA}/saved/t1/blocks/b1`)).toMatchObject({
    name: 'Blocajes',
    text: 'nuevo',
    xid: 'x1',
    ord: 0,
    dur: 12,
    vars: '3 × 4',
  })
  const session = { total: 20, gk: 3, savedAt: Date.now(), name: 'Entrenamiento 01/03/2026', title: '' }
  expect(server.read(`${ANA}/saved/t1`)).toMatchObject({ ...session, fav: true, tcopy: 't0', hand: 1 })
  expect(getSessionStore().saved).toMatchObject([session])
  expect(server.read(`${ANA}/saved/trashed`)).toMatchObject({ total: 1 })
  expect(server.below(`${ANA}/saved`).filter(path => path.includes('deleted'))).toEqual([leftover])
})

test('a session stays marked or trashed if that happens while a changed exercise is written into it', async () => {
  for (const id of ['marked', 'trashed']) writeSession(id, { total: 1 }, [['b1', { xid: 'x1' }]])
  await loadSessions(store, ANA)
  const targets = ['marked', 'trashed'].map(tid => useOf(tid, 'b1'))
  for (const id of ['marked', 'trashed'])
    server.rule({ path: `${ANA}/saved/${id}/blocks`, only: 'read', delay: 1000 })
  const pushing = pushExerciseEdits(store, ANA, [{ b: block({ name: 'Blocajes' }), xid: 'x1', targets }])
  await vi.advanceTimersByTimeAsync(500)
  await patchSession(store, ANA, 'marked', { fav: true })
  await vi.advanceTimersByTimeAsync(1000)
  await patchSession(store, ANA, 'trashed', { delAt: 5 })
  await vi.advanceTimersByTimeAsync(1000)
  await pushing
  expect(server.read(`${ANA}/saved/marked`)).toMatchObject({ fav: true, total: 20 })
  expect(server.read(`${ANA}/saved/trashed`)).toMatchObject({ delAt: 5 })
  expect(getSessionStore()).toMatchObject({ saved: [{ fav: true, total: 20 }], trash: [{ delAt: 5 }] })
})

test("exercises of earlier versions get the fields they lack; another profile's exercises can't be changed", async () => {
  writeExercise('x1', { cx: undefined, th: 'data:image/jpeg;base64,AA' })
  await loadExercises(store, ANA)
  const working = refreshThumbnails(store, ANA)
  await vi.advanceTimersByTimeAsync(1000)
  await working
  expect(server.read(`${ANA}/ex/x1`)).toMatchObject({ cx: false, thv: 3, th: 'data:image/jpeg;base64,AA' })
  showTree('data/users/u1/a_u1_pf_p2')
  await expect(patchExercise(store, ANA, 'x1', { fav: true })).rejects.toMatchObject({
    code: 'velmar/offline-no-data',
  })
})
