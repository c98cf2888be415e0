import { expect, test } from 'vitest'
import { getCalendarStore, patchCalendarStore } from '../../core/agenda/calendar-store.ts'
import { newBlock, serializeBlock } from '../../core/blocks/block.ts'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { getSessionStore, loadSessions, patchSession } from '../../core/sessions/session-store.ts'
import { showTree } from '../../core/shown-tree.ts'
import { blockNamesOf, jumpCalendar, loadBlockNames, longDateLabel } from './calendar-search-data.ts'

const TREE = 'data/users/u1/a_u1_plan'

const block = (name: string) => serializeBlock({ ...newBlock('principal', 10), name }, 0)

/** Two sessions with one exercise each. Only "placed" is on the calendar. */
function writeSessions(server: MemoryServer, tree: string) {
  for (const id of ['placed', 'loose']) {
    server.write(`${tree}/saved/${id}`, { name: id, count: 1, savedAt: 1 })
    server.write(`${tree}/saved/${id}/blocks/b`, block('Blocaje'))
  }
  server.write(`${tree}/cal/p`, { tid: 'placed', date: '2026-04-16', team: '' })
}

test('exercise names are loaded for the sessions on the calendar, and again after a session has been saved', async () => {
  const server = new MemoryServer()
  writeSessions(server, TREE)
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

test("names that never arrive do not hold up those of the next profile's sessions", async () => {
  const server = new MemoryServer()
  const { store } = server.device()
  const open = async (tree: string) => {
    writeSessions(server, tree)
    showTree(tree)
    await loadSessions(store, tree)
  }
  const [silent, next] = ['data/users/u2/a_u2_plan', 'data/users/u2/a_u2_pf_luis']
  server.rule({ path: `${silent}/saved/placed/blocks`, silent: true })
  await open(silent)
  void loadBlockNames(store)
  await open(next)
  await loadBlockNames(store)
  expect(getSessionStore().saved.flatMap(blockNamesOf)).toEqual(['Blocaje'])
})

test('jumping to a search result marks it, and leaves an archived season only if the result is of another team', () => {
  expect(longDateLabel('2026-04-05')).toBe('Domingo 5 abril 2026')
  const season = { team: 'Juvenil A', t: '2024-25' }
  patchCalendarStore({ ct: 'Juvenil A', sv: season, cq: 'jue' })
  jumpCalendar('2026-04-13', 'w', 'Juvenil A')
  expect(getCalendarStore()).toMatchObject({
    cd: '2026-04-13',
    cv: 'w',
    cq: '',
    sv: season,
    hl: { a: '2026-04-13', b: '2026-04-19', m: false },
  })
  jumpCalendar('2026-04-16', 'd', 'Senior', 't1')
  expect(getCalendarStore()).toMatchObject({
    ct: 'Senior',
    sv: undefined,
    hl: { b: '2026-04-16', tid: 't1' },
  })
})
