import type { Profile } from './profile.ts'

/** What a profile may do. Screens don't compare roles, but ask `isAdmin`, `hasClubRights`, `isViewer` or `isEditor`. */
type ProfileRole = 'admin' | 'coach' | 'viewer'

export const ROLE_LABELS: Readonly<Record<ProfileRole, string>> = {
  admin: 'Administrador',
  coach: 'Entrenador Principal',
  viewer: 'Invitado',
}

/** Guests per account. */
export const MAX_VIEWERS = 10

type Person = Pick<Profile, 'admin' | 'role' | 'power'>

export function roleOf(profile: Person | undefined): ProfileRole {
  if (profile?.admin) return 'admin'
  return profile?.role === 'viewer' ? 'viewer' : 'coach'
}

/** Manages the account's people, and may look at everybody's data. */
export function isAdmin(profile: Person | undefined): boolean {
  return !!profile?.admin
}

/** May change the club's settings. */
export function hasClubRights(profile: Person | undefined): boolean {
  return isAdmin(profile) || (!!profile?.power && roleOf(profile) === 'coach')
}

/** Only reads, and only the data of its `viewableProfiles`. */
export function isViewer(profile: Person | undefined): boolean {
  return !!profile && roleOf(profile) === 'viewer'
}

/** Has data of its own to write. */
export function isEditor(profile: Person | undefined): boolean {
  return !!profile && roleOf(profile) !== 'viewer'
}

export function countViewers(profiles: readonly Person[]): number {
  return profiles.filter(isViewer).length
}

/** The ids in a profile's `views` that still belong to a profile, in their order. */
export function viewableProfiles(
  profile: Pick<Profile, 'views'>,
  profiles: readonly Pick<Profile, 'id'>[],
): string[] {
  if (!Array.isArray(profile.views)) return []
  return profile.views.filter(id => profiles.some(other => other.id === id))
}

/** Whether a profile may see the data of the profile `shownId`. A guest may see its own only if nobody else's are shared. */
export function maySee(
  profile: Person & Pick<Profile, 'id' | 'views'>,
  shownId: string,
  profiles: readonly Pick<Profile, 'id'>[],
): boolean {
  const isListed = (id: string) => profiles.some(other => other.id === id)
  if (!isListed(profile.id) || !isListed(shownId)) return false
  const views = isViewer(profile) ? viewableProfiles(profile, profiles) : []
  return views.length ? views.includes(shownId) : isAdmin(profile) || shownId === profile.id
}

/** "Marta Ruiz" is MA: for discs that stand beside the whole name. */
export function firstLetters(name: string): string {
  return [...name.trim()].slice(0, 2).join('').trim().toUpperCase() || '?'
}

/** "Marta Ruiz" is MR, "Marta" is MA. */
export function profileInitials(name: string): string {
  const [first, second] = name
    .trim()
    .split(/\s+/)
    .filter(Boolean)
    .map(word => [...word])
  if (!first) return '?'
  return `${first[0]}${second ? second[0] : (first[1] ?? '')}`.toUpperCase()
}
