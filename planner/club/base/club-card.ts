import { loadImage, scaleToCanvas } from '../../../common/image.ts'
import { clubScreen } from './club-screen.ts'
import { clubDoc } from './club-store.ts'

/** The device remembers several accounts: their crests are kept small. */
const LONGEST_LOGO = 20_000
const CARD_SIDE = 128

/** Keeps the login screen's card of the account up to date: the administrator's club, not a coach's own values. */
export async function rememberClubCard(): Promise<void> {
  const { loaded, club } = clubDoc.getState()
  if (!loaded) return
  const logo = club && (await smallLogo(club.logo))
  // Meanwhile another club may have come, or another account.
  if (clubDoc.getState().club !== club) return
  clubScreen.keepCard(club && logo ? { name: club.name, logo, color: club.c1 } : undefined)
}

async function smallLogo(logo: string): Promise<string> {
  if (logo.length < LONGEST_LOGO) return logo
  try {
    const smaller = scaleToCanvas(await loadImage(logo), CARD_SIDE).toDataURL('image/png')
    return smaller.length < logo.length ? smaller : logo
  } catch {
    return logo
  }
}
