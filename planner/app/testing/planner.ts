import { vi } from 'vitest'
import type { MemoryDevice, MemoryServer } from '../../core/cloud/memory-client.ts'
import type { CloudEvents } from '../../core/cloud/signed-in.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { treePath } from '../../core/profile/account-docs.ts'
import type { Profile } from '../../core/profile/profile.ts'

/** For tests: the planner as it runs on one device, without its screens. */

export const UID = 'u1'
export const TREE = `data/users/${UID}/a_${UID}_plan`
export const ADMIN: Profile = { id: 'a', name: 'Ana', admin: true, role: 'admin', dk: 'root' }

export type Planner = Awaited<ReturnType<typeof startPlanner>>

/** Loads another copy of the planner's code, which has its own stores. Each `enter` opens a profile on a new device. */
export async function startPlanner() {
  vi.resetModules()
  let device: MemoryDevice
  const listeners = new Set<(event: CloudEvents['velmar-cloud-synced']) => void>()
  const cloudStore = new Proxy({} as CloudStore, { get: (_, name) => Reflect.get(device.store, name) })
  vi.doMock('../../core/cloud/signed-in.ts', () => ({
    cloudStore,
    onCloudEvent: (_: string, heard: (event: CloudEvents['velmar-cloud-synced']) => void) =>
      listeners.add(heard),
  }))
  const code = await loadCode()
  const { shown, sessions, exercises, folders, goals, frame } = code

  code.teamFolders.provideTeamFolders({
    ...code.upkeep,
    ...code.former,
    fetchCode: async () => {},
    migratePlacedSessions: async () => {},
  })
  const messages: string[] = []
  code.clubScreen.provideClubOutput({
    alert: text => void messages.push(text),
    toast() {},
    warn: text => void messages.push(text),
    theme() {},
    keepCard() {},
  })
  code.shownClub.watchClub()
  code.club.setClubCloud(cloudStore)
  code.follow.followCloud()
  frame.followTeamChanges(cloudStore)
  let endLooks = () => {}

  return {
    ...code,
    store: cloudStore,
    messages,
    device: () => device,

    /** Without `hears` the device doesn't learn of others' changes, as if its connection had died unnoticed. */
    async enter(server: MemoryServer, hears = true, profile = ADMIN) {
      const { admin } = profile
      const tree = treePath(UID, profile)
      shown.resetListStores()
      code.club.resetClubStore()
      endLooks()
      endLooks = frame.lookAfterTeams(cloudStore)
      code.state.setApp({ account: undefined, prof: undefined, datap: undefined, profs: [] })
      device = server.device({
        onChanged: path => {
          for (const heard of listeners) heard({ path })
        },
      })
      if (!hears) device.client.follow = () => () => {}
      messages.length = 0
      code.state.setApp({
        account: { uid: UID, email: 'ana@club.es' } as never,
        prof: profile,
        datap: profile,
        profs: [profile],
        phase: 'app',
      })
      shown.showTree(tree)
      const rights = { root: admin, admin, power: false, actorAdmin: admin, canWrite: true }
      await Promise.all([
        code.club.loadClubForProfile(UID, { base: tree, ...rights }),
        sessions.loadSessions(cloudStore, tree),
        exercises.loadExercises(cloudStore, tree),
        folders.loadFolders(cloudStore, tree),
        goals.loadWeekGoals(cloudStore, tree),
      ])
    },
  }
}

async function loadCode() {
  const [follow, state, shown, club, clubScreen, shownClub, draft, clubSaving, archive, edits, cards] =
    await Promise.all([
      import('../follow-cloud.ts'),
      import('../app-state.ts'),
      import('../../core/shown-tree.ts'),
      import('../../club/base/club-store.ts'),
      import('../../club/base/club-output.ts'),
      import('../../club/base/shown-club.ts'),
      import('../../club/base/club-draft.ts'),
      import('../../club/base/club-saving.ts'),
      import('../../club/base/season-archive.ts'),
      import('../../club/base/team-edits.ts'),
      import('../../club/teams/team-cards.ts'),
    ])
  const [teams, saving, teamFolders, sessions, exercises, folders, goals, calendar, kits, frame] =
    await Promise.all([
      import('../../core/teams/team-store.ts'),
      import('../../core/teams/save-teams.ts'),
      import('../../core/teams/team-folders.ts'),
      import('../../core/sessions/session-store.ts'),
      import('../../core/exercises/exercise-store.ts'),
      import('../../core/folders/folder-store.ts'),
      import('../../core/agenda/week-goals.ts'),
      import('../../core/agenda/calendar-store.ts'),
      import('../../club/kits/team-kits.ts'),
      import('../../shell/frame/follow-teams.ts'),
    ])
  const [profileList, coaching] = await Promise.all([
    import('../profile-list.ts'),
    import('../../club/teams/coaching.ts'),
  ])
  const [upkeep, former, sessionEditor, exerciseEditor, order, items, trash, sessionCopies, ownLists] =
    await Promise.all([
      import('../../library/filing/upkeep.ts'),
      import('../../library/filing/former-names.ts'),
      import('../../editing/session/model/session-controller.ts'),
      import('../../editing/exercise/exercise-controller.ts'),
      import('../../library/drag/manual-order.ts'),
      import('../../library/cards/item-changes.ts'),
      import('../../library/trash/trash-actions.ts'),
      import('../../library/filing/session-copies.ts'),
      import('../../editing/own-lists/own-lists-store.ts'),
    ])
  return {
    ...{ profileList, coaching },
    ...{ follow, state, shown, club, clubScreen, shownClub, draft, clubSaving, archive, edits, cards },
    ...{ teams, saving, teamFolders, sessions, exercises, folders, goals, calendar, kits, frame },
    ...{ upkeep, former, sessionEditor, exerciseEditor, order, items, trash, sessionCopies, ownLists },
  }
}
