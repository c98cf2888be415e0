import { foldText } from '../../../common/text.ts'
import { folderStore } from '../../core/folders/folder-store.ts'

/** What the coach chose on the club's pages, kept from the save of a team list until the folders follow it. */

/**
 * A removed team always loses its days. "days": its folders go too and the sessions are in none; "keep": the folders
 * become plain ones; "all": the folders go, and the sessions to the trash.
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
