import { loadImage, type Picture, scaleToCanvas } from '../../../common/image.ts'
import { clubEditing, notifyClubStore } from './club-store.ts'
import { CREST_SIDE, processCrest } from './crest.ts'

/** The crest of the club that is being edited. */

/** The picture that it is made of; none for a crest that was stored. */
export function crestSource(): Picture | undefined {
  return clubEditing()?.crest
}

export function setCrestSource(picture: Picture): void {
  const edited = clubEditing()
  if (edited) edited.crest = picture
}

/** Makes the crest of its picture; the club takes its colours too when `recolour` is set. */
export function applyCrest(recolour: boolean): void {
  const edited = clubEditing()
  if (!edited?.crest) return
  const { draft, crest } = edited
  const { logo, pal, c1, c2 } = processCrest(crest, draft.nobg)
  Object.assign(draft, { logo, pal }, recolour && { c1, c2 })
  notifyClubStore()
}

/** With another background the club keeps its colours. */
export function pickCrestBackground(nobg: boolean, picture: Picture): void {
  const edited = clubEditing()
  if (!edited) return
  edited.crest = picture
  edited.draft.nobg = nobg
  applyCrest(false)
}

let isLooking = false

/** Finds the colours of a crest that was stored without them. */
export async function ensureCrestPalette(): Promise<void> {
  const draft = clubEditing()?.draft
  if (!draft?.logo || draft.pal.length || isLooking) return
  const { logo } = draft
  isLooking = true
  try {
    const { pal } = processCrest(scaleToCanvas(await loadImage(logo), CREST_SIDE), false)
    if (clubEditing()?.draft !== draft || draft.logo !== logo || !pal.length) return
    draft.pal = pal
    notifyClubStore()
  } catch {
    // A picture that can't be read has no colours to offer.
  } finally {
    isLooking = false
  }
}
