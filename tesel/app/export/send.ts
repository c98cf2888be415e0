import { canvasBlob } from '../../../common/image.ts'
import { native } from '../../../common/native.ts'
import { renderBoardImage, SHARE_FOOTER_TEXT } from '../../model/export-image.ts'
import { dateStamp, exportFileName } from '../../model/file-names.ts'
import { session } from '../../model/session.ts'
import type { Board, ExportOptions } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { type ShareStatus, saveFile, shareFile, shareFiles } from '../bridge/files.ts'
import { buildStoredZip, type NamedBlob } from '../bridge/zip.ts'
import { pictureNames } from './names.ts'

/** Shares and downloads pictures, and tells the coach how it went. */

/** Called before each picture is painted, with its number from 1. */
type Progress = (picture: number) => void

const LONG_PRESS = 'Mantén pulsada la imagen y elige «Guardar imagen».'

export async function downloadPicture(picture: Blob, title: string): Promise<ShareStatus> {
  const name = `${exportFileName(title)}.png`
  const status = await saveFile(picture, name)
  if (status === 'fail') showToast(`No se ha podido descargar. ${LONG_PRESS}`)
  if (status === 'download') showToast(`Imagen guardada${native ? ' en la galería' : ''}: ${name}`)
  return status
}

export async function sharePicture(picture: Blob, title: string): Promise<ShareStatus> {
  const status = await shareFile(picture, `${exportFileName(title)}.png`, title, SHARE_FOOTER_TEXT)
  if (status === 'fail') showToast(`No se ha podido guardar. ${LONG_PRESS}`)
  if (status === 'noshare')
    showToast(
      'Aquí no se puede abrir el menú de compartir, así que se ha guardado la imagen. Ábrela desde la galería para enviarla.',
    )
  return status
}

export async function downloadPictures(pictures: Pictures, progress: Progress): Promise<ShareStatus> {
  const place = native ? ' (en Descargas)' : ''
  const painted = await pictures.paint('Preparando el ZIP…', progress)
  return saveArchive(painted, `${painted.length} pizarras en un archivo ZIP${place}`)
}

/** Shares several pictures at once. Where that is impossible, saves them as one archive. */
export async function shareBoardImages(pictures: Pictures, progress: Progress): Promise<ShareStatus> {
  const painted = await pictures.paint(`Preparando ${pictures.count} imágenes…`, progress)
  const status = await shareFiles(painted, 'Pizarras VELMAR Tesel', SHARE_FOOTER_TEXT)
  if (status === 'noshare')
    await saveArchive(painted, `${painted.length} pizarras exportadas en un archivo ZIP`)
  return status
}

/** The pictures of several boards. They are painted when first asked for; the next press of a button finds them ready. */
export interface Pictures {
  readonly count: number
  /** `message` is shown if some are still to be painted. */
  paint(message: string, progress: Progress): Promise<readonly NamedBlob[]>
}

export function picturesOf(boards: readonly Board[], options: ExportOptions): Pictures {
  const names = pictureNames(boards.map(({ title }) => title))
  const painted: NamedBlob[] = []
  return {
    count: boards.length,
    async paint(message, progress) {
      if (painted.length < boards.length) showToast(message)
      for (const board of boards.slice(painted.length)) {
        const name = names[painted.length]!
        progress(painted.length + 1)
        const canvas = await renderBoardImage(board, options, session.profile)
        painted.push({ name, blob: await canvasBlob(canvas) })
      }
      return painted
    },
  }
}

async function saveArchive(pictures: readonly NamedBlob[], success: string): Promise<ShareStatus> {
  const status = await saveFile(await buildStoredZip(pictures), `${dateStamp()}_VELMAR_Tesel_pizarras.zip`)
  if (status === 'fail') showToast('No se ha podido descargar el archivo')
  if (status === 'download') showToast(success)
  return status
}
