import { beforeEach, expect, test, vi } from 'vitest'
import { showBoard } from '../../editor/commands/open-board.ts'
import { boardContext } from '../../model/context.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { boardStore, type StoreNews } from '../../model/store.ts'
import { board } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { followOtherWindows } from './other-windows.ts'

// Drawing on the stage needs a real page. These tests only check which board is open.
vi.mock('../../editor/commands/open-board.ts', () => ({
  showBoard(board: Board) {
    boardContext.board = deepClone(board)
    Object.assign(session, { undoS: [], dirty: false })
  },
}))
vi.useFakeTimers()

const set = vi.spyOn(boardStore, 'set').mockResolvedValue(true)
let tell: (news: StoreNews) => Promise<void>
vi.spyOn(boardStore, 'follow').mockImplementation(heard => {
  tell = async news => {
    heard(news)
    // If this window wrote a draft, it would do so within this time.
    await vi.advanceTimersByTimeAsync(1000)
  }
})
followOtherWindows()

beforeEach(() => {
  showBoard(board('a'))
  vi.clearAllMocks()
})

test('the open board takes over what another window saves, unless it has unsaved changes', async () => {
  await tell({ board: board('a', { title: 'new', updated: 2 }) })
  expect(boardContext.board!.title).toBe('new')
  // Undo can bring back the board as it was in this window.
  expect(session.undoS.map(step => JSON.parse(step).items)).toEqual([board('a').items])
  session.dirty = true
  const next = board('a', { title: 'newer', updated: 3, folder: 'f', ex: 'e', exN: 1 })
  await tell({ board: next })
  // Folder and exercise are taken over even then: otherwise the next save would undo their change.
  expect(boardContext.board).toMatchObject({ title: 'new', folder: 'f', ex: 'e', exN: 1 })
  expect(session.saved.get('a')).toEqual(next)
})

test('an open board that another window deletes counts as unsaved, and no draft is written', async () => {
  await tell({ gone: 'a' })
  expect([session.saved.has('a'), session.dirty, set.mock.calls]).toEqual([false, true, []])
})

test('what another window removes from the profile is removed here too', async () => {
  const crest = 'data:image/png;base64,AAAA'
  Object.assign(session.profile, { name: 'Marta', crest, crestOrig: crest, autoNum: true })
  await tell({ key: 'profile', value: { name: 'Marta', club: '', crest: '', autoNum: false } })
  expect(deepClone(session.profile)).toMatchObject({ name: 'Marta', crest: '', autoNum: false })
  expect(deepClone(session.profile)).not.toHaveProperty('crestOrig')
})
