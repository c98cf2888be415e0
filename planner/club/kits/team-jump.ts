import { createStore } from 'zustand/vanilla'
import type { KitsPart } from '../../core/teams/team-model.ts'
import { clubPageState } from '../base/club-page-state.ts'

interface NamedTeam {
  readonly id?: string | undefined
  readonly of?: string | undefined
  readonly n: string
}

/** The one team whose kits or staff are to be shown; it waits until their editor has that team. */
export const teamJumpRequest = createStore<{
  readonly request?: { what: KitsPart; team: NamedTeam } | undefined
}>(() => ({}))

/** Brings a team's kits or staff into view from anywhere. */
export function openTeamKitsTab(what: KitsPart, team: NamedTeam, openClubPage?: () => void): void {
  teamJumpRequest.setState({ request: { what, team } })
  clubPageState.setState({ tab: what })
  if (!clubPageState.getState().shown) openClubPage?.()
}

/** The tabs hold club teams or a profile's own, so either id may be the one. */
export function findRequestedTeam<T extends NamedTeam>(
  teams: readonly T[],
  wanted: NamedTeam,
): T | undefined {
  return teams.find(({ id }) => id === wanted.of || id === wanted.id) ?? teams.find(({ n }) => n === wanted.n)
}
