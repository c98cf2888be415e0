import { fileNamePart } from '../../../common/text.ts'
import { isoDate } from '../../core/time/dates.ts'
import { saveOrShareFile } from '../../shell/base/save-file.ts'
import { popToast } from '../../shell/dialogs/toast.ts'

/** Saves a picture of an exercise as a file, and says how that went. */
export async function downloadBoardImage(image: string, title: string, onNote: (message: string) => void) {
  const answer = await fetch(image)
    .then(response => response.blob())
    .then(file => saveOrShareFile(file, imageFileName(title, file.type, new Date())))
    .catch(() => 'fail')
  if (answer === 'download') popToast('Imagen descargada')
  if (answer === 'fail') onNote('No se pudo descargar la imagen.')
}

export function imageFileName(title: string, type: string, date: Date): string {
  const name = fileNamePart(title).slice(0, 60) || 'Pizarra'
  return `${isoDate(date)}_VELMAR_Norba_${name}.${type === 'image/png' ? 'png' : 'jpg'}`
}
