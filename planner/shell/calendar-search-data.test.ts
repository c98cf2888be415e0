import { expect, test } from 'vitest'
import { newBlock, serializeBlock } from '../core/block.ts'
import { MemoryServer } from '../core/cloud/memory-client.ts'
import { getSessionStore, loadSessions, patchSession } from '../core/session-store.ts'
import { showTree } from '../core/shown-tree.ts'
import { blockNamesOf, loadBlockNames } from './calendar-search-data.ts'

const TREE = 'data/users/u1/a_u1_plan'

test('the names of placed exercises are known, also after their session was saved again', async () => {
  const server = new MemoryServer()
  const block = (name: string) => serializeBlock({ ...newBlock('principal', 10), name }, 0)
  for (const id of ['placed', 'loose']) {
    server.write(`${TREE}/saved/${id}`, { name: id, count: 1, savedAt: 1 })
    server.write(`${TREE}/saved/${id}/blocks/b`, block('Blocaje'))
  }
  server.write(`${TREE}/cal/p`, { tid: 'placed', date: '2026-04-16', team: '' })

  const { store } = server.device()
  showTree(TREE)
  await loadSessions(store, TREE)
  const names = async () => {
    await Promise.all([loadBlockNames(store), loadBlockNames(store)])
    return Object.fromEntries(getSessionStore().saved.map(session => [session.id, blockNamesOf(session)]))
  }
  expect(await names()).toEqual({ placed: ['Blocaje'], loose: [] })
  await store.doc(`${TREE}/saved/placed/blocks/b`).set(block('Despeje'))
  await patchSession(store, TREE, 'placed', { savedAt: 2 })
  expect(await names()).toEqual({ placed: ['Despeje'], loose: [] })
})
