import { OFFLINE_NO_DATA_MSG } from '../cloud/cloud-error.ts'
import { getTeamStore, readTeamStore, teamCloud, teamStoreIsAdmin, teamStoreIsRoot } from './team-store.ts'

/** Who may change the teams, and when. Each check returns an empty text, or the sentence that says why not. */

export const NO_PROFILE = 'Sin perfil.'
const ONLY_ADMIN = 'Solo el administrador puede cambiar la lista del club.'

/** Why the shown profile's documents can't be changed now. If they haven't been read yet, reads them for the next try. */
export function refusal(): string {
  const { binding, loaded } = getTeamStore()
  if (!binding?.base || !teamCloud()) return NO_PROFILE
  if (loaded) return ''
  readTeamStore().catch(() => {})
  return OFFLINE_NO_DATA_MSG
}

/** The same for the club's documents. */
export function clubRefusal(): string {
  return teamStoreIsAdmin() ? clubListRefusal() : ONLY_ADMIN
}

/** The same for kits and staff of the club's teams: the main tree's owner may change them, administrator or not. */
export function clubKitsRefusal(): string {
  return teamStoreIsRoot() ? clubListRefusal() : clubRefusal()
}

/** The same for changes that need the club's list. Refuses if only the device's copy lacks it: the server may have it. */
export function clubListRefusal(): string {
  const { clubIsMissing, sure } = getTeamStore()
  return refusal() || (clubIsMissing && !sure ? OFFLINE_NO_DATA_MSG : '')
}

/** Runs a change. If a document can't be read, that is returned as a sentence, like every other refusal. */
export async function refusalOf(change: () => Promise<string>): Promise<string> {
  try {
    return await change()
  } catch {
    return OFFLINE_NO_DATA_MSG
  }
}
