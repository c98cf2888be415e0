import { loadImage, scaleToCanvas } from '../../../common/image.ts'
import { clubOutput } from './club-output.ts'
import { clubDoc } from './club-store.ts'

/** The device remembers several accounts: a crest with a longer data URL is scaled down to `CARD_SIDE` pixels. */
const LONGEST_LOGO = 20_000
const CARD_SIDE = 128

/** Updates the account's card on the login screen. It shows the administrator's club, never a coach's own values. */
export async function rememberClubCard(): Promise<void> {
  const { loaded, club } = clubDoc.getState()
  if (!loaded) return
  const logo = club && (await shrinkLogo(club.logo))
  // Another club or account may have been loaded meanwhile.
  if (clubDoc.getState().club !== club) return
  clubOutput.keepCard(club && logo ? { name: club.name, logo, color: club.c1 } : undefined)
}

async function shrinkLogo(logo: string): Promise<string> {
  if (logo.length < LONGEST_LOGO) return logo
  try {
    const smaller = scaleToCanvas(await loadImage(logo), CARD_SIDE).toDataURL('image/png')
    return smaller.length < logo.length ? smaller : logo
  } catch {
    return logo
  }
}
