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

test('a day with a former name of a team is mended even while other days keep being planned', async () => {
  vi.useFakeTimers()
  const followFormerNames = vi.fn(async () => false)
  const nothing = async () => {}
  provideTeamFolders({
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
  const end = lookAfterTeams(new MemoryServer().device().store)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(followFormerNames).toHaveBeenCalledTimes(1)
  for (let day = 10; day < 14; day++) {
    const place = { id: `p${day}`, tid: 's', date: `2026-03-${day}`, team: day === 10 ? 'Cadete' : 'Juvenil' }
    sessionStore.setState(({ places }) => ({ places: [...places, place] }))
    await vi.advanceTimersByTimeAsync(10_000)
  }
  end()
  expect(followFormerNames).toHaveBeenCalledTimes(2)
})
