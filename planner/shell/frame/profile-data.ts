import { useEffect } from 'react'
import { loadExercises } from '../../core/exercises/exercise-store.ts'
import { loadFolders } from '../../core/folders/folder-store.ts'
import { useApp } from '../../core/profile/context.ts'
import { profileDataKey } from '../../core/profile/profile.ts'
import { isViewer, roleOf } from '../../core/profile/roles.ts'
import { comingSessionsFetched } from '../../core/sessions/coming-sessions.ts'
import { loadSessions } from '../../core/sessions/session-store.ts'
import { clubServices } from '../../core/teams/club-services.ts'
import { setActorAdmin } from '../../core/teams/team-store.ts'
import { type LoadedPart, loadKey, markLoaded } from '../views/loading-gate.ts'

/**
 * Loads the lists of the shown profile, and its club with the teams. The app stays covered until both have loaded or
 * failed; what still arrives for a profile that is no longer shown doesn't count.
 */
export function useProfileData(): void {
  const { store, account, prof, datap, dataPath, setTeams } = useApp()
  const shown = datap ?? prof
  const uid = account?.uid ?? ''
  const tree = dataPath(shown)

  const rights = [prof?.admin, isViewer(prof), shown?.admin, shown?.power].join()

  // biome-ignore lint/correctness/useExhaustiveDependencies: only for another profile, other data or other rights
  useEffect(() => {
    if (!prof || !shown) return
    let isCurrent = true
    const mark = (part: LoadedPart) => () => {
      if (isCurrent) markLoaded(loadKey(shown.id, prof.id), part)
    }
    const lists = Promise.allSettled([loadFolders(store, tree), loadSessions(store, tree)])
    void lists.then(mark('datos'))
    let club: Promise<unknown> | undefined
    const loadClub = () => {
      club = clubServices.loadClubForProfile(uid, {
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
    }
    // If another device changes the rights while the club has unsaved edits, it loads once the coach has dealt with them.
    const isHeld = clubServices.clubLeaveGuard(loadClub)
    setActorAdmin(prof.admin)
    if (!isHeld) loadClub()
    // Exercises come last: their pictures would hold up the rest, and on a new device the sessions of the next days.
    const exercises = async () => {
      if (!isCurrent) return
      if (!store.doc(tree).collection('ex').isKnown()) await comingSessionsFetched()
      await loadExercises(store, tree).catch(() => {})
    }
    void Promise.allSettled([lists, club]).then(exercises)
    return () => {
      isCurrent = false
    }
  }, [uid, tree, shown?.id, prof?.id, rights])
}
