import { useEffect } from 'react'
import { isViewer, roleOf } from '../../accounts/roles.ts'
import { useApp } from '../../core/app/context.ts'
import { profileDataKey } from '../../core/app/profile.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { clubServices } from '../../core/club-services.ts'
import { loadExercises } from '../../core/exercise-store.ts'
import { getFolderStore, loadFolders } from '../../core/folder-store.ts'
import { getSessionStore, loadSessions } from '../../core/session-store.ts'
import { serialQueue, teamFolderHooks } from '../../core/team-folders.ts'
import { getTeamStore, teamSync, useTeamStore, visibleTeams } from '../../core/team-store.ts'
import { type LoadedPart, loadKey, markLoaded } from '../loading-gate.ts'
import { popToast } from '../toast.ts'

/**
 * Reads what the shown profile has, and its club with the teams. The app stays covered until both have come or failed;
 * a load that was overtaken by another profile's says nothing.
 */
export function useProfileData(): void {
  const { store, account, prof, datap, dataPath, setTeams } = useApp()
  const shown = datap ?? prof
  const uid = account?.uid ?? ''
  const tree = dataPath(shown)

  // biome-ignore lint/correctness/useExhaustiveDependencies: only other people or data are loaded anew
  useEffect(() => {
    if (!prof || !shown) return
    let isCurrent = true
    const mark = (part: LoadedPart) => () => {
      if (isCurrent) markLoaded(loadKey(shown.id, prof.id), part)
    }
    const lists = [loadFolders(store, tree), loadSessions(store, tree), loadExercises(store, tree)]
    void Promise.allSettled(lists).then(mark('datos'))
    const club = clubServices.loadClubForProfile(uid, {
      base: tree,
      root: profileDataKey(shown) === 'root',
      admin: shown.admin,
      power: roleOf(shown) === 'coach' && !!shown.power,
      ...(shown.teams && { teams: shown.teams }),
      actorAdmin: prof.admin,
      canWrite: !isViewer(prof),
      onTeams: teams => setTeams(shown.id, teams).catch(() => {}),
    })
    void Promise.allSettled([club]).then(mark('club'))
    return () => {
      isCurrent = false
    }
  }, [uid, tree, shown?.id, prof?.id])
}

/** Has the folders of sessions follow the teams: those that must be there, and whatever the club's pages change. */
export function useTeamFolders(): void {
  const { store, prof } = useApp()
  const teams = useTeamStore(visibleTeams)
  const tree = useTeamStore(state => state.tree)
  const canWrite = !isViewer(prof)

  useEffect(() => {
    if (!canWrite || !tree || !teams.length) return
    const isNewest = () => getTeamStore().tree === tree && visibleTeams() === teams
    queueForTree(store, tree, async () => {
      if (!isNewest()) return
      await teamFolderHooks.syncTeamFolders(store, tree, teams)
      await teamFolderHooks.migratePlacedSessions(store, tree)
    }).catch(() => {})
  }, [store, tree, teams, canWrite])

  useEffect(() => {
    teamSync.sync = (before, after) => {
      const { tree } = getTeamStore()
      queueForTree(store, tree, () => teamFolderHooks.applyClubTeamChanges(store, tree, before, after)).catch(
        error => {
          const reason = error instanceof Error && error.message ? ` (${error.message})` : ''
          popToast(`No se pudieron actualizar las carpetas con los cambios de Club${reason}`)
        },
      )
    }
    return () => {
      teamSync.sync = undefined
    }
  }, [store])
}

/** Runs a change of a profile's folders once its lists are known; when another profile is shown by then, not at all. */
function queueForTree(store: CloudStore, tree: string, change: () => Promise<void>): Promise<void> {
  const isShown = () => getFolderStore().tree === tree
  return serialQueue(async () => {
    if (!isShown()) return
    if (!getFolderStore().loaded) await loadFolders(store, tree)
    if (!getSessionStore().loaded) await loadSessions(store, tree)
    if (isShown()) await change()
  })
}
