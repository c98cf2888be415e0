import { serialQueue } from '../../core/teams/team-folders.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { allTeams } from '../../core/teams/team-store.ts'
import { archiveFailure, archiveSeason, deleteArchivedSeason, seasonArchive } from './season-archive.ts'

/**
 * Archives a saved team's season, then calls `save`, which stores the season `label` in its place. `label` is deleted from
 * the archive only after that, so no failure can lose either season. Returns an empty text, or why the season stays.
 */
export async function replaceSeason(team: Team, label: string, save: () => Promise<string>): Promise<string> {
  const before = seasonArchive.getState().eq
  const refused = archiveSeason(team.n)
  if (refused) return refused
  const wasAdded = seasonArchive.getState().eq !== before
  // The page may end at any moment: the team must not have lost its season before the archive has it.
  const failure = (wasAdded && (await archiveFailure())) || (await save())
  if (!failure && label !== team.t) await unarchive(team.id, label)
  if (failure && wasAdded) await unarchive(team.id, team.t)
  return failure
}

/**
 * Deletes the season `label` from the team's archive. If the same save has renamed the team, a task that is already in the
 * queue first moves the archive to the new name.
 */
function unarchive(teamId: string, label: string): Promise<void> {
  return serialQueue(async () => {
    const team = allTeams().find(({ id }) => id === teamId)
    if (team) deleteArchivedSeason(team.n, label)
  })
}
