import { foldText } from '../../../common/text.ts'
import { folderStore } from '../../core/folders/folder-store.ts'

/** The coach's choices for the folders of removed teams and mesocycles, kept until these folders have been dealt with. */

/**
 * A removed team always loses its days. "days" also deletes its folders, which leaves its sessions in none; "keep" turns
 * them into ordinary folders; "all" deletes them and puts the sessions in the trash.
 */
export type TeamRemoval = 'days' | 'keep' | 'all'

/** The sessions of a removed season or mesocycle move one folder up ("keep") or go to the trash ("all"). */
export type FolderRemoval = 'keep' | 'all'

/** By the team's name. */
export const pendingTeamRemovals = new Map<string, TeamRemoval>()

/** By `folderKey`. */
export const pendingFolderRemovals = new Map<string, FolderRemoval>()

export function folderKey(team: string, season: string, mesocycle = ''): string {
  return [team, season, mesocycle].map(foldText).join('|')
}

/** What was moved out of the folders of removed mesocycles, by the mesocycle's id: an undo brings it back. */
export const movedUp = new Map<
  string,
  { readonly parent: string; readonly items: readonly string[]; readonly folders: readonly string[] }
>()

// The choices don't outlive a change of profile: the next one may have a team of the same name.
folderStore.subscribe((state, before) => {
  if (state.tree === before.tree) return
  pendingTeamRemovals.clear()
  pendingFolderRemovals.clear()
  movedUp.clear()
})
