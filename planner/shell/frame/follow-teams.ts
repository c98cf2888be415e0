import { useEffect } from 'react'
import { calendarStore, getCalendarStore } from '../../core/agenda/calendar-store.ts'
import { unknownTeams } from '../../core/agenda/unknown-teams.ts'
import type { CloudStore } from '../../core/cloud/store.ts'
import { getFolderStore, loadFolders } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { isViewer } from '../../core/profile/roles.ts'
import { getSessionStore, loadSessions, sessionStore } from '../../core/sessions/session-store.ts'
import { teamSync } from '../../core/teams/save-teams.ts'
import { type PlansBeforeChange, serialQueue, teamFolderHooks } from '../../core/teams/team-folders.ts'
import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { namesOf } from '../../core/teams/team-names.ts'
import { getTeamStore, teamStore, teamsMayBeOld, visibleTeams } from '../../core/teams/team-store.ts'
import { popWarning, withdrawUpkeepNote } from '../dialogs/toast.ts'

/** A device that renames a team also renames it in folders and days. After this time, other devices do the rest. */
const SETTLE_MS = 20_000

/** Keeps the folders of sessions in line with the teams: makes missing ones, and follows changes on the club's pages. */
export function useTeamFolders(): void {
  const { store, prof } = useApp()
  const canWrite = !isViewer(prof)
  useEffect(() => (canWrite ? lookAfterTeams(store) : undefined), [store, canWrite])
  useEffect(() => followTeamChanges(store), [store])
}

/**
 * Calls `followTeams` for the shown teams until the returned function is called: at once when a profile's data are opened,
 * and some time after each change that may need it. If a call fails or leaves something undone, a second one follows.
 */
export function lookAfterTeams(store: CloudStore): () => void {
  let lookedAfter = ''
  let timers: ReturnType<typeof setTimeout>[] = []
  const end = () => timers.forEach(clearTimeout)

  function begin(): void {
    end()
    const { tree } = getTeamStore()
    const teams = visibleTeams()
    if (!tree || teamsMayBeOld() || !teams.length) return
    let needsLook = true
    const look = async () => {
      if (!needsLook) return
      const following = teamFolderHooks.fetchCode().then(() => followTeams(store, tree, teams))
      needsLook = !!(await following.catch(() => true))
      if (!areCurrent(tree, teams)) return
      lookedAfter = tree
      if (!needsLook) await teamFolderHooks.migratePlacedSessions(store, tree, teams).catch(() => {})
    }
    timers = [lookedAfter === tree ? SETTLE_MS : 0, 2 * SETTLE_MS].map(wait => setTimeout(look, wait))
  }

  begin()
  const keyOf = (state: ReturnType<typeof getTeamStore>) =>
    [state.tree, teamsMayBeOld(state), namesOf(visibleTeams(state))].join()
  // If days or notes have a name that no team has, another device has used a former name or is still renaming the team: the
  // wait begins anew.
  const beginIfLeft = () => unknownTeams().length && begin()
  const ends = [
    teamStore.subscribe((now, before) => keyOf(now) !== keyOf(before) && begin()),
    sessionStore.subscribe(
      (now, before) =>
        now.places !== before.places && teamsOnDays(now) !== teamsOnDays(before) && beginIfLeft(),
    ),
    calendarStore.subscribe((now, before) => now.wk !== before.wk && beginIfLeft()),
    // On a new device, a look may have given up on old sessions when the network fell silent during their download.
    sessionStore.subscribe((now, before) => before.isUnread && !now.isUnread && begin()),
    end,
  ]
  return () => {
    for (const stop of ends) stop()
  }
}

const teamsOnDays = ({ places }: ReturnType<typeof getSessionStore>) =>
  [...new Set(places.map(({ team }) => team))].sort().join()

/** Brings folders and days in line with the teams, unless the teams' names have changed again before its turn comes. */
export function followTeams(store: CloudStore, tree: string, teams: readonly ListedTeam[]) {
  return queueForTree(store, tree, async () => {
    if (!areCurrent(tree, teams)) return false
    const needsLaterLook = await teamFolderHooks.followFormerNames(store, tree, teams)
    if (!areCurrent(tree, teams)) return false
    await teamFolderHooks.syncTeamFolders(store, tree, teams)
    return needsLaterLook
  })
}

/** Whether the teams still have the same names. */
export const areCurrent = (tree: string, teams: readonly ListedTeam[]) =>
  getTeamStore().tree === tree && namesOf(visibleTeams()) === namesOf(teams)

/** Carries each change of the teams over to folders, days and notes, until the returned function is called. */
export function followTeamChanges(store: CloudStore): () => void {
  teamSync.sync = (before, after, saved) => {
    const { tree } = getTeamStore()
    const plans = plansBeforeChange()
    const following = queueForTree(store, tree, () => {
      withdrawUpkeepNote()
      return teamFolderHooks.applyClubTeamChanges(store, tree, before, after, saved, plans)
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

function plansBeforeChange(): PlansBeforeChange | undefined {
  const { loaded, places } = getSessionStore()
  const { loaded: hasNotes, wk } = getCalendarStore()
  return loaded ? { days: new Set(places.map(({ id }) => id)), notes: hasNotes ? wk : undefined } : undefined
}

/** Runs a change of a profile's folders once its lists are loaded, unless another profile is shown by then. */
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
