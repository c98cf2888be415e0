import { useEffect, useRef } from 'react'
import { getCalendarStore, useCalendarStore } from '../../core/agenda/calendar-store.ts'
import { unknownTeams } from '../../core/agenda/unknown-teams.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore, loadFolders } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { getSessionStore, loadSessions, useSessionStore } from '../../core/sessions/session-store.ts'
import { teamSync } from '../../core/teams/save-teams.ts'
import { type KnownPlans, serialQueue, teamFolderHooks } from '../../core/teams/team-folders.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { namesOf } from '../../core/teams/team-names.ts'
import { getTeamStore, teamsMayBeOld, useTeamStore, visibleTeams } from '../../core/teams/team-store.ts'
import { popWarning, withdrawReport } from '../dialogs/toast.ts'

/** What another device changes of the teams has its folders and days follow there: this one only mends what is left. */
const SETTLE_MS = 20_000

/** Has the folders of sessions follow the teams: those that must be there, and whatever the club's pages change. */
export function useTeamFolders(): void {
  const { store, prof } = useApp()
  const names = useTeamStore(state => namesOf(visibleTeams(state)))
  const tree = useTeamStore(state => state.tree)
  const canWrite = !isViewer(prof)
  // Another device may have planned under a name that a team had before, or be at work on those days.
  const days = useSessionStore(({ places }) => hasUnknownTeams() && places)
  const notes = useCalendarStore(({ wk }) => hasUnknownTeams() && wk)
  const lookedAfter = useRef('')
  const isOld = useTeamStore(teamsMayBeOld)

  // biome-ignore lint/correctness/useExhaustiveDependencies: as long as they change, the look waits
  useEffect(() => {
    if (!canWrite || !tree || isOld || !visibleTeams().length) return
    return lookAfterTeams(store, tree, visibleTeams(), lookedAfter)
  }, [store, tree, names, canWrite, days, notes, isOld])

  useEffect(() => followTeamChanges(store), [store])
}

const hasUnknownTeams = () => unknownTeams().length > 0

/**
 * Until the answer is called; as long as nothing of the tree has been `lookedAfter`, at once. A second look is only for what
 * was news at the first, or failed.
 */
export function lookAfterTeams(
  store: CloudStore,
  tree: string,
  teams: readonly ListedTeam[],
  lookedAfter: { current: string },
): () => void {
  let isLeft: boolean | undefined = true
  const look = async () => {
    if (!isLeft) return
    isLeft = await followTeams(store, tree, teams).catch(() => true)
    if (isNewest(tree, teams)) lookedAfter.current = tree
  }
  const isFirst = lookedAfter.current !== tree
  const looks = [isFirst ? 0 : SETTLE_MS, 2 * SETTLE_MS].map(wait => setTimeout(look, wait))
  return () => looks.forEach(clearTimeout)
}

/** Looks after what the teams have, unless their names have changed again by the time it is their turn. */
export function followTeams(store: CloudStore, tree: string, teams: readonly ListedTeam[]) {
  return queueForTree(store, tree, async () => {
    const isLeft = isNewest(tree, teams) && (await teamFolderHooks.followFormerNames(store, tree, teams))
    if (!isNewest(tree, teams)) return false
    await teamFolderHooks.syncTeamFolders(store, tree, teams)
    await teamFolderHooks.migratePlacedSessions(store, tree)
    return isLeft
  })
}

const isNewest = (tree: string, teams: readonly ListedTeam[]) =>
  getTeamStore().tree === tree && namesOf(visibleTeams()) === namesOf(teams)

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
export function queueForTree<T>(
  store: CloudStore,
  tree: string,
  change: () => Promise<T>,
): Promise<T | undefined> {
  const isShown = () => getFolderStore().tree === tree
  return serialQueue(async () => {
    if (!isShown()) return undefined
    if (!getFolderStore().loaded) await loadFolders(store, tree)
    if (!getSessionStore().loaded) await loadSessions(store, tree)
    return isShown() ? change() : undefined
  })
}
