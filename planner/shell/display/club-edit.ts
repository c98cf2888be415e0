import { createContext } from 'react'
import type { ClubInfo } from '../../core/teams/club-sections.ts'
import { clubServices } from '../../core/teams/club-services.ts'
import type { Team } from '../../core/teams/team-model.ts'
import { setTeamHidden } from '../../core/teams/team-store.ts'
import { popToast } from '../dialogs/toast.ts'

/** The record that the editors of kits and staff work on. */
interface ClubEdit {
  info(): ClubInfo
  /** Runs a change of that record and paints its screens again. */
  up(change: (info: ClubInfo) => void): void
  /** Whether there is one to edit. */
  ok(): boolean
}

/** Filled by the club's pages and by the folders, which lie further out; until then there is nothing to edit. */
export const clubEditHooks = {
  /** The club's open draft. */
  draft: { info: () => ({}), up() {}, ok: () => false } as ClubEdit,
  /** Takes teams, kits and staff as they are now into the open draft. */
  syncDraft() {},
  /** How much is filed under a team: folders, sessions and days of the calendar. */
  filedUnder: (_team: string): number => 0,
}

/** Without a provider the editors work on the club's draft; a team's screen provides the team's own record. */
export const ClubEditContext = createContext<ClubEdit>({
  info: () => clubEditHooks.draft.info(),
  up: change => clubEditHooks.draft.ok() && clubEditHooks.draft.up(change),
  ok: () => clubEditHooks.draft.ok(),
})

/** Whether switching the team off leaves something behind, which is worth a question. */
export function teamHasContent(team: Pick<Team, 'n' | 's' | 'ms' | 'off'>): boolean {
  const parts = [team.s, team.ms, team.off ?? [], clubServices.archivedSeasonsOf(team.n)]
  return parts.some(part => part.length > 0) || clubEditHooks.filedUnder(team.n) > 0
}

/** Switches a hidden team on again. */
export async function showTeam(team: Pick<Team, 'id' | 'n'>): Promise<void> {
  const failure = await setTeamHidden(team.id, false)
  if (failure) return popToast(failure)
  clubEditHooks.syncDraft()
  popToast(`«${team.n}» ya sale en el horario y en el calendario`)
}
