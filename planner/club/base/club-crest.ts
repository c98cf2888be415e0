import { loadImage, type Picture, scaleToCanvas } from '../../../common/image.ts'
import { clubDraft, clubEditing, setClubEditing, updateClubDraft } from './club-draft.ts'
import { CREST_SIDE, processCrest } from './crest.ts'

/** The crest of the club that is being edited. */

/** The picture that the crest was made from. It isn't stored: a crest that was read from the cloud has none at first. */
export function crestSource(): Picture | undefined {
  return clubEditing()?.crest
}

export function setCrestSource(picture: Picture): void {
  setClubEditing({ crest: picture })
}

/** Makes the crest from its picture. With `recolour`, the club also gets the crest's colours. */
export function applyCrest(recolour: boolean): void {
  const picture = crestSource()
  if (!picture) return
  updateClubDraft(draft => {
    // A name that was typed before there was a crest couldn't be saved and was removed: now it comes back.
    if (!draft.logo) draft.name ||= clubEditing()?.name ?? ''
    const { logo, pal, c1, c2 } = processCrest(picture, draft.nobg)
    Object.assign(draft, { logo, pal }, recolour && { c1, c2 })
  })
}

/** Makes the crest anew, with its background or without (`nobg`). The club keeps its colours. */
export function pickCrestBackground(nobg: boolean, picture: Picture): void {
  setCrestSource(picture)
  updateClubDraft(draft => Object.assign(draft, { nobg }))
  applyCrest(false)
}

let isFindingPalette = false

/** Finds the colours of a crest that was stored without them. */
export async function ensureCrestPalette(): Promise<void> {
  const draft = clubDraft()
  if (!draft?.logo || draft.pal.length || isFindingPalette) return
  const { logo } = draft
  isFindingPalette = true
  try {
    const { pal } = processCrest(scaleToCanvas(await loadImage(logo), CREST_SIDE), false)
    if (pal.length && clubDraft()?.logo === logo) updateClubDraft(shown => Object.assign(shown, { pal }))
  } catch {
    // A picture that can't be read has no colours to offer.
  } finally {
    isFindingPalette = false
  }
}
