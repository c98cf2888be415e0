import { useEffect, useRef } from 'react'
import { getCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore, loadFolders } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { getSessionStore, loadSessions, useSessionStore } from '../../core/sessions/session-store.ts'
import { teamSync } from '../../core/teams/save-teams.ts'
import { type KnownPlans, serialQueue, teamFolderHooks } from '../../core/teams/team-folders.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { getTeamStore, teamsMayBeOld, useTeamStore, visibleTeams } from '../../core/teams/team-store.ts'
import { popWarning, withdrawReport } from '../dialogs/toast.ts'

/** What another device changes of the teams has its folders and days follow there: this one only mends what is left. */
const SETTLE_MS = 20_000

/** Has the folders of sessions follow the teams: those that must be there, and whatever the club's pages change. */
export function useTeamFolders(): void {
  const { store, prof } = useApp()
  const teams = useTeamStore(visibleTeams)
  const tree = useTeamStore(state => state.tree)
  const canWrite = !isViewer(prof)
  // Another device may have written them under a name that the team had before.
  const placed = useSessionStore(({ places }) => [...new Set(places.map(place => place.team))].sort().join())
  const hasNotes = useCalendarStore(state => state.loaded)
  const lookedAfter = useRef('')
  const isOld = useTeamStore(teamsMayBeOld)

  // biome-ignore lint/correctness/useExhaustiveDependencies: days and notes that come later are looked through too
  useEffect(() => {
    if (!canWrite || !tree || !teams.length || isOld) return
    return lookAfterTeams(store, tree, teams, lookedAfter)
  }, [store, tree, teams, canWrite, placed, hasNotes, isOld])

  useEffect(() => followTeamChanges(store), [store])
}

/**
 * Twice, unless the answer is called before: what is news at the first look is mended at the second. As long as nothing of
 * the tree has been `lookedAfter`, the first comes at once.
 */
export function lookAfterTeams(
  store: CloudStore,
  tree: string,
  teams: readonly ListedTeam[],
  lookedAfter: { current: string },
): () => void {
  const look = async () => {
    await followTeams(store, tree, teams).catch(() => {})
    if (visibleTeams() === teams) lookedAfter.current = tree
  }
  const isFirst = lookedAfter.current !== tree
  const looks = [isFirst ? 0 : SETTLE_MS, 2 * SETTLE_MS].map(wait => setTimeout(look, wait))
  return () => looks.forEach(clearTimeout)
}

/** Looks after what the teams have, unless the list has changed again by the time it is their turn. */
export function followTeams(store: CloudStore, tree: string, teams: readonly ListedTeam[]): Promise<void> {
  const isNewest = () => getTeamStore().tree === tree && visibleTeams() === teams
  return queueForTree(store, tree, async () => {
    if (!isNewest()) return
    await teamFolderHooks.followFormerNames(store, tree, teams)
    if (!isNewest()) return
    await teamFolderHooks.syncTeamFolders(store, tree, teams)
    await teamFolderHooks.migratePlacedSessions(store, tree)
  })
}

/** Has everything that belongs to a team follow each change of the list, until the answer is called. */
export function followTeamChanges(store: CloudStore): () => void {
  teamSync.sync = (before, after, saved) => {
    const { tree } = getTeamStore()
    const known = knownPlans()
    const following = queueForTree(store, tree, () => {
      withdrawReport()
      return teamFolderHooks.applyClubTeamChanges(store, tree, before, after, saved, known)
    })
    following.catch(error => {
      const reason = error instanceof Error && error.message ? ` (${error.message})` : ''
      popWarning(`No se pudieron actualizar las carpetas con los cambios de Club${reason}`)
    })
    return following
  }
  return () => {
    teamSync.sync = undefined
  }
}

function knownPlans(): KnownPlans | undefined {
  const { loaded, places } = getSessionStore()
  const { loaded: hasNotes, wk } = getCalendarStore()
  return loaded ? { days: new Set(places.map(({ id }) => id)), notes: hasNotes ? wk : undefined } : undefined
}

/** Runs a change of a profile's folders once its lists are known; when another profile is shown by then, not at all. */
export function queueForTree(store: CloudStore, tree: string, change: () => Promise<void>): Promise<void> {
  const isShown = () => getFolderStore().tree === tree
  return serialQueue(async () => {
    if (!isShown()) return
    if (!getFolderStore().loaded) await loadFolders(store, tree)
    if (!getSessionStore().loaded) await loadSessions(store, tree)
    if (isShown()) await change()
  })
}
