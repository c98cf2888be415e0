import type { Profile } from '../../core/profile/profile.ts'
import { isViewer, ROLE_LABELS, roleOf, viewableProfiles } from '../../core/profile/roles.ts'
import type { ClubTeam } from '../../core/teams/team-model.ts'

/** The names of the club teams that a coach coaches, in one text. */
export function coachedTeamNames({ teams = [] }: Profile, clubTeams: readonly ClubTeam[]): string {
  const names = teams.map(id => clubTeams.find(team => team.id === id)?.n)
  return names.filter(Boolean).join(', ')
}

/** A profile's role, with its teams and rights: "Entrenador Principal · Juvenil A · potestad total". */
export function roleLine(
  profile: Profile,
  profiles: readonly Profile[],
  clubTeams: readonly ClubTeam[],
): string {
  const role = roleOf(profile)
  const parts: string[] = [ROLE_LABELS[role]]
  if (isViewer(profile)) {
    const seen = viewableProfiles(profile, profiles).map(id => profiles.find(other => other.id === id)!.name)
    if (seen.length) parts.push(`ve a ${seen.join(', ')}`)
  }
  if (role === 'coach') {
    parts.push(coachedTeamNames(profile, clubTeams))
    if (profile.power) parts.push('potestad total')
  }
  return parts.filter(Boolean).join(' · ')
}
