import type { Team } from '../../core/teams/team-model.ts'
import { setTeamHidden } from '../../core/teams/team-store.ts'
import { popToast } from '../../shell/dialogs/toast.ts'
import { syncDraftLists } from '../base/club-draft.ts'
import { archivedSeasonsOf } from '../base/season-archive.ts'

/** Whether switching the team off leaves something behind. `filed` counts its folders, sessions and calendar days. */
export function teamHasContent(team: Pick<Team, 'n' | 's' | 'ms' | 'off'>, filed: number): boolean {
  const parts = [team.s, team.ms, team.off ?? [], archivedSeasonsOf(team.n)]
  return filed > 0 || parts.some(part => part.length > 0)
}

/** Switches a hidden team on again. */
export async function showTeam(team: Pick<Team, 'id' | 'n'>): Promise<void> {
  const failure = await setTeamHidden(team.id, false)
  if (failure) return popToast(failure)
  syncDraftLists(true)
  popToast(`«${team.n}» ya sale en el horario y en el calendario`)
}
