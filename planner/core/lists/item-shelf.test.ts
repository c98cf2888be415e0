import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../cloud/memory-client.ts'
import { loadExercises } from '../exercises/exercise-store.ts'
import { loadSessions } from '../sessions/session-store.ts'
import { showTree } from '../shown-tree.ts'

const ANA = 'data/users/u1/a_u1_plan'
const DAY = 86_400_000

beforeEach(() => void vi.useFakeTimers({ now: Date.UTC(2026, 2, 5, 12) }))
afterEach(() => vi.useRealTimers())

test.each([
  ['saved session', 'saved', loadSessions],
  ['library exercise', 'ex', loadExercises],
] as const)('a %s restored on another device is not deleted after 30 days', async (_, collection, load) => {
  const server = new MemoryServer()
  const { store, client } = server.device()
  const path = `${ANA}/${collection}/i1`
  server.write(path, { name: 'Blocajes', delAt: Date.now() - 29.5 * DAY })
  showTree(ANA)
  await load(store, ANA)
  server.write(path, { name: 'Blocajes' })

  await vi.advanceTimersByTimeAsync(DAY - 1000)
  await load(store, ANA)
  client.online = false
  await vi.advanceTimersByTimeAsync(DAY)
  await load(store, ANA)
  client.online = true
  await vi.advanceTimersByTimeAsync(1000)
  await store.flush()
  expect(server.read(path)).toEqual({ name: 'Blocajes' })
})
