import { expect, onTestFinished, test, vi } from 'vitest'
import { followRenames } from './follow-renames.ts'
import { JUVENIL, memoryLibrary, TREE } from './memory-library.ts'

vi.mock('../../shell/dialogs/toast.ts')

test('renaming a team keeps what another device has changed while the server was silent', async () => {
  vi.useFakeTimers()
  onTestFinished(() => void vi.useRealTimers())
  const was = { ...JUVENIL, ta: '' }
  const is = { ...was, n: 'Juvenil B' }
  const library = memoryLibrary([is])
  library.session('Saques')
  const write = (date: string) => library.write('cal/1', { tid: 'Saques', date, team: 'Juvenil' })
  write('2026-01-10')
  await library.enter()
  library.store.follow([`${TREE}/cal`])
  await vi.advanceTimersByTimeAsync(10_000)

  library.server.rule({ silent: true, only: 'read' })
  write('2026-01-17')
  followRenames(library.store, TREE, [{ was, is }]).catch(() => {})
  await vi.advanceTimersByTimeAsync(60_000)
  expect(library.read('cal/1')).toMatchObject({ date: '2026-01-17' })
})
