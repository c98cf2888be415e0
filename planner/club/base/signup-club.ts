import { adminTreePath } from '../../core/profile/account-docs.ts'
import type { SignupClub } from '../../core/profile/context.ts'
import type { ClubIdentity } from '../../core/teams/club-sections.ts'
import { teamColors } from '../../core/teams/team-model.ts'
import { rememberClubCard } from './club-card.ts'
import { clubOutput } from './club-output.ts'
import { adoptClub, clubCloud, clubDoc } from './club-store.ts'

/** Stores the club given at sign-up if it has a crest. A name alone isn't stored: the club's set-up begins with it. */
export async function saveSignupClub(
  uid: string,
  given: SignupClub & { readonly c2?: string },
): Promise<void> {
  if (!given.logo) return
  const { name, logo, c1, c2 } = given
  const club: ClubIdentity = {
    ...{ name, logo, c1: c1 || teamColors[0], c2: c2 || '#1D1D1F' },
    ...{ pal: [], nobg: true },
  }
  adoptClub(uid, club)
  try {
    const cloud = clubCloud()
    if (!cloud) throw new Error('la nube no está conectada')
    const { info } = clubDoc.getState()
    // Version 2, as in earlier versions of the app: the next load then also makes the documents of the club's teams.
    await cloud.doc(`${adminTreePath(uid)}/opts/club`).set({ v: 2, club, info, t: Date.now() })
  } catch (error) {
    console.error('Alta: no se pudo guardar el club', error)
    const reason = error instanceof Error ? error.message : String(error)
    clubOutput.alert(
      `No se pudieron guardar el escudo y el nombre del club (${reason}). Ponlos en Configuración → Club.`,
    )
  }
  await rememberClubCard()
}
