import { afterEach, expect, test, vi } from 'vitest'
import { MemoryServer } from '../../core/cloud/memory-client.ts'
import { getFolderStore } from '../../core/folders/folder-store.ts'
import { sessionStore } from '../../core/sessions/session-store.ts'
import { showTree } from '../../core/shown-tree.ts'
import { provideTeamFolders } from '../../core/teams/team-folders.ts'
import { normalizeOwnTeamList } from '../../core/teams/team-model.ts'
import { teamStore } from '../../core/teams/team-store.ts'
import { lookAfterTeams, queueForTree } from './follow-teams.ts'

const ANA = 'data/users/u1/a_u1_plan'
const LUIS = 'data/users/u1/a_u1_pf_luis'

afterEach(() => void vi.useRealTimers())

test("changes of a profile's folders run one after the other, and not at all once another profile is shown", async () => {
  const { store } = new MemoryServer().device()
  const done: string[] = []
  const change = (name: string) => async () => {
    expect(getFolderStore()).toMatchObject({ tree: ANA, loaded: true })
    await Promise.resolve()
    done.push(name)
  }
  showTree(ANA)
  const first = queueForTree(store, ANA, change('first'))
  const failing = queueForTree(store, ANA, async () => {
    throw new Error('refused')
  })
  const second = queueForTree(store, ANA, change('second'))
  await expect(failing).rejects.toThrow('refused')
  await Promise.all([first, second])

  const late = queueForTree(store, ANA, change('late'))
  showTree(LUIS)
  await late
  expect(done).toEqual(['first', 'second'])
})

/** Opens the app with a team, and lets a minute pass. */
async function openForAMinute(fetchCode: () => Promise<void>) {
  vi.useFakeTimers()
  const nothing = async () => {}
  // As in the app, this begins by fetching its code.
  const followFormerNames = vi.fn(() => fetchCode().then(() => false))
  provideTeamFolders({
    fetchCode,
    followFormerNames,
    syncTeamFolders: nothing,
    migratePlacedSessions: nothing,
    applyClubTeamChanges: nothing,
  })
  showTree(ANA)
  teamStore.setState({
    tree: ANA,
    sure: true,
    own: normalizeOwnTeamList({ gr: [{ id: 'g', n: 'Juvenil' }] }),
  })
  const { store } = new MemoryServer().device()
  const end = lookAfterTeams(store)
  await vi.advanceTimersByTimeAsync(60_000)
  return { store, end, followFormerNames }
}

test("a day that has a team's former name gets the new one even while other days keep being planned", async () => {
  const { end, followFormerNames } = await openForAMinute(async () => {})
  expect(followFormerNames).toHaveBeenCalledTimes(1)
  for (let day = 10; day < 14; day++) {
    const place = { id: `p${day}`, tid: 's', date: `2026-03-${day}`, team: day === 10 ? 'Cadete' : 'Juvenil' }
    sessionStore.setState(({ places }) => ({ places: [...places, place] }))
    await vi.advanceTimersByTimeAsync(10_000)
  }
  end()
  expect(followFormerNames).toHaveBeenCalledTimes(2)
})

test('once a new device has all sessions, their folders are looked after again', async () => {
  const { end, followFormerNames } = await openForAMinute(async () => {})
  sessionStore.setState({ isUnread: 'arriving' })
  await vi.advanceTimersByTimeAsync(60_000)
  expect(followFormerNames).toHaveBeenCalledTimes(1)
  sessionStore.setState({ isUnread: false })
  await vi.advanceTimersByTimeAsync(60_000)
  end()
  expect(followFormerNames).toHaveBeenCalledTimes(2)
})

test('a save does not wait while code is being fetched on a silent connection', async () => {
  const { store, end } = await openForAMinute(() => new Promise(() => {}))
  const save = vi.fn(async () => {})
  void queueForTree(store, ANA, save)
  await vi.advanceTimersByTimeAsync(1000)
  end()
  expect(save).toHaveBeenCalled()
})
