import { createContext } from 'react'
import type { ClubInfo } from '../core/club-sections.ts'
import type { Team } from '../core/team-model.ts'
import { setTeamHidden } from '../core/team-store.ts'
import { popToast } from './toast.ts'

/** The record that the editors of kits and staff work on. */
export interface ClubEdit {
  info(): ClubInfo
  /** Runs a change of that record and paints its screens again. */
  up(change: (info: ClubInfo) => void): void
  /** Whether there is one to edit. */
  ok(): boolean
}

/** Filled by the club's store and by the folders, which lie further out; until then nobody has anything. */
export const clubHooks = {
  /** The club's open draft. */
  draft: { info: () => ({}), up() {}, ok: () => false } as ClubEdit,
  /** Takes teams, kits and staff as they are now into the open draft. */
  syncDraft() {},
  archivedSeasonCount: (_team: string): number => 0,
  /** How much is filed under a team: folders, sessions and days of the calendar. */
  filedUnder: (_team: string): number => 0,
}

/** Without a provider the editors work on the club's draft; a team's screen provides the team's own record. */
export const ClubEditContext = createContext<ClubEdit>({
  info: () => clubHooks.draft.info(),
  up: change => clubHooks.draft.ok() && clubHooks.draft.up(change),
  ok: () => clubHooks.draft.ok(),
})

/** Whether switching the team off leaves something behind, which is worth a question. */
export function teamHasContent(team: Pick<Team, 'n' | 's' | 'ms' | 'off'>): boolean {
  const own = team.s.length + team.ms.length + (team.off?.length ?? 0)
  return own > 0 || clubHooks.archivedSeasonCount(team.n) > 0 || clubHooks.filedUnder(team.n) > 0
}

/** Switches a hidden team on again. */
export async function showTeam(team: Pick<Team, 'id' | 'n'>): Promise<void> {
  const failure = await setTeamHidden(team.id, false)
  if (failure) return popToast(failure)
  clubHooks.syncDraft()
  popToast(`«${team.n}» ya sale en el horario y en el calendario`)
}
