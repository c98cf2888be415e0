import { useEffect, useState } from 'react'
import { serialQueue } from '../../core/teams/team-folders.ts'
import { findOwnTeam } from '../../core/teams/team-lists.ts'
import { teamStore } from '../../core/teams/team-store.ts'
import { autoFolderKeys, type FolderRemoval, folderKey } from '../../library/filing/removal-choices.ts'

/**
 * Keeps what was chosen for the folders of a team's deleted mesocycles while its card is open. The folders' upkeep gets a
 * choice only with the save that drops the mesocycle: one that was discarded must not apply to a later deletion.
 */
export function useFolderChoices(teamId = ''): (cycleId: string, choice: FolderRemoval) => void {
  const [choices] = useState(() => new Map<string, FolderRemoval>())
  useEffect(
    () =>
      teamStore.subscribe((now, before) => {
        const [team, old] = [now, before].map(({ own }) => findOwnTeam(own, teamId))
        if (!team || team.t !== old?.t) return
        for (const { id, n } of old.ms) {
          const choice = choices.get(id)
          if (choice && !team.ms.some(cycle => cycle.id === id))
            handOver(folderKey(team.n, team.t, n), choice)
        }
      }),
    [teamId, choices],
  )
  return (cycleId, choice) => choices.set(cycleId, choice)
}

/** The save queues the folders' upkeep, which uses the choice, right after this. The choice is deleted behind it. */
function handOver(key: string, choice: FolderRemoval): void {
  autoFolderKeys.set(key, choice)
  queueMicrotask(() => serialQueue(async () => void autoFolderKeys.delete(key)))
}
