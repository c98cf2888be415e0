import { expect, test, vi } from 'vitest'
import { session } from '../../model/session.ts'
import { update } from './register.ts'

const saveBoard = vi.hoisted(() => vi.fn(async () => false))
vi.mock('../library/save-board.ts', () => ({ saveBoard }))

test('a new version of the app does not start while the open board cannot be saved', async () => {
  const postMessage = vi.fn()
  const worker = { postMessage } as unknown as ServiceWorker
  session.dirty = true
  await update(worker)
  expect(postMessage).not.toHaveBeenCalled()
  saveBoard.mockResolvedValue(true)
  await update(worker)
  expect(postMessage).toHaveBeenCalledWith('skip')
})
