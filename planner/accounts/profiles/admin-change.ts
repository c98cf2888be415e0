import { readServerProfiles, type WipeOptions } from '../../core/profile/account-docs.ts'
import type { AppContext } from '../../core/profile/context.ts'
import { type Profile, profileDataKey } from '../../core/profile/profile.ts'
import { isAdmin, isViewer, roleOf, viewableProfiles } from '../../core/profile/roles.ts'

/** How the account's list of profiles changes when a profile is deleted, or another one becomes the administrator. */

/**
 * The profiles as the server has them, to be read before the list is changed: another device may have added one, or
 * handed the administration on. Fails if the server doesn't answer. If the administrator has changed, it fails too, after
 * the whole app has got the new list.
 */
export async function latestProfiles({
  store,
  identity,
  profs,
  reloadProfiles,
}: Pick<AppContext, 'store' | 'identity' | 'profs' | 'reloadProfiles'>): Promise<readonly Profile[]> {
  const latest = await readServerProfiles(store, identity.uid())
  const admin = latest.find(isAdmin)
  if (admin && admin.id !== profs.find(isAdmin)?.id) {
    await reloadProfiles()
    throw new Error('Somebody else is the administrator by now.')
  }
  // A damaged list reads as empty: the one that this device knows is used instead.
  return latest.length ? latest : profs
}

export function coachProfiles(profiles: readonly Profile[]): Profile[] {
  return profiles.filter(profile => roleOf(profile) === 'coach')
}

/** The coach becomes the administrator and the administrator a coach. Each keeps its own data. */
export function withNewAdmin(profiles: readonly Profile[], heirId: string): Profile[] {
  if (!coachProfiles(profiles).some(({ id }) => id === heirId)) throw new Error('No such coach.')
  return profiles.map(profile => {
    // `dk` is set even if it was missing: without it, the new role would decide which tree the profile owns.
    const dk = profileDataKey(profile)
    if (profile.id === heirId)
      return { ...profile, dk, role: 'admin', admin: true, power: false, views: undefined }
    return isAdmin(profile) ? { ...profile, dk, role: 'coach', admin: false, power: false } : profile
  })
}

/** Guests who can see nothing but the data of `target`. */
export function dependentGuests(profiles: readonly Profile[], target: Profile): Profile[] {
  return profiles.filter(profile => {
    const views = isViewer(profile) ? viewableProfiles(profile, profiles) : []
    return views.length === 1 && views[0] === target.id
  })
}

/** The profiles whose data the dependent guests may see when `target` is gone. */
export function heirsOf(profiles: readonly Profile[], target: Profile): Profile[] {
  return profiles.filter(profile => profile.id !== target.id && !isViewer(profile))
}

/** The list without the `gone`; guests left with nothing to see now see the heir's data. */
export function withoutProfiles(
  profiles: readonly Profile[],
  gone: readonly Profile[],
  heirId?: string,
): Profile[] {
  const left = profiles.filter(profile => !gone.some(({ id }) => id === profile.id))
  return left.map(profile => {
    if (!isViewer(profile) || !profile.views?.some(id => gone.some(other => other.id === id))) return profile
    const views = viewableProfiles(profile, left)
    return { ...profile, views: views.length || !heirId ? views : [heirId] }
  })
}

/**
 * Those of the `gone` profiles whose data may be deleted. In accounts from earlier versions, the administrator and a coach
 * may share the main tree: it stays as long as one of them is left.
 */
export function soleOwners(gone: readonly Profile[], left: readonly Profile[]): Profile[] {
  const isKept = left.some(profile => profileDataKey(profile) === 'root')
  return gone.filter(profile => !isKept || profileDataKey(profile) !== 'root')
}

/**
 * The owners of all data trees of the account. The main tree holds the club and outlives its owner: where no profile
 * owns it, a stand-in is added.
 */
export function treeOwners(profiles: readonly Profile[]): Profile[] {
  if (profiles.some(profile => profileDataKey(profile) === 'root')) return [...profiles]
  return [{ id: '', name: '', admin: true, dk: 'root' }, ...profiles]
}

/** The three ways to remove the administrator's profile. */
export type AdminRemoval = 'vaciar' | 'transfer' | 'reiniciar'

interface RemovalPlan {
  /** Whose data to delete, and how much of them. */
  readonly wipes: readonly { readonly owner: Profile; readonly options: WipeOptions }[]
  /** The profiles that are left. */
  readonly list: Profile[]
}

/** Fails when the heir is no longer a coach of the account. */
export function planAdminRemoval(
  profiles: readonly Profile[],
  admin: Profile,
  removal: AdminRemoval,
  heirId = '',
): RemovalPlan {
  // If the administrator's own tree isn't the main one, nobody would see it again: all of it is deleted.
  const isAbandoned = (owner: Profile) => owner.id === admin.id && profileDataKey(owner) === 'pf'
  switch (removal) {
    case 'vaciar':
      return {
        wipes: profiles.map(owner => ({
          owner,
          options: isAbandoned(owner) ? { all: true } : { keepOpts: true },
        })),
        list: withoutProfiles(profiles, [admin]),
      }
    case 'transfer': {
      const list = withoutProfiles(withNewAdmin(profiles, heirId), [admin], heirId)
      const owners = soleOwners([admin], list)
      return { wipes: owners.map(owner => ({ owner, options: { all: isAbandoned(owner) } })), list }
    }
    case 'reiniciar':
      return { wipes: treeOwners(profiles).map(owner => ({ owner, options: { all: true } })), list: [] }
  }
}
