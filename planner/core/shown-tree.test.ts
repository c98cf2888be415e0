import { expect, test, vi } from 'vitest'
import { ALL_TEAMS, getCalendarStore, patchCalendarStore } from './agenda/calendar-store.ts'
import { MemoryServer } from './cloud/memory-client.ts'
import { getExerciseStore, loadExercises, patchExerciseStore } from './exercises/exercise-store.ts'
import { loadFolders } from './folders/folder-store.ts'
import { getSessionStore, loadSessions, patchSessionStore } from './sessions/session-store.ts'
import { reloadLists, resetListStores, showTree } from './shown-tree.ts'

const ANA = 'data/users/u1/a_u1_plan'

test('lists that several parts of the app load at the same time are read at most twice', async () => {
  const server = new MemoryServer()
  server.write(`${ANA}/saved/t1`, {})
  server.write(`${ANA}/ex/x1`, {})
  const { store } = server.device()
  server.rule({ delay: 10 })
  showTree(ANA)
  const frame = async () => {
    await loadFolders(store, ANA)
    await loadSessions(store, ANA)
    await loadExercises(store, ANA)
  }
  const teamFolders = async () => {
    await loadFolders(store, ANA)
    await loadSessions(store, ANA)
  }
  await Promise.all([frame(), loadSessions(store, ANA), loadExercises(store, ANA), teamFolders()])
  expect(getSessionStore().saved).toHaveLength(1)
  for (const path of ['saved', 'ex', 'cal', 'opts/lists'])
    expect(server.reads(`${ANA}/${path}`), path).toBeLessThanOrEqual(2)
})

test('lists that another device has changed are read again; after signing out they stay empty', async () => {
  const server = new MemoryServer()
  const { store } = server.device()
  showTree(ANA)
  await Promise.all([loadSessions(store, ANA), loadExercises(store, ANA)])
  server.write(`${ANA}/ex/x1`, {})
  server.write(`${ANA}/cal/p1`, { tid: 't1' })
  await reloadLists(store)
  expect([getExerciseStore().exs.length, getSessionStore().places.length]).toEqual([1, 1])
  const late = loadSessions(store, ANA)
  resetListStores()
  await late
  await loadSessions(store, ANA)
  expect(getSessionStore()).toMatchObject({ tree: '', loaded: false, saved: [], places: [] })
})

test('signing out clears searches and choices, but not whether lists show as a grid', () => {
  patchSessionStore({ dq: 'centros', trv: 'grid' })
  patchExerciseStore({ xq: 'centros', xmsg: 'No se pudo eliminar.' })
  patchCalendarStore({ ct: 'Juvenil', cd: '2026-03-05' })
  resetListStores()
  expect(getSessionStore()).toMatchObject({ dq: '', trv: 'grid' })
  expect(getExerciseStore()).toMatchObject({ xq: '', xmsg: '' })
  expect(getCalendarStore()).toMatchObject({ ct: ALL_TEAMS, cd: '' })
})

test('a change found while the list is still being read shows too', async () => {
  vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) })
  const server = new MemoryServer()
  server.write(`${ANA}/saved/t1`, { name: 'Lunes' })
  const { store } = server.device({ onChanged: () => void reloadLists(store) })
  showTree(ANA)
  await loadSessions(store, ANA)
  await vi.advanceTimersByTimeAsync(120_000)
  server.write(`${ANA}/saved/t1`, { name: 'Martes' })
  // The calendar answers late: `loadSessions` still waits for it when the check finds the change. The old sessions have come
  // from the device's copy by then.
  server.rule({ path: `${ANA}/cal`, delay: 500 })
  const loading = loadSessions(store, ANA)
  await vi.advanceTimersByTimeAsync(2000)
  await loading
  expect(getSessionStore().saved).toMatchObject([{ name: 'Martes' }])
  vi.useRealTimers()
})
