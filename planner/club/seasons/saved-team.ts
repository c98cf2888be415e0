import type { ListedTeam } from '../../core/teams/team-lists.ts'
import { allTeams } from '../../core/teams/team-store.ts'

/**
 * The team as it is stored. Its archive, folders and days are found by its stored name: the name in its card may be half
 * typed, or another team's.
 */
export function savedTeam({ id }: { readonly id?: string }): ListedTeam | undefined {
  return allTeams().find(team => team.id === id)
}

/** The stored team, unless it is switched off: then it has no seasons, kits and staff to show. */
export function shownTeam(team: { readonly id?: string }): ListedTeam | undefined {
  const saved = savedTeam(team)
  return saved?.hid ? undefined : saved
}

/** What a team still needs before its seasons, kits and staff can be shown. */
export function missingStep(team: { readonly id?: string }): string {
  return savedTeam(team)?.hid ? 'Activa «Lo llevo»' : 'Acepta el equipo'
}
