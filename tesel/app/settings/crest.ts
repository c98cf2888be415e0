import { canvasOf, loadImage, pixelsOf, readImageFile, scaleToCanvas } from '../../../common/image.ts'
import { session } from '../../model/session.ts'
import { showToast } from '../../model/ui-store.ts'
import { cutOut } from './crest-background.ts'
import { changeProfile } from './profile.ts'

/** The longest side of a stored crest in pixels. */
const SIDE = 320

export async function uploadCrest(file: Blob): Promise<void> {
  try {
    const crest = scaleToCanvas(await readImageFile(file), SIDE).toDataURL('image/png')
    delete session.profile.crestOrig
    changeProfile({ crest })
    showToast('Escudo guardado')
  } catch {
    showToast('No se ha podido leer la imagen. Prueba con un PNG o JPG.')
  }
}

export function removeCrest(): void {
  delete session.profile.crestOrig
  changeProfile({ crest: '' })
}

/** Cuts the crest out of its plain background; the whole picture is kept, to be had back. */
export async function removeCrestBackground(): Promise<void> {
  const { crest } = session.profile
  const cut = await loadImage(crest).then(
    picture => cutOut(pixelsOf(picture)),
    () => undefined,
  )
  if (!cut) return showToast('No se ha encontrado un fondo liso que quitar')
  changeProfile({ crest: canvasOf(cut).toDataURL('image/png'), crestOrig: crest })
  showToast('Fondo quitado')
}

export function restoreCrestBackground(): void {
  const { crestOrig } = session.profile
  if (!crestOrig) return
  delete session.profile.crestOrig
  changeProfile({ crest: crestOrig })
  showToast('Fondo recuperado')
}
