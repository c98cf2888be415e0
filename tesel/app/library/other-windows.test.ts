import { beforeEach, expect, test, vi } from 'vitest'
import { showBoard } from '../../editor/commands/open-board.ts'
import { boardContext } from '../../model/context.ts'
import { deepClone } from '../../model/records.ts'
import { session } from '../../model/session.ts'
import { boardStore, type StoreNews } from '../../model/store.ts'
import { board } from '../../model/test-items.ts'
import type { Board } from '../../model/types.ts'
import { followOtherWindows } from './other-windows.ts'

// The stage needs a page; what counts here is which board it gets.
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
    await vi.advanceTimersByTimeAsync(1000)
  }
})
followOtherWindows()

beforeEach(() => {
  showBoard(board('a'))
  vi.clearAllMocks()
})

test('the open board follows, but never over a change made here', async () => {
  await tell({ board: board('a', { title: 'new', updated: 2 }) })
  expect(boardContext.board!.title).toBe('new')
  // Undo can bring back what was here.
  expect(session.undoS.map(step => JSON.parse(step).items)).toEqual([board('a').items])
  session.dirty = true
  const next = board('a', { title: 'newer', updated: 3, folder: 'f', ex: 'e', exN: 1 })
  await tell({ board: next })
  // Folder and exercise are taken over, or the next save would undo them.
  expect(boardContext.board).toMatchObject({ title: 'new', folder: 'f', ex: 'e', exN: 1 })
  expect(session.saved.get('a')).toEqual(next)
})

test('the open board, deleted elsewhere, can be saved again; the draft stays what it was', async () => {
  await tell({ gone: 'a' })
  expect([session.saved.has('a'), session.dirty, set.mock.calls]).toEqual([false, true, []])
})

test('what is taken out of the profile elsewhere does not come back from here', async () => {
  const crest = 'data:image/png;base64,AAAA'
  Object.assign(session.profile, { name: 'Marta', crest, crestOrig: crest, autoNum: true })
  await tell({ key: 'profile', value: { name: 'Marta', club: '', crest: '', autoNum: false } })
  expect(deepClone(session.profile)).toMatchObject({ name: 'Marta', crest: '', autoNum: false })
  expect(deepClone(session.profile)).not.toHaveProperty('crestOrig')
})
