import { canvasOf, loadImage, pixelsOf, readImageFile, scaleToCanvas } from '../../../common/image.ts'
import { session } from '../../model/session.ts'
import { showToast } from '../../model/ui-store.ts'
import { changeProfile } from '../profile.ts'
import { cutOut } from './crest-background.ts'

/** The longest side of a stored crest in pixels. */
const SIDE = 320

export async function uploadCrest(file: Blob): Promise<void> {
  try {
    const crest = scaleToCanvas(await readImageFile(file), SIDE).toDataURL('image/png')
    if (await changeProfile({ crest, crestOrig: undefined })) showToast('Escudo guardado')
  } catch {
    showToast('No se ha podido leer la imagen. Prueba con un PNG o JPG.')
  }
}

export function removeCrest(): void {
  void changeProfile({ crest: '', crestOrig: undefined })
}

/** Cuts the crest out of its plain background; the whole picture is kept, so that it can be restored. */
export async function removeCrestBackground(): Promise<void> {
  const { crest } = session.profile
  const cut = await loadImage(crest).then(
    picture => cutOut(pixelsOf(picture)),
    () => undefined,
  )
  if (!cut) return showToast('No se ha encontrado un fondo liso que quitar')
  const changes = { crest: canvasOf(cut).toDataURL('image/png'), crestOrig: crest }
  if (await changeProfile(changes)) showToast('Fondo quitado')
}

export async function restoreCrestBackground(): Promise<void> {
  const { crestOrig } = session.profile
  if (crestOrig && (await changeProfile({ crest: crestOrig, crestOrig: undefined })))
    showToast('Fondo recuperado')
}
