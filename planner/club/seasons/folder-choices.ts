import { useEffect, useState } from 'react'
import { serialQueue } from '../../core/teams/team-folders.ts'
import { findOwnTeam } from '../../core/teams/team-lists.ts'
import { teamStore } from '../../core/teams/team-store.ts'
import { type FolderRemoval, folderKey, pendingFolderRemovals } from '../../library/filing/removal-choices.ts'

/**
 * Keeps what the coach chose for the folders of deleted mesocycles while the team's card is open. A choice takes effect only
 * once a save has removed the mesocycle: if the deletion is discarded, the choice must not apply to a later one.
 */
export function useFolderChoices(teamId = ''): (cycleId: string, choice: FolderRemoval) => void {
  const [choices] = useState(() => new Map<string, FolderRemoval>())
  useEffect(
    () =>
      teamStore.subscribe((now, before) => {
        const [team, old] = [now, before].map(({ own }) => findOwnTeam(own, teamId))
        // Another season brings other mesocycles: the old ones weren't deleted.
        if (!team || team.t !== old?.t) return
        for (const { id, n } of old.ms) {
          const choice = choices.get(id)
          if (choice && !team.ms.some(cycle => cycle.id === id))
            passToUpkeep(folderKey(team.n, team.t, n), choice)
        }
      }),
    [teamId, choices],
  )
  return (cycleId, choice) => choices.set(cycleId, choice)
}

/**
 * Passes a choice on to the folders' upkeep, which the save puts in the queue right after this. The microtask puts the
 * choice's deletion in the queue behind it.
 */
function passToUpkeep(key: string, choice: FolderRemoval): void {
  pendingFolderRemovals.set(key, choice)
  queueMicrotask(() => serialQueue(async () => void pendingFolderRemovals.delete(key)))
}
