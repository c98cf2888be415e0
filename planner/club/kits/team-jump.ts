import { createStore } from 'zustand/vanilla'
import type { KitsOrStaff } from '../../core/teams/team-model.ts'
import { clubPageState } from '../base/club-page-state.ts'

interface NamedTeam {
  readonly id?: string | undefined
  readonly of?: string | undefined
  readonly n: string
}

/** A request to show one team's kits or staff. It waits until the editor of kits or staff lists that team. */
export const teamJumpRequest = createStore<{
  readonly request?: { what: KitsOrStaff; team: NamedTeam } | undefined
}>(() => ({}))

/** Brings a team's kits or staff into view from anywhere. */
export function openTeamKitsTab(what: KitsOrStaff, team: NamedTeam, openClubPage?: () => void): void {
  teamJumpRequest.setState({ request: { what, team } })
  clubPageState.setState({ tab: what })
  if (!clubPageState.getState().shown) openClubPage?.()
}

/** A tab has the id of a club team (`of`) or of the profile's own team, so either may match. */
export function findRequestedTeam<T extends NamedTeam>(
  teams: readonly T[],
  wanted: NamedTeam,
): T | undefined {
  return teams.find(({ id }) => id === wanted.of || id === wanted.id) ?? teams.find(({ n }) => n === wanted.n)
}
