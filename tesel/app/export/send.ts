import { canvasBlob } from '../../../common/image.ts'
import { native } from '../../../common/native.ts'
import { renderBoardImage, SHARE_FOOTER_TEXT } from '../../model/export-image.ts'
import { dateStamp, exportFileName } from '../../model/file-names.ts'
import { session } from '../../model/session.ts'
import type { Board, ExportOptions } from '../../model/types.ts'
import { showToast } from '../../model/ui-store.ts'
import { saveFile, shareFile, shareFiles } from '../bridge/files.ts'
import { buildStoredZip, type NamedBlob } from '../bridge/zip.ts'
import { pictureNames } from './names.ts'

/** Pictures on their way out of the app, and what the coach is told of it. */

/** Told before each picture, counted from 1. */
type Progress = (picture: number) => void

const LONG_PRESS = 'Mantén pulsada la imagen y elige «Guardar imagen».'

export async function downloadPicture(picture: Blob, title: string): Promise<void> {
  const name = `${exportFileName(title)}.png`
  const saved = (await saveFile(picture, name)) === 'download'
  if (!saved) showToast(`No se ha podido descargar. ${LONG_PRESS}`)
  else showToast(`Imagen guardada${native ? ' en la galería' : ''}: ${name}`)
}

export async function sharePicture(picture: Blob, title: string): Promise<void> {
  const status = await shareFile(picture, `${exportFileName(title)}.png`, title, SHARE_FOOTER_TEXT)
  if (status === 'fail') showToast(`No se ha podido guardar. ${LONG_PRESS}`)
  if (status === 'noshare')
    showToast(
      'Aquí no se puede abrir el menú de compartir, así que se ha guardado la imagen. Ábrela desde la galería para enviarla.',
    )
}

export async function downloadPictures(
  boards: readonly Board[],
  options: ExportOptions,
  progress: Progress,
): Promise<void> {
  showToast('Preparando el ZIP…')
  const pictures = await paintAll(boards, options, progress)
  const place = native ? ' (en Descargas)' : ''
  await saveArchive(pictures, `${boards.length} pizarras en un archivo ZIP${place}`)
}

/** Where several pictures can't be shared at once they are saved as one archive. */
export async function shareBoardImages(
  boards: readonly Board[],
  options: ExportOptions,
  progress: Progress,
): Promise<void> {
  showToast(`Preparando ${boards.length} imágenes…`)
  const pictures = await paintAll(boards, options, progress)
  const status = await shareFiles(pictures, 'Pizarras VELMAR Tesel', SHARE_FOOTER_TEXT)
  if (status === 'noshare')
    await saveArchive(pictures, `${boards.length} pizarras exportadas en un archivo ZIP`)
}

async function paintAll(
  boards: readonly Board[],
  options: ExportOptions,
  progress: Progress,
): Promise<NamedBlob[]> {
  const names = pictureNames(boards.map(({ title }) => title))
  const pictures: NamedBlob[] = []
  for (const [i, board] of boards.entries()) {
    progress(i + 1)
    const canvas = await renderBoardImage(board, options, session.profile)
    pictures.push({ name: names[i]!, blob: await canvasBlob(canvas) })
  }
  return pictures
}

async function saveArchive(pictures: readonly NamedBlob[], success: string): Promise<void> {
  const saved = await saveFile(await buildStoredZip(pictures), `${dateStamp()}_VELMAR_Tesel_pizarras.zip`)
  showToast(saved === 'download' ? success : 'No se ha podido descargar el archivo')
}
