import { useEffect, useState } from 'react'
import { findOwnTeam } from '../../core/teams/team-lists.ts'
import { teamStore } from '../../core/teams/team-store.ts'
import { autoFolderKeys, type FolderRemoval, folderKey } from '../../library/filing/removal-choices.ts'

/**
 * Keeps what was chosen for the folders of a team's deleted mesocycles while its card is open. The folders learn of it
 * only with the save that drops the mesocycle, whoever makes it: a discarded choice must never meet a later deletion.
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
            autoFolderKeys.set(folderKey(team.n, team.t, n), choice)
        }
      }),
    [teamId, choices],
  )
  return (cycleId, choice) => choices.set(cycleId, choice)
}
